/*
 * Opens the small record screens of divisions, customers and contacts the way a user would, and
 * checks what their saves leave in the database. The fixture registers the screens and holds the
 * demo session, a fixed division and a contact of that division. Most tests prepare a table with
 * SQL, get the window from open(), type and click in it, and read the result back through one(). A
 * message that a step should bring up is announced to session.answers before the click or the
 * typing that causes it.
 */
#include "controls/form/form_part.h"
#include "controls/grid/grid.h"
#include "customers/screens.h"
#include "screens/forms/scroll_form.h"
#include "screens/lists/related_list.h"
#include "screens/records/record_changes.h"
#include "support/demo.h"
#include "support/person.h"
#include "support/row_menu.h"
#include "support/windows.h"

#include <QFile>
#include <QPushButton>
#include <QTableView>
#include <QToolButton>

// The small records of divisions, customers and contacts.

namespace {

const QString division = "00000001";

// Each value of the first row is followed by a bar, the last one too, so a count of one reads
// "1|".
QString one(const QString& sql) { return db1.Query(sql).joined(0, "|"); }

class SmallRecords : public testing::Test {
protected:
    SmallRecords() { RegisterCustomerScreens(); }

    // Windows closed earlier may still be waiting for their deferred deletion. It is carried out
    // first, so that OpenScreenWithID can't find one of those. Failure throws, because a gtest
    // ASSERT can't be used in a function that returns a reference.
    static TBaseScrollForm& open(const Opening& opening) {
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        if (!OpenScreen(opening) || !OpenScreenWithID(opening.screen)) throw std::runtime_error("Nothing opened.");
        return *OpenScreenWithID<TBaseScrollForm>(opening.screen);
    }

    DemoSession session;
    // Members are initialised in the order of their declaration, so the session exists before this
    // query runs.
    const QString contact = db1.ExecuteCommand("SELECT MIN(Contact_ID) FROM ContactMaster WHERE Division_ID = '" + division + "'");
};

} // namespace

TEST_F(SmallRecords, SayWhatADivisionWouldLikeToBeOffered) {
    // The first two rows leave out the last member and get the default message; only the project
    // screen has its own wording.
    const struct {
        const char *screen, *table, *key, *field, *code, *missing = "No contact is entered.";
    } targets[] = {
        {"DV05", "DivisionTargetSkill", "Target_Skill_ID", "pdeSkill_ID", "SELECT MIN(Code) FROM IO_Skill"},
        {"DV08", "DivisionTargetDOT", "Target_DOT_ID", "pdeDOT_Code", "SELECT MIN(DOT_Code) FROM IO_DOTCode"},
        {"DV04", "DivisionProject", "Project_ID", "pdcbProjectMonth", "SELECT MIN(Code) FROM IO_Month", "A contact is required"}};
    const Opened reports({"CR01"});
    for (const auto& [screen, table, key, field, code, missing] : targets) {
        SCOPED_TRACE(table);
        // With the table emptied, the row read after saving can only be the one this screen wrote.
        db1.Execute(QString("DELETE FROM ") + table);
        TBaseScrollForm& target = open({.screen = screen, .owner = division});
        // The first click comes before a contact is typed and must be refused. The same click
        // after the contact is there opens the report.
        session.answers.expect(missing);
        target.findChild<QPushButton*>("sbNewCallReport")->click();
        target.fieldNamed(QString(field))->SetEditText(db1.ExecuteCommand(code));
        Type(target, "pdeContactKey", contact);
        target.findChild<QPushButton*>("sbNewCallReport")->click();
        EXPECT_EQ(reports.last().owner, contact);
        shoot(target, screen);
        Front(target);
        Press(Qt::Key_F9);
        // The row reads as ID, division and contact, each followed by a bar. Its first section is
        // used below to open the record again.
        const QString row = one(QString("SELECT %1, Division_ID, ContactKey FROM %2").arg(key, table));
        EXPECT_EQ(row, target.PrimaryID() + '|' + division + '|' + contact + '|');
        target.close();

        // A list of what an employee could do there doesn't name the division.
        TBaseScrollForm& again = open({.screen = screen, .record = row.section('|', 0, 0)});
        // This window was opened by record alone, without an owner, so the name that ends its
        // title has to be found from the stored row.
        EXPECT_TRUE(again.windowTitle().endsWith(" - Lakeshore Distribution")) << again.windowTitle().toStdString();
        session.answers.expect("There are no related items.", Answer::Yes);
        session.answers.expect("Delete successful");
        Click(again, "Delete");
        EXPECT_EQ(one(QString("SELECT COUNT(*) FROM ") + table), "0|");
    }
}

