/*
 * Drives dialogs, screens and address fields as a user would, by keys, clicks and typing, and
 * checks what is shown, returned and stored. A modal call doesn't return before its dialog is
 * closed, so the handler for it is handed to an InNextDialog first and runs while the dialog is
 * open. For the same reason the answers to expected questions are queued in the Session before the
 * step that asks them. Checks that depend on the window system or on loading use the SOON macros,
 * which wait, where the plain ones look at once. Database changes go through db1, partly to play a
 * colleague who works at the same time.
 */
#include "controls/fields/combo.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/messages.h"
#include "core/questions.h"
#include "core/sql.h"
#include "platform/web_view.h"
#include "screens/dialogs/change_dates.h"
#include "screens/dialogs/web_browser.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/list_splitter.h"
#include "screens/forms/record_form.h"
#include "screens/history/planned_item.h"
#include "screens/message_dialog.h"
#include "screens/places/postal_address.h"
#include "screens/places/postal_codes.h"
#include "screens/records/record_summary.h"
#include "screens/session/user_list.h"
#include "support/changes.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/row_menu.h"

#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPointer>
#include <QPushButton>
#include <QRadioButton>
#include <QScrollArea>
#include <QScrollBar>
#include <QStatusBar>
#include <QTableView>

// Looks a button up by its caption without the mnemonic mark, so "&Next" is found as "Next". The
// mark is removed from a copy, the button keeps it. The result is null for an unknown caption, and
// the callers use it unchecked, so they may only ask for captions that the dialog has.
static QPushButton* button(QDialog& dialog, const QString& caption) {
    for (auto* each : dialog.findChildren<QPushButton*>())
        if (each->text().remove('&') == caption) return each;
    return nullptr;
}

