/*
 * Opens orders at their Job Posting page and checks how a job is posted, withdrawn and submitted.
 * For the outside service, a PlayedService gives prepared replies and keeps the requests, which
 * are then compared with the fields of the form. For the portal, a choice in a menu waits on the
 * form until Save writes it to OrderMaster. Answers to messages are laid ready before the step
 * that raises them, and settings before the step that reads them.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_edit.h"
#include "controls/widgets/hover_label.h"
#include "core/dates.h"
#include "orders/screens.h"
#include "platform/web_view.h"
#include "screens/forms/scroll_form.h"
#include "screens/openers.h"
#include "support/days.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/played_service.h"
#include "support/windows.h"

#include <QMenu>
#include <QPushButton>
#include <QUrlQuery>

namespace {

// Gives each test an owner who may publish, in branch CHI, and orders without a portal status.
// Tests that need something else change it before they open a form.
class JobPostings : public testing::Test {
protected:
    JobPostings() {
        RegisterOrderScreens();
        db1.Execute("UPDATE DivisionMaster SET Alert_Message = NULL "
                    "UPDATE CFG_UserProfile SET IsWebPublisher = 1, Branch_ID = 'CHI' WHERE User_ID = 'demo' "
                    "UPDATE OrderMaster SET User_Owner = 'demo', Linqo_Posting_Status = NULL");
    }
    TBaseScrollForm& open(const char* screen, const QString& order) {
        // Forms closed earlier may still wait for their deferred deletion. They are removed first,
        // so that the search by screen name below does not come upon one of them.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        // An exception, since the fatal assertions of GoogleTest need a function that returns
        // void, and this one returns a reference.
        if (!OpenScreen({.screen = screen, .record = order, .detail = "Job Posting"})) throw std::runtime_error("No order opened.");
        return *OpenScreenWithID<TBaseScrollForm>(screen);
    }
    static QString first(const char* type) {
        return db1.ExecuteCommand(QString("SELECT MIN(Order_ID) FROM OrderMaster WHERE OrderType = '%1' AND "
                                          "End_Actual_Date IS NULL")
                                      .arg(type));
    }
    static QString said(TBForm& form, const char* label) { return form.findChild<QLabel*>(label)->text(); }
    // A click on a hidden or disabled label would have no effect and leave a puzzling failure
    // further on, so its state is checked first. The assertion ends this function, not the test
    // that called it.
    static void follow(TBForm& form, const char* link) {
        auto& label = *form.findChild<TQORHoverLabel*>(link);
        ASSERT_TRUE(label.isVisible() && label.isEnabled()) << link;
        QTest::mouseClick(&label, Qt::LeftButton);
    }
    // Each value is followed by a bar and NULL adds no text: a single empty column gives "|", a
    // filled one "IT02|".
    static std::string row(const char* columns, const QString& order) {
        return db1.Query(QString("SELECT %1 FROM OrderMaster WHERE Order_ID = '%2'").arg(columns, order)).joined(0, "|").toStdString();
    }

    DemoSession session;
};

} // namespace

// Takes one order through a cancelled posting, a completed one, a refused withdrawal and an
// accepted one. The order of these steps matters, as each starts from the status the last one
// left.
TEST_F(JobPostings, AreFinishedOnThePageOfTheService) {
    // The first letter is left out so that the reply fits both /Confirmation.aspx and
    // /confirmation.aspx, which are used below.
    PlayedService service({{"onfirmation.aspx", "<b>Thank you</b>"},
                           {"<JobCode>", "<a><Job_InactivateResponse><ErrorMessage>No such job</ErrorMessage>"
                                         "</Job_InactivateResponse></a>"}});
    Configure(Key::JobPosting, "Yes");
    Configure(Key::CompanyCode, "17");
    Configure(Key::AccountPassword, "s&3");
    Configure(Key::JobPostingDays, "0");
    // The marker gives way to the order's number: for an order 1001 the address sent would end in
    // /1001.
    Configure(Key::JobURL, "https://jobs.example.com/$$$ORDER_ID$$$");
    Configure(Key::ServiceURL, qPrintable(service.address("/admin.asmx")));

    const QString order = first("T");
    TBaseScrollForm& form = open("OM01", order);
    const char* status = "QORLabelDataFrenzyStatus";
    EXPECT_EQ_SOON(said(form, status), "Order hasn't been posted in Data Frenzy");
    shoot(form, "posting");
    EXPECT_FALSE(form.findChild<TQORHoverLabel*>("QORHoverLabelInactivateDF")->isVisible());
    Type(form, "PostingLinqoRateFrom", "21.5");
    // The category decides what the second list offers, so the list is read after the choice.
    form.fieldNamed(u"pdcmbDF_JobCategory")->SetEditText("AC");
    EXPECT_EQ(static_cast<TQORCombo*>(form.fieldNamed(u"pdcmbDF_JobSubCategory"))->Items(),
              QStringList({"AC01 - Accounts payable", "AC02 - Bookkeeping"}));

    const auto today = [] { return DateText(QDate::currentDate()); }; // it may be tomorrow before this is over
    // On a page that is at its end at once. The engine takes seconds to show one: where nothing depends on it, the
    // page only says that it has arrived.
    const auto post = [&](const char* end, bool isShown) {
        // The form is already open at this point, so the address has to be taken from the settings
        // at the click, not when the form is loaded.
        Configure(Key::JobEntryURL, qPrintable(service.address(end)));
        follow(form, "QORHoverLabelJobPost");
        // The pointer turns null once the view is deleted, and that is how the wait below learns
        // that the posting is over. It gives up after 30 seconds.
        const QPointer<WebView> page = form.findChild<WebView*>("WebBrowser1");
        ASSERT_TRUE(page && page->isVisible());
        if (!isShown) Q_EMIT page->arrived(QUrl(service.address(end)), true);
        ASSERT_TRUE(QTest::qWaitFor([&] { return !page; }, 30'000));
    };
    // The question is answered first, then the page ends with but=Cancel. The status must stay as
    // it was.
    session.answers.expect("default it based on the config key", Answer::Yes);
    session.answers.expect("Upload cancelled in Data Frenzy. http://");
    post("/Confirmation.aspx?but=Cancel&sid=1&jobnum=2", false);
    EXPECT_EQ(said(form, status), "Order hasn't been posted in Data Frenzy");

    // These characters have a meaning of their own in an encoded form, as has the & in the
    // password. Left unencoded, the title would break off after the A.
    form.fieldNamed(u"PostingLinqoTitle")->SetEditText("A&B = 50%+");
    form.fieldNamed(u"pdeAutoExpireDate")->SetEditText(DayText(9, 3));
    for (const char* site : {"pdcbDF_PostToHotJobs", "pdcbDF_PostToDice"})
        static_cast<TQORCheckbox*>(form.fieldNamed(QString(site)))->SetChecked(true);
    session.answers.expect("Done http://");
    // Shown for real this time: the fields are compared with what the engine has sent, and a
    // signal emitted by hand would send nothing.
    post("/confirmation.aspx?SID=1&jobnum=2", true);
    QByteArray sent;
    // The lower-case path passes over the cancelled attempt, which went to /Confirmation.aspx. The
    // body starts 4 characters after the start of the blank line's "\r\n\r\n". If no request fits,
    // the body stays empty and the comparisons fail.
    for (const QByteArray& request : service.requests)
        if (request.startsWith("POST /confirmation")) sent = request.mid(request.indexOf("\r\n\r\n") + 4);
    const QUrlQuery fields(QString::fromLatin1(sent));
    // The lower wage is the rate typed on the page, while the upper one, which was not typed, is
    // compared with the order's pay rate. The two ticked sites arrive as one field, "5, 40".
    const std::pair<const char*, QString> expected[] = {
        {"txtPassword", "s&3"},
        {"txtCompanyID", "17"},
        {"txtContactCode", "demo"},
        {"txtBranchCode", "CHI"},
        {"txtJobCode", order},
        {"txtJobTitle", "A&B = 50%+"},
        {"txtJobExpirationDate", DayText(9, 3)},
        {"lsbJobWageType", "1"},
        {"txtJobWageLow", "21.5"},
        {"txtJobWageHigh", form.fieldNamed(u"pdnumPayRate")->GetSQLText()},
        {"txtJobDescription", form.fieldNamed(u"pdmemoJobDescription")->GetEditText()},
        {"txtJobURL", "https://jobs.example.com/" + order},
        {"lsbPremierSites", "5, 40"},
    };
    // QUrlQuery does not read a plus sign as a space, so the blanks in the title must have been
    // sent as %20 to compare equal.
    for (const auto& [name, value] : expected) EXPECT_EQ(fields.queryItemValue(name, QUrl::FullyDecoded), value) << name;
    EXPECT_FALSE(fields.hasQueryItem("lsbJobSubCategory")) << "nobody has chosen one";
    EXPECT_EQ(said(form, status), "Order posted on: " + today() + " last updated on: " + today());

    session.answers.expect("Data Frenzy Error No such job");
    follow(form, "QORHoverLabelInactivateDF");
    // The new reply is keyed to the branch directly followed by this order's number, so it is
    // found only if the request names both in that sequence. A response without an ErrorMessage
    // counts as success.
    service.answers = {{"<BranchCode>CHI</BranchCode><JobCode>" + order.toLatin1(), "<Job_InactivateResponse/>"}};
    follow(form, "QORHoverLabelInactivateDF");
    EXPECT_EQ(said(form, status), "Order Inactivated on: " + today());
    Click(form, "Save");
    EXPECT_EQ(row("CONVERT(varchar(10), DF_JobPublishCreateDate, 101), CONVERT(varchar(10), "
                  "DF_JobPublishInactivateDate, 101), CONVERT(varchar(10), DF_JobAutoExpireDate, 101)",
                  order),
              (today() + '|' + today() + '|' + DayText(9, 3) + '|').toStdString());
}

TEST_F(JobPostings, SayWhatACareerPaysInAYear) {
    PlayedService service({{"onfirmation.aspx", "<b>Thank you</b>", 200}});
    Configure(Key::JobPosting, "Yes");
    Configure(Key::CompanyCode, "17");
    Configure(Key::AccountPassword, "s&3");
    Configure(Key::JobPostingDays, "9");
    Configure(Key::JobEntryURL, qPrintable(service.address("/confirmation.aspx?SID=1&jobnum=2")));
    // With both posting rates empty, the wages sent have to come from the salary fields of the
    // order.
    db1.Execute("UPDATE OrderMaster SET Linqo_Posting_Rate_From = NULL, Linqo_Posting_Rate_To = NULL");
    TBaseScrollForm& form = open("OM08", first("C"));
    EXPECT_EQ_SOON(said(form, "QORLabelDataFrenzyStatus"), "Order hasn't been posted in Data Frenzy");
    form.fieldNamed(u"pdnumLowerSalary")->SetEditText("41000");
    form.fieldNamed(u"pdnumUpperSalary")->SetEditText("52000");
    form.fieldNamed(u"pdmemoDescription")->SetEditText("Keeps the books");
    session.answers.expect("Done http://");
    follow(form, "QORHoverLabelJobPost");
    const QPointer<WebView> page = form.findChild<WebView*>("WebBrowser1");
    ASSERT_TRUE(QTest::qWaitFor([&] { return !page; }, 30'000));
    QByteArray sent;
    for (const QByteArray& request : service.requests)
        if (request.startsWith("POST /confirmation")) sent = request.mid(request.indexOf("\r\n\r\n") + 4);
    const QUrlQuery fields(QString::fromLatin1(sent));
    // The wage type is 5 here, where the temporary order above sent 1, and the salaries go out as
    // typed.
    for (const auto& [name, value] : {std::pair<const char*, QString>{"lsbJobWageType", "5"},
                                      {"txtJobWageLow", "41000"},
                                      {"txtJobWageHigh", "52000"},
                                      {"txtJobDescription", "Keeps the books"}})
        EXPECT_EQ(fields.queryItemValue(name, QUrl::FullyDecoded), value) << name;
}

// Takes back the right given by the fixture. While posting is switched off the form says so and
// does not mention the owner; once it is switched on, the missing right is named and the link is
// disabled.
TEST_F(JobPostings, NeedAnOwnerWhoMayPublish) {
    db1.Execute("UPDATE CFG_UserProfile SET IsWebPublisher = 0 WHERE User_ID = 'demo'");
    TBaseScrollForm& temporary = open("OM01", first("T"));
    EXPECT_EQ_SOON(said(temporary, "QORLabelDataFrenzyStatus"), "Data Frenzy has not been activated.");
    Configure(Key::JobPosting, "Yes");
    TBaseScrollForm& career = open("OM08", first("C"));
    EXPECT_EQ_SOON(said(career, "QORLabelDataFrenzyStatus"), "User Owner of the order doesn't have Data Frenzy rights.");
    EXPECT_FALSE(career.findChild<TQORHoverLabel*>("QORHoverLabelJobPost")->isEnabled());
    shoot(career, "posting_career");
}

// The subcategory is empty in the database and proposed from the default of its category. It must
// come back after a refresh and be stored by Save although nobody has chosen it.
TEST_F(JobPostings, StoreWhatIsProposedAlsoAfterARefresh) {
    const QString order = first("T");
    db1.Execute("UPDATE OrderMaster SET DF_JobCategory = 'IT', DF_JobSubCategory = NULL "
                "UPDATE CodeDFJobSubCategory SET IsDefault = 1 WHERE Code = 'IT02'");
    TBaseScrollForm& form = open("OM01", order);
    auto& subCategory = *static_cast<TQORCombo*>(form.fieldNamed(u"pdcmbDF_JobSubCategory"));
    EXPECT_EQ_SOON(subCategory.GetCDCode(), "IT02");
    Click(form, "Refresh");
    EXPECT_EQ_SOON(subCategory.GetCDCode(), "IT02");
    Click(form, "Save");
    EXPECT_EQ(row("DF_JobSubCategory", order), "IT02|");
}

TEST_F(JobPostings, ReachThePortalWithTheNextSave) {
    const QString order = first("T");
    // Two subcategories are marked as default, but AD01 is not the one to propose: the default has
    // to belong to the order's category, IT.
    db1.Execute("UPDATE OrderMaster SET DF_JobCategory = 'IT', DF_JobSubCategory = NULL "
                "UPDATE CodeDFJobSubCategory SET IsDefault = 1 WHERE Code IN ('AD01', 'IT02')");
    TBaseScrollForm& form = open("OM01", order);
    const auto choose = [&](const char* command) {
        for (QAction* action : form.findChild<QPushButton*>("PostingLinqoAction")->menu()->actions())
            if (action->text() == command) {
                ASSERT_TRUE(action->isEnabled()) << command;
                action->trigger();
            }
    };
    EXPECT_EQ_SOON(said(form, "PostingLinqoStatus"), "Not posted");
    EXPECT_EQ(static_cast<TQORCombo*>(form.fieldNamed(u"pdcmbDF_JobSubCategory"))->GetCDCode(), "IT02");
    choose("Submit");
    // The choice is merely noted on the form, so both the stored status and the coming one are
    // shown.
    EXPECT_EQ(said(form, "PostingLinqoStatus"), "Not posted\nChange to Submitted on Save");
    session.answers.expect("will discard any changes", Answer::Yes);
    Click(form, "Refresh");
    EXPECT_EQ_SOON(said(form, "PostingLinqoStatus"), "Not posted") << "what was chosen is given up, too";
    choose("Submit");
    // Save stops at the missing date, and the status in the database is still empty afterwards.
    session.answers.expect("Remove Date");
    Click(form, "Save");
    EXPECT_EQ(row("Linqo_Posting_Status", order), "|");

    Type(form, "pdeDF_JobExperience", "Any");
    Type(form, "PostingLinqoTitle", "Packer");
    for (const char* date : {"PostingLinqoBeginDate", "PostingLinqoEndDate"}) Type(form, date, DayText(9, 3));
    // The category goes first, because the list of subcategories depends on it.
    for (const auto& [choice, code] : {std::pair{"pdcmbDF_JobCategory", "AC"}, {"pdcmbDF_JobSubCategory", "AC02"}})
        form.fieldNamed(QString(choice))->SetEditText(code);
    Click(form, "Save");
    EXPECT_EQ(row("Linqo_Posting_Status, Linqo_Posting_Title, DF_JobSubCategory, DF_JobEducation", order), "S|Packer|AC02|0|");
    {
        TBaseScrollForm& copy = open("OM01", order);
        EXPECT_EQ_SOON(said(copy, "PostingLinqoStatus"), "Submitted for posting");
        session.answers.expect("Order has been duplicated");
        Click(copy, "Duplicate Order");
        copy.openPage("Job Posting");
        EXPECT_EQ_SOON(said(copy, "PostingLinqoStatus"), "") << "nobody has posted the copy";
        // The copy is given up unsaved, so no second order is left behind.
        session.answers.expect("Changes have not been saved", Answer::No);
        Click(copy, "Close");
    }

    // What a submitted job needs is asked for though nobody has looked at its page.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    db1.Execute("UPDATE OrderMaster SET Linqo_Posting_End_Date = NULL, DF_JobCategory = 'IT', DF_JobSubCategory = NULL WHERE Order_ID = " +
                order);
    // Opened without the detail that open() passes, so the form does not start at the Job Posting
    // page.
    OpenScreen({.screen = "OM01", .record = order});
    TBaseScrollForm& again = *OpenScreenWithID<TBaseScrollForm>("OM01");
    Type(again, "pdePositionTitle", "Packer");
    session.answers.expect("Remove Date");
    Click(again, "Save");
    // The missing date is set by field name, and the second Save stores the proposed subcategory
    // as well.
    again.fieldNamed(u"PostingLinqoEndDate")->SetEditText(DayText(9, 3));
    Click(again, "Save");
    EXPECT_EQ(row("DF_JobSubCategory", order), "IT02|");
}