TEST_F(SmallRecords, AskForEachRequirementOnce) {
    for (const auto& [screen, table, owner] : {std::tuple{"DV09", "DivisionAssignmentRequirements", "Division_ID"},
                                               std::tuple{"CM13", "CustomerAssignmentRequirements", "Customer_ID"}}) {
        SCOPED_TRACE(table);
        // arg() with several values replaces each occurrence of a marker, so one table name serves
        // both the DELETE and the INSERT.
        db1.Execute(QString("DELETE FROM %1 INSERT INTO %1 (%2, Assignment_Requirement, Comment) "
                            "VALUES ('00000001', 'D01', 'Ten panels')")
                        .arg(table, owner));
        TBaseScrollForm& form = open({.screen = screen, .owner = "00000001"});
        // Typing a requirement that is already stored brings up its row instead of starting a
        // second one: the comment appears and the key can't be changed any more. Saving then
        // updates, which the count of 1 below proves.
        Type(form, "pdeAssignmentRequirement", "D01"); // it is there already
        EXPECT_EQ(form.fieldNamed(u"pdeComment")->GetEditText(), "Ten panels");
        EXPECT_TRUE(form.fieldNamed(u"pdeAssignmentRequirement")->IsReadOnly());
        Type(form, "pdeComment", "Five panels");
        Click(form, "Save");
        EXPECT_EQ(one(QString("SELECT COUNT(*), MAX(Comment) FROM ") + table), "1|Five panels|");
    }
}

TEST_F(SmallRecords, KnowHowADivisionHires) {
    db1.Execute("DELETE FROM DivisionCareerMaster");
    TBaseScrollForm& form = open({.screen = "DV07", .owner = division});
    Type(form, "pdeInterview2_Contact_Name", "Nobody O'Known");
    // The name belongs to no contact, so the jump is refused, but it is still a valid entry and is
    // saved as typed. Its apostrophe has to survive the SQL as well.
    session.answers.expect("Cannot jump to contact \"Nobody O'Known\"");
    for (auto* button : form.fieldNamed(u"pdeInterview2_Contact_Name")->findChildren<QToolButton*>())
        if (button->toolTip() == "Jump") button->click();
    Type(form, "pdeInterview1_Contact_Name", ContactName(contact));
    for (auto* button : form.fieldNamed(u"pdeInterview1_Contact_Name")->findChildren<QToolButton*>())
        if (button->toolTip() == "Jump") button->click();
    EXPECT_EQ(OpenScreenWithID("CT03")->Key(), contact);
    session.answers.expect("This Contact identifier is not valid.");
    Type(form, "pdeResumeTo_Contact_ID", "77777777");
    // Lets queued work run while the wrong number is still in the field, before the valid one
    // replaces it.
    QCoreApplication::processEvents();
    Type(form, "pdeResumeTo_Contact_ID", contact);
    Click(form, "Save");
    EXPECT_EQ(one("SELECT Division_ID, Interview2_Contact_Name, ResumeTo_Contact_ID FROM DivisionCareerMaster"),
              division + "|Nobody O'Known|" + contact + '|');
    EXPECT_FALSE(form.isVisible()) << "there is nothing more to it";
}