TEST(Messages, AreReadOneAfterTheOther) {
    // Messages without a title of their own get one made from this name, as the second and third
    // below show.
    InstallHouseMessages("Calvane Quova 17");
    QStringList reported;
    // The handler writes into a local variable, so it must be taken out again before the test
    // ends.
    SetReportHandler([&reported](const QStringList& texts) { reported = texts; });
    {
        const InNextDialog read([&](QDialog& dialog) {
            shoot(dialog, "messages");
            // Each row is a press, the texts then expected and the buttons then offered. The first
            // row has an empty press, because it describes the dialog as it opens. The last goes
            // back from the third message to the second, which must look as it did before.
            for (const auto& [step, says, offers] : // what is said, and what can be pressed then
                 {std::tuple{"", "Database|The first\nof three|547 / SQL Server     Message 1 of 3", "Next"},
                  {"Next", "Calvane Quova 17 Message|The second|50000 / SQL Server     Message 2 of 3", "Previous Next Report"},
                  {"Next", "Calvane Quova 17 Message|The last|Message 3 of 3", "Previous"},
                  {"Previous", "Calvane Quova 17 Message|The second|50000 / SQL Server     Message 2 of 3", "Previous Next Report"}}) {
                if (*step) button(dialog, step)->click();
                QStringList offered;
                // Buttons are collected in this fixed order, so the expected lists have to name
                // them as Previous, Next, Report. A button counts only when it is both visible and
                // enabled.
                for (const char* name : {"Previous", "Next", "Report"})
                    if (button(dialog, name)->isVisible() && button(dialog, name)->isEnabled()) offered += name;
                EXPECT_EQ(offered.join(u' '), offers) << says;
                // The window title comes first, then the labels that have text. The last message
                // has neither a source nor a number, so its line is only "Message 3 of 3".
                QStringList said{dialog.windowTitle()};
                for (const auto* label : dialog.findChildren<QLabel*>())
                    if (!label->text().isEmpty()) said += label->text();
                EXPECT_EQ(said.join(u'|'), says);
            }
            // The second message is showing again by now, the only one of the three that offers
            // Report.
            button(dialog, "Report")->click();
            button(dialog, "OK")->click();
        });
        // The values are text, title, source, number, kind and whether it can be reported. The
        // first gives the title "Database" and the line "547 / SQL Server", and its "\r\n" is
        // shown as a plain "\n".
        QORMultiMessage({{"The first\r\nof three", "Database", "SQL Server", 547, MessageType::Error, false},
                         {"The second", {}, "SQL Server", 50000, MessageType::Error, true},
                         {"The last", {}, {}, 0, MessageType::Warning, false}});
    }
    // One press reports the three texts together, not just the message on view, and with their
    // line breaks as they were given.
    EXPECT_EQ(reported, (QStringList{"The first\r\nof three", "The second", "The last"}));
    {
        const InNextDialog read([](QDialog& dialog) {
            // Two hundred lines are meant to be higher than the monitor: the window has to stay
            // below the available height and let the text scroll.
            EXPECT_LT(dialog.frameGeometry().height(), dialog.screen()->availableSize().height());
            const auto* lines = dialog.findChild<QScrollArea*>()->verticalScrollBar();
            // The key goes to the dialog itself and not to the scroll area, so paging must work
            // wherever the focus is.
            QTest::keyClick(&dialog, Qt::Key_PageDown);
            EXPECT_GT(lines->value(), 0);
            QTest::keyClick(&dialog, Qt::Key_PageUp);
            EXPECT_EQ(lines->value(), 0);
            button(dialog, "OK")->click();
        });
        showError(QString("One of very many lines\r\n").repeated(200));
    }
    {
        const InNextDialog refuse([](QDialog& dialog) {
            shoot(dialog, "question");
            QString said;
            for (const auto* label : dialog.findChildren<QLabel*>()) said += label->text();
            EXPECT_TRUE(said.contains("Assignments")) << said.toStdString();
            QTest::keyClick(&dialog, Qt::Key_Return);
        });
        // The names are passed as one text with line breaks, and the question has to repeat them.
        // Enter alone must come out as a refusal.
        EXPECT_FALSE(MessageDelete("Assignments\nHistory\n")) << "Enter destroys nothing";
        const InNextDialog agree([](QDialog& dialog) {
            // Tab moves from the button that has the focus at first to Yes. The focus widget is
            // asked for again in the next line, so that Enter reaches the new one.
            QTest::keyClick(dialog.focusWidget(), Qt::Key_Tab);
            QTest::keyClick(dialog.focusWidget(), Qt::Key_Return);
        });
        EXPECT_TRUE(confirm("Continue with DELETE ?")) << "unless Yes was gone to";
    }
    using enum Answer;
    // Enter takes Yes, OK or Retry, even where it is listed after Cancel or Ignore. Escape takes
    // Cancel if there is one, otherwise No, and the only button if that is OK. The letters work
    // without Alt.
    const struct {
        QList<Answer> buttons;
        Qt::Key key;
        Answer answer;
    } keys[] = {{{Yes, No}, Qt::Key_Return, Yes},         {{Yes, No}, Qt::Key_Escape, No}, {{Yes, No, Cancel}, Qt::Key_Escape, Cancel},
                {{Cancel, OK}, Qt::Key_Return, OK},       {{Yes, No}, Qt::Key_N, No},      {{Yes, No}, Qt::Key_Y, Yes},
                {{Ignore, Retry}, Qt::Key_Return, Retry}, {{OK}, Qt::Key_Escape, OK}};
    for (const auto& one : keys) {
        const InNextDialog press([&](QDialog& dialog) { QTest::keyClick(dialog.focusWidget(), one.key); });
        EXPECT_EQ(ask({.text = "Shall it?", .buttons = one.buttons}), one.answer) << one.key;
    }
    // Both settings outlive the test, and the report handler still refers to the local list.
    SetReportHandler({});
    setMessagePresenter(nullptr);
}

namespace {
// The smallest dialog with something to lose: one required field, and the check for unsaved
// changes switched on.
struct NameDialog : TBaseOKCancelForm {
    TQORxEdit& name = field<TQORxEdit>("name", "Name").required();
    void FormCreate() override { FCheckForChanges = true; }
};
} // namespace

TEST(Dialogs, AskAboutWhatWasTypedAndNothingElse) {
    Session session;
    {
        // Nothing has been typed and no answer is queued: closing must not ask, though the
        // required name is empty.
        const InNextDialog leave([](QDialog& dialog) { dialog.close(); });
        NameDialog().ShowModal();
    }
    session.answers.expect("Changes have not been saved", Answer::No);
    const InNextDialog type([](QDialog& dialog) {
        // The keys go to whatever has the focus, so this also needs the name field to have it when
        // the dialog opens.
        QTest::keyClicks(QApplication::focusWidget(), "Ann");
        dialog.close();
    });
    NameDialog().ShowModal();
}

namespace {
// A record form that holds nothing but an address. The address is given the form, which is how its
// fields can be found by name there.
struct AddressForm : TBaseForm {
    AddressForm() : TBaseForm("UT01", {"EmployeePastEmployer", "Past_Employer_ID"}) {}
    PostalAddress address{*this};
};
} // namespace

TEST(Screens, AreAsLargeAsTheirFieldsWhenTheMonitorChangesMeanwhile) {
    // Calls FitScreen in the middle of being shown, before the dialog has settled, as a change of
    // monitor would.
    struct SlowDialog : NameDialog {
        void FormShow() override {
            if (monitorChanges) FitScreen();
        }
        bool monitorChanges = false;
    } slow, other;
    slow.monitorChanges = true;
    // The undisturbed dialog is shown first and gives the size that the other one is measured
    // against.
    for (SlowDialog* dialog : {&other, &slow}) {
        const InNextDialog leave([](QDialog& opened) { opened.reject(); });
        dialog->ShowModal();
    }
    EXPECT_EQ(slow.size(), other.size());
}

TEST(Screens, KnowWhichOneTheUserHasGoneTo) {
    Session session;
    AddressForm first, second;
    for (AddressForm* form : {&first, &second}) ASSERT_TRUE(form->Open());
    EXPECT_EQ(g_wq.CurrentForm(), &second);
    // Activation passes through the window system and arrives later, hence the check that waits.
    first.activateWindow(); // a click on it does the same
    EXPECT_EQ_SOON(g_wq.CurrentForm(), static_cast<TBForm*>(&first));
}

TEST(Screens, FitASmallerMonitorOnceTheyAreNoLongerMinimised) {
    Session session;
    AddressForm form;
    ASSERT_TRUE(form.Open());
    // Far outside the monitor, so that there is something to bring back. While the form is
    // minimised, FitScreen has to leave the position alone; it is put right when the form is shown
    // again.
    form.move(5000, 5000);
    form.showMinimized();
    form.FitScreen();
    EXPECT_EQ(form.x(), 5000) << "Xfce would bring it back";
    form.showNormal();
    EXPECT_SOON(form.screen()->geometry().contains(form.geometry()));
    // A step up and to the left, away from the edge that it had been beyond, so the form still
    // fits and must not be moved.
    const QPoint chosen = form.pos() + QPoint(-20, -30);
    form.move(chosen);
    form.FitScreen();
    EXPECT_EQ(form.pos(), chosen) << "what fits stays where the user has put it";
}

TEST(Screens, CanBeMaximisedOnceTheyAreActive) {
    Session session;
    AddressForm form;
    ASSERT_TRUE(form.Open());
    // The button to maximise is added only after the form has become active, so the flag is waited
    // for.
    EXPECT_SOON(form.windowHandle()->flags().testFlag(Qt::WindowMaximizeButtonHint));
    form.showMaximized();
    // A maximised form already fills its space, and fitting it must neither shrink nor move it.
    const QRect all = form.geometry();
    form.FitScreen();
    EXPECT_EQ(form.geometry(), all);
}

// However often its border has been dragged.
TEST(Screens, GiveAListItsWidthBackOnADoubleClick) {
    ListSplitter both;
    auto* fields = new QScrollArea;
    fields->setWidget(new QWidget);
    both.Hold(*new QListWidget, *fields);
    both.resize(1000, 300);
    both.show();
    both.setSizes({350, 650});
    // The sizes are read back instead of taken as 350 and 650, because the border between the two
    // needs some of the 1000 pixels itself.
    const QList<int> first = both.sizes();
    for (const int width : {200, 500}) {
        QWidget& border = *both.handle(1);
        QTest::mousePress(&border, Qt::LeftButton);
        // Mouse positions count from the border's own left edge. With the border at 350 and a
        // wanted width of 200, the mouse goes to -150.
        QTest::mouseMove(&border, {width - border.x(), 5});
        QTest::mouseRelease(&border, Qt::LeftButton);
        // The tolerance allows for the border's width and the spot where it was gripped.
        EXPECT_NEAR(both.sizes()[0], width, 10);
    }
    // Without this, drags that did nothing would let the last comparison succeed.
    EXPECT_NE(both.sizes(), first);
    QTest::mouseDClick(both.handle(1), Qt::LeftButton);
    EXPECT_EQ(both.sizes(), first);
}