// Two events may have the same description.
TEST_F(SmallRecords, InviteContactsToEvents) {
    // The contact starts with events 1 (Golf) and 3 (Lunch), which leaves event 2, also called
    // Golf, among the others.
    db1.Execute("DELETE FROM ContactEventDetail DELETE FROM ContactEventMaster "
                "INSERT INTO ContactEventMaster (Event_ID, Description, Frequency) "
                "VALUES ('1', 'Golf', 'Y'), ('2', 'Golf', 'Y'), ('3', 'Lunch', 'Y') "
                "INSERT INTO ContactEventDetail (Contact_ID, Event_ID, Unit_Count) VALUES ('" +
                contact + "', '1', 4), ('" + contact + "', '3', 2)");
    TBaseScrollForm& form = open({.screen = "CT04", .owner = contact});
    auto &chosen = *form.findChild<TQORGridSQL*>("srcList"), &others = *form.findChild<TQORGridSQL*>("dstList");
    ASSERT_TRUE(chosen.SelectRow({"Event"}, {"Lunch"}));
    // Lunch goes out and comes back in. The selection is then what it was at the start, so the
    // part must not count as changed.
    Click(form, "Unselect Event");
    others.SelectRow({"Event"}, {"Lunch"});
    Click(form, "Select Event");
    EXPECT_FALSE(dynamic_cast<FormFields&>(form).parts().first()->Changed());

    chosen.SelectRow({"Event"}, {"Lunch"});
    Click(form, "Unselect Event");
    // Only event 2 can be meant here, since event 1 is on the chosen side. A part that told events
    // apart by description would mix the two up.
    others.SelectRow({"Event"}, {"Golf"});
    Click(form, "Select Event");
    shoot(form, "events");
    Click(form, "Save");
    EXPECT_FALSE(form.isVisible());
    const ResultSet rows = db1.Query("SELECT Event_ID, Unit_Count FROM ContactEventDetail ORDER BY Event_ID");
    ASSERT_EQ(rows.rowCount(), 2);
    // Event 1 keeps its count of 4, event 2 is new with a count of 1, and event 3 is gone. Blanks
    // are removed so that padding in the columns doesn't matter.
    EXPECT_EQ(rows.joined(0, "|").remove(' ') + rows.joined(1, "|").remove(' '), "1|4|2|1|");
    const ResultSet all = db1.Query("EXECUTE EP_LIST_CONTACT_EVENT '" + contact + u'\'');
    QString marks;
    // The second column marks the events of this contact: 1 and 2 are chosen and 3 isn't, hence
    // "110".
    for (int row = 0; row < all.rowCount(); ++row) marks += all.value(row, 1);
    EXPECT_EQ(marks, "110");
}

TEST_F(SmallRecords, CarryFilesWhereTheyAreSalesCalls) {
    RegisterRelatedLists();
    const Opened others({"CR01", "HT03"});
    ASSERT_TRUE(OpenScreen({.screen = "VW25", .owner = "00000001"}));
    auto& calls = *OpenScreenWithID("VW25")->findChild<TQORGridSQL*>();
    calls.SetRow(1);
    const QString call = calls.CellText("History ID"), file = session.folder() + "/quote.txt";
    // The call starts without an attachment, and the grid has to be read again to know it.
    db1.Execute("UPDATE History SET AttachType = NULL, AttachBinary = NULL WHERE History_ID = '" + call + "'");
    calls.RefreshSQL();
    {
        // The block closes the file, so its content is on disk before the dialog picks it.
        QFile quote(file);
        ASSERT_TRUE(quote.open(QIODevice::WriteOnly) && quote.write("Ten packers") > 0);
    }
    {
        // The answer to the file dialog has to be ready before the menu entry that opens it is
        // chosen.
        const InNextDialog open(File(file));
        Choose(*calls.view().viewport(), "Add Attachment");
    }
    EXPECT_EQ(calls.CellText("File Name"), "quote.txt");
    session.answers.expect("Delete this attachment?", Answer::Yes);
    Choose(*calls.view().viewport(), "Delete Attachment");
    EXPECT_EQ(calls.CellText("File Name"), "");

    // This write goes past the grid, which learns of it only through recordChanges. The new name
    // may appear a little after Tell returns, so the check waits for it.
    db1.Execute("UPDATE History SET AttachType = 'plan.txt', AttachBinary = 0x41, IsAttachResume = 0 WHERE History_ID = '" + call + "'");
    recordChanges.Tell("History", call); // as the window does in which calls are written
    EXPECT_EQ_SOON(calls.CellText("File Name"), "plan.txt");
}