TEST(WebPages, StandInAWindowOfTheirOwn) {
    Session session;
    ShowWebBrowserForm("Guide", "about:blank");
    // The pointer becomes null when the page is destroyed, which is how the last line sees that
    // Escape has removed the window and not just hidden it.
    const QPointer<TBForm> page = g_wq.CurrentForm();
    EXPECT_TRUE(IsWebPage(*page));
    EXPECT_EQ(page->windowTitle(), "Guide");
    EXPECT_EQ_SOON(page->findChild<WebView*>()->address(), QUrl("about:blank"));
    QTest::keyClick(page, Qt::Key_Escape);
    EXPECT_SOON(!page);
}

TEST(Users, WhoAdministerAreRed) {
    // Makes the protected initStyleOption callable, so the colour can be checked without painting
    // anything.
    struct Shown : UserDelegate {
        using UserDelegate::initStyleOption;
    };
    Session session;
    QListWidget list;
    list.addItems({"demo - Dana Meyer", "GRACE - Grace Hall"});
    for (int row = 0; row < 2; ++row) {
        QStyleOptionViewItem option;
        Shown().initStyleOption(&option, list.model()->index(row, 0));
        EXPECT_EQ(option.text, list.item(row)->text());
        // Compares two truths, so it fails both when the administrator in row 0 isn't coloured and
        // when the other user is.
        EXPECT_EQ(option.palette.color(QPalette::Text) == house::missing, row == 0);
    }
}

TEST(PostalCodes, FillTheAddressAndAreAddedWhereMissing) {
    Session session;
    // Copies the last place under the next key and another city name. Its postal code now has two
    // places, and typing it has to ask which one is meant.
    db1.Execute("INSERT INTO CodeGeoLocation (GeoLocationKey, PostalCode, City, StateCode, County, Country) "
                "SELECT GeoLocationKey + 1, PostalCode, 'Elsewhere', StateCode, County, Country FROM CodeGeoLocation "
                "WHERE GeoLocationKey = (SELECT MAX(GeoLocationKey) FROM CodeGeoLocation)");
    // Read after the copy was added and sorted by key, so the last row is Elsewhere. The first row
    // stands for a code with a single place.
    const ResultSet places = db1.Query("SELECT PostalCode, City, StateCode FROM CodeGeoLocation WHERE City <> '' ORDER BY GeoLocationKey");
    const auto row = [&](int at) { return places.value(at, 1) + " / " + places.value(at, 2); };
    const int last = int(places.rowCount()) - 1;
    AddressForm form;
    // The form lives on the stack and is closed further down; deleting itself then would free
    // memory that isn't its own.
    form.setAttribute(Qt::WA_DeleteOnClose, false);
    ASSERT_TRUE(form.Open());
    // Replaces the whole code and leaves the field with Tab, which starts the search for the
    // place. The form must be active first, since a dialog may just have closed above it. A failed
    // ASSERT leaves only this function, not the test.
    const auto type = [&](const QString& code) {
        form.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&form));
        form.address.postalCode.FocusEdit();
        QTest::keyClick(form.address.postalCode.edit(), Qt::Key_A, Qt::ControlModifier);
        QTest::keyClicks(form.address.postalCode.edit(), code);
        QTest::keyClick(form.address.postalCode.edit(), Qt::Key_Tab);
    };

    type(places.value(0, 0));
    EXPECT_EQ(form.address.place().cityState(), row(0)) << "the only place of the code";
    // Nine digits may be typed with a hyphen or without. For a code 60601, "60601-1234" is split
    // into 60601 and 1234, and "606015678" into 60601 and 5678.
    for (const char* more : {"-1234", "5678"}) {
        type(places.value(0, 0) + more);
        EXPECT_EQ(form.address.postalCode.GetEditText() + form.address.postalPlus.GetEditText(),
                  places.value(0, 0) + QString(more).right(4));
        EXPECT_EQ(dynamic_cast<QLineEdit&>(*form.address.postalCode.edit()).text(), places.value(0, 0)) << "the rest stands beside it";
    }
    {
        const InNextDialog pick([&](QDialog& list) {
            EXPECT_EQ(list.findChild<TQORGridSQL*>()->GetRowCount(), 2);
            auto& status = *list.findChild<QStatusBar*>();
            const QString found = "2 postal codes match the search criteria";
            EXPECT_EQ_SOON(status.currentMessage(), found);
            // A field with the focus shows its hint in the status bar. The table has none, so the
            // number found comes back when the focus goes there.
            dynamic_cast<TBForm&>(list).fieldNamed(u"pdeCity")->FocusEdit();
            EXPECT_NE(status.currentMessage(), found) << "a field's hint comes before it";
            list.findChild<QTableView*>()->setFocus();
            EXPECT_EQ(status.currentMessage(), found);
            shoot(list, "postal_codes");
            ASSERT_TRUE(list.findChild<TQORGridSQL*>()->SelectRow({"City"}, {"Elsewhere"}));
            QTest::keyClick(&list, Qt::Key_F9);
        });
        type(places.value(last, 0));
    }
    EXPECT_EQ(form.address.place().cityState(), row(last));
    // Back to the first place, so that there is something to keep when the next choice is
    // declined.
    type(places.value(0, 0));
    {
        const InNextDialog dontPick([](QDialog& list) { QTest::keyClick(&list, Qt::Key_Escape); });
        type(places.value(last, 0));
    }
    EXPECT_EQ(form.address.postalCode.GetEditText(), places.value(0, 0)) << "no choice, no other place";
    EXPECT_EQ(form.address.place().cityState(), row(0));
    {
        session.answers.expect("Unable to locate Postal Code.", Answer::Yes);
        // City and state are offered to the new place beforehand. The apostrophe also has to get
        // through the SQL that stores it.
        form.address.Suggest("O'Fallon", "IL"); // as a résumé says
        const InNextDialog add([](QDialog& place) {
            auto& counties = *place.findChild<TQORCombo*>("pdcbCountyDescription");
            EXPECT_GE(counties.IndexOfCode("17031"), 0) << "those of the state";
            auto& state = *place.findChild<TQORCombo*>("pdcbState");
            // A county belongs to its state, so another state must clear the one chosen. IN comes
            // first because IL is already set, and IL again brings back its own counties.
            for (const char* another : {"IN", "IL"}) {
                counties.SetItemIndex(0);
                state.SetItemIndex(state.IndexOfCode(another));
                EXPECT_FALSE(counties.HasValue());
            }
            // The loop left the county empty, and it is chosen once more before F9 saves.
            counties.SetItemIndex(0);
            shoot(place, "postal_code");
            QTest::keyClick(&place, Qt::Key_F9);
        });
        type("77777");
    }
    EXPECT_EQ(form.address.place().cityState(), "O'Fallon / IL");
    {
        session.answers.expect("Unable to locate Postal Code.", Answer::Yes);
        const InNextDialog giveUp([](QDialog& place) { place.reject(); });
        type("88888");
    }
    EXPECT_EQ(form.address.postalCode.GetEditText(), "77777") << "the old place stays, and its code";
    // After No to adding the place, an optional field keeps the unknown code, while a required one
    // is emptied.
    for (const auto& [required, typed, left] : {std::tuple{false, "88888", "88888"}, {true, "99999", ""}}) {
        form.address.postalCode.SetRequired(required);
        session.answers.expect("Unable to locate Postal Code.", Answer::No);
        type(typed);
        EXPECT_EQ(form.address.postalCode.GetEditText(), left) << "it may lie abroad";
    }
    session.answers.expect("Changes have not been saved.", Answer::No);
    form.close();

    // A code that a branch uses, which therefore can't be deleted.
    const QString used = db1.ExecuteCommand("SELECT PostalCode FROM CFG_BranchProfile WHERE Branch_ID = 'CHI'");
    const InNextDialog manage([&](QDialog& list) {
        // Searches the list for a code with F5 and opens the row found with F9. The handler for
        // that second dialog is set up just before F9, as it runs inside the one for the list.
        const auto edit = [&list](const QString& code, std::function<void(TBForm&)> work) {
            Type(dynamic_cast<TBForm&>(list), "pdePostal", code);
            QTest::keyClick(&list, Qt::Key_F5);
            const InNextDialog place([&work](QDialog& dialog) { work(dynamic_cast<TBForm&>(dialog)); });
            QTest::keyClick(&list, Qt::Key_F9);
        };
        // Nothing has been searched for yet, so F9 has no row to open and must say what to do.
        session.answers.expect("Type a postal code or a city and press Enter");
        QTest::keyClick(&list, Qt::Key_F9);
        edit("77777", [&session](TBForm& place) {
            Type(place, "pdeCity", "Newport");
            // Changes the row after the dialog has read it. The first Save then reports Westport
            // and stores nothing, the second overwrites it with Newport.
            db1.Execute("UPDATE CodeGeoLocation SET City = 'Westport' WHERE PostalCode = '77777'"); // by a colleague
            session.answers.expect("Westport");
            Click(place, "Save");
            EXPECT_TRUE(place.isVisible()) << "he has read it, and replaces it";
            Click(place, "Save");
        });
        EXPECT_EQ(list.findChild<TQORGridSQL*>()->CellText("City"), "Newport");
        // rowOf puts a bar after each value, the last one included.
        EXPECT_EQ(rowOf("SELECT COUNT(*), MAX(City) FROM CodeGeoLocation WHERE PostalCode = '77777'"), "1|Newport|");
        edit(used, [&](TBForm& place) {
            session.answers.expect("This can't be deleted: it is used by 1 branch");
            Click(place, "Delete");
            place.close();
        });
        edit("77777", [&](TBForm& place) {
            session.answers.expect("Delete this postal code?", Answer::Yes);
            Click(place, "Delete");
        });
        list.close();
    });
    ManagePostalCodes();
    EXPECT_EQ(rowOf("SELECT COUNT(*) FROM CodeGeoLocation WHERE PostalCode = '77777'"), "0|");
}

// One that is copied is the same until any part of it is changed; what is shown of its place are the office's own names.
TEST(PostalAddress, IsComparedInAllItsParts) {
    Session session;
    struct TwoAddresses : QWidget, FormFields {
        TwoAddresses() : FormFields(this) {}
        PostalAddress home{*this};
        // The second address needs names of its own, because both sets of fields belong to one
        // form. Plain names such as pdeAddress1 mean the home address.
        PostalAddress mail{*this, {.names = "Mail"}};
    } form;
    form.home.SetPlace(*GotGeoAddress(db1.ExecuteCommand("SELECT MAX(GeoLocationKey) FROM CodeGeoLocation WHERE City <> ''")));
    const QString names =
        rowOf("SELECT F.Description, C.Description FROM CodeGeoLocation, CodeFIPS F, CodeGeoCountry C WHERE F.Code = County "
              "AND C.Code = Country AND GeoLocationKey = " +
              form.home.place().key);
    EXPECT_EQ(form.home.place().county + u'|' + form.home.place().country + u'|', names);
    // Filled before the first copy, so the four added digits have to be carried over too.
    form.home.postalPlus.SetEditText("1111");
    form.mail.CopyFrom(form.home);
    for (const char* part : {"pdeAddress1", "pdeAddress2", "pdePostal", "pdePostalPlus", "pdeGeoLocationKey"}) {
        form.fieldNamed(QString(part))->SetEditText("12345");
        EXPECT_FALSE(form.mail.SameAs(form.home)) << part;
        form.mail.CopyFrom(form.home);
        // Copying makes the two alike again, except after a key was put straight into its field:
        // then they stay different. That part comes last, so it can't disturb the others.
        EXPECT_EQ(form.mail.SameAs(form.home), QString(part) != u"pdeGeoLocationKey") << part;
    }
}

TEST(PostalAddress, SaysThatItsPlaceIsGone) {
    Session session;
    // The key "0" stands for no place. It gives no address and no complaint.
    EXPECT_FALSE(GotGeoAddress("0")) << "it was never filled in";
    session.answers.expect("The Postal code information on this record is incorrect.");
    // A key that finds no place brings a message but is still returned, so the record's reference
    // isn't lost.
    EXPECT_EQ(GotGeoAddress("999999")->key, "999999");
}

TEST(Dates, OfSeveralAreSetOrMoved) {
    Session session;
    for (const ChangedDates what : {ChangedDates::Tasks, ChangedDates::EstimatedEnds}) {
        const bool tasks = what == ChangedDates::Tasks;
        const InNextDialog answer([&](QDialog& dialog) {
            if (!tasks) {
                session.answers.expect("Please enter the new estimated end date.");
                // The first F9 comes with no date entered: it is answered by the message, and the
                // dialog stays open for the second way, seven days earlier.
                QTest::keyClick(&dialog, Qt::Key_F9);
                dialog.findChild<QRadioButton*>("rbDelta")->click();
                dialog.findChild<TQORPanel*>("qorndelta")->SetEditText("-7");
            }
            QTest::keyClick(&dialog, Qt::Key_F9);
        });
        const auto change = AskDateChange(what);
        ASSERT_TRUE(change);
        // Only one of the two results is filled: a day to set, with 0 days, or a number of days,
        // with an invalid date.
        EXPECT_EQ(change->day, tasks ? QDate::currentDate() : QDate()) << "tasks are mostly brought to today";
        EXPECT_EQ(change->days, tasks ? 0 : -7);
    }
}

// Whatever is read of a calendar's item is what was written, and an appointment has a time also where a task had none.
TEST(PlannedItems, ComeBackAsTheyWereStored) {
    Session session;
    const QDateTime noon(QDate(2027, 1, 4), QTime(12, 0));
    // The apostrophe and the double quotes have to come back unharmed from the SQL that stores
    // them.
    PlannedItem item{.subject = "Ann's raise", .comment = "Say \"yes\"", .event = "FU", .user = "ANNA", .suggested = noon};
    const QString key = InsertPlannedItem(item);
    db1.Execute("UPDATE Planner SET IsTimeless = 1");
    // Records the state to compare with, so it must come after IsTimeless is set: the change is
    // then listed as "0 (was 1)".
    const Changes changes(session.database);
    item.actual = noon.addDays(1);
    item.minutes = 45;
    item.alarm = noon;
    item.mailed.others = "ann@example.com";
    ChangePlannedItem(key, item);
    EXPECT_EQ(changes.text(), unwrapped(R"(
        Planner 00000001: DatetimeActual 2027-01-05 12:00, DatetimeAlarm 2027-01-04 12:00, DurationMinutes 45, IsTimeless 0 (was 1),
            SMTPOther ann@example.com)"));
    const auto read = ReadPlannedItem(key);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->comment, item.comment);
    EXPECT_EQ(read->subject, item.subject);
    EXPECT_EQ(read->alarm, item.alarm);
    EXPECT_FALSE(read->isCompleted);
    CompletePlannedItem(key);
    EXPECT_TRUE(ReadPlannedItem(key)->isCompleted);
}

// Two are deleted, one by a colleague. Neither can be edited any more, by keys alone.
TEST(PostalCodes, AreListedWhileTheyExist) {
    DemoSession session;
    // Each text fills two columns at once, the key and the city. The other columns are copied from
    // an existing place, and both rows share the code 60999.
    for (const char* place : {"9990001, 'A'", "9990002, 'B'"})
        db1.Execute(QString("INSERT INTO CodeGeoLocation (GeoLocationKey, City, PostalCode, StateCode, County, Country) "
                            "SELECT %1, '60999', StateCode, County, Country FROM CodeGeoLocation WHERE GeoLocationKey = 60606")
                        .arg(place));
    const InNextDialog manage([&](QDialog& list) {
        const auto& grid = *list.findChild<TQORGridSQL*>();
        list.findChild<TQORPanel*>("pdePostal")->SetEditText("60999");
        QTest::keyClick(&list, Qt::Key_F5);
        EXPECT_EQ(grid.GetRowCount(), 2);
        {
            session.answers.expect("Delete this postal code?", Answer::Yes);
            const InNextDialog edit([](QDialog& place) { place.findChild<TQORSmoothMenu*>()->MenuItemByCaption("Delete")->trigger(); });
            QTest::keyClick(&list, Qt::Key_F9);
        }
        EXPECT_EQ(grid.GetRowCount(), 1);
        // The list on the screen still has the row. F9 must notice that it is gone, say so and
        // empty the list.
        db1.Execute("DELETE FROM CodeGeoLocation WHERE PostalCode = '60999'");
        session.answers.expect("This postal code no longer exists.");
        QTest::keyClick(&list, Qt::Key_F9);
        EXPECT_EQ(grid.GetRowCount(), 0);
        QTest::keyClick(&list, Qt::Key_Escape);
    });
    ManagePostalCodes();
}

TEST(Summaries, TellWhoOrWhatItIs) {
    DemoSession session;
    // An order whose key differs from its division's, so that taking one for the other can't go
    // unnoticed.
    const QString order = db1.ExecuteCommand("SELECT MIN(Order_ID) FROM OrderMaster WHERE Order_ID <> Division_ID");
    const QString division = RelatedKey(TQORContext::Order, order, TQORContext::Division);
    const QString customer = CustomerName(TQORContext::Order, order);
    // Lists how the text must begin and the fewest lines it may have. An empty beginning fits
    // whatever is shown.
    struct Case {
        RecordSummary::What what;
        QString key, begins;
        int lines;
    };
    for (const Case& c : {Case{RecordSummary::EmployeeAddress, "00000001", EmployeeName("00000001"), 4},
                          {RecordSummary::DivisionAddress, division, customer, 5},
                          {RecordSummary::DivisionName, division, customer + " - ", 1},
                          {RecordSummary::OrderAssignments, order, "", 1},
                          {RecordSummary::OrderZentraMatch, order, customer, 4}}) {
        RecordSummary summary(c.what);
        summary.Show(c.key);
        EXPECT_TRUE(summary.Text().startsWith(c.begins)) << summary.Text().toStdString();
        EXPECT_GE(summary.Text().split('\n').size(), c.lines) << summary.Text().toStdString();
        // An empty key must clear what the last record left behind.
        summary.Show({});
        EXPECT_EQ(summary.Text(), "");
    }

    // Catches the openings of the letter screen, so the test can see which record the menu passed
    // on.
    Opened letters({"LETTER"});
    User.MSWordAccessOK = true;
    RecordSummary clicked(RecordSummary::DivisionName);
    clicked.Show(division);
    clicked.show();
    Choose(clicked, "Word Document...");
    ASSERT_EQ(letters.size(), 1);
    EXPECT_EQ(letters[0].owner, division);
    EXPECT_EQ(letters[0].context, "DV");

    User.MSOutlookAccessOK = true;
    // "none" is no mail address, so choosing to send mail must end in the message for both kinds
    // of summary.
    db1.Execute("UPDATE EmployeeMaster SET InternetSMTPEmail = 'none' WHERE Employee_ID = '00000001' "
                "UPDATE DivisionMaster SET InternetSMTPEmail = 'none' WHERE Division_ID = " +
                QuotedStr(division));
    for (const auto& [what, key] :
         {std::pair{RecordSummary::EmployeeAddress, QString("00000001")}, {RecordSummary::OrderAssignments, order}}) {
        RecordSummary mailed(what);
        mailed.Show(key);
        mailed.show();
        session.answers.expect("Invalid email address.");
        Choose(mailed, "Send Email with Outlook");
    }

    db1.Execute("UPDATE DivisionMaster SET Division_Name = 'Warehouse Operations, Night Shift and Maintenance'");
    RecordSummary narrow(RecordSummary::DivisionAddress);
    // The second value is a contact's name, one more line to find room for.
    narrow.Show(division, "Ann Lee"); // a contact's
    narrow.resize(300, 200);
    narrow.show();
    // The long name has to wrap inside 300 pixels and so ask for more height, here more than three
    // lines of text.
    EXPECT_EQ(narrow.width(), 300) << "a long name widens the window";
    EXPECT_GT(narrow.sizeHint().height(), 3 * narrow.fontMetrics().height());
}
