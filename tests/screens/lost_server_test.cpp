/*
 * Plays the loss of the server by renaming the session's database file away under an open form,
 * then renaming it back. The tests type into a form, save or leave a field, and compare the
 * message, the text still shown and, once the file is back, what the table holds. A message has to
 * be announced to session.answers before the step that raises it. The forms derive from TBaseForm
 * and open up bSaveClick, so that a test saves directly instead of through a button.
 */
#include "controls/fields/key_edit.h"
#include "database/database.h"
#include "screens/forms/record_form.h"
#include "screens/places/postal_address.h"
#include "support/session.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace {
// With FCloseWindow off the form stays after a save that succeeds, so FSavingSuccess and the text
// can still be read from it.
struct QueryForm : TBaseForm {
    explicit QueryForm(const QString& key = "1") : TBaseForm("UT01", {"CustomQueries", "Query_ID"}, key) {
        FCloseWindow = false;
        FLockTableName = "CustomQueries";
    }
    TQORxEdit& description = field<TQORxEdit>("qoredesc", "Description", "QueryDescription").length(50);
    using TBaseForm::bSaveClick;
    using TBaseForm::FSavingSuccess;
};
} // namespace

// The server goes down while a record is being edited: one message, nothing typed is lost, and saving works again.
TEST(LostServer, WhatWasTypedIsSavedOnceItIsBack) {
    Session session;
    auto stored = [] { return db1.ExecuteCommand("SELECT QueryDescription FROM CustomQueries WHERE Query_ID = 1"); };
    const QString before = stored(), away = session.folder() + "/away.db";
    auto* form = new QueryForm;
    ASSERT_TRUE(form->Open());
    ASSERT_EQ(form->description.GetEditText(), before);
    form->description.SetEditText("Typed while it went down");

    std::filesystem::rename(session.database.file(), away.toStdString());
    // The second round shows that a failed save can be tried again with the same outcome: one more
    // message, and the text stays.
    for (int i = 0; i < 2; ++i) {
        session.answers.expect("What you have typed is still here");
        form->bSaveClick();
    }
    EXPECT_FALSE(form->FSavingSuccess);
    EXPECT_TRUE(form->isVisible());
    EXPECT_EQ(form->description.GetEditText(), "Typed while it went down");

    std::filesystem::rename(away.toStdString(), session.database.file());
    form->bSaveClick();
    EXPECT_TRUE(form->FSavingSuccess);
    EXPECT_EQ(stored(), "Typed while it went down");
    form->close();
}

// What they stand for only the server knows.
TEST(LostServer, KeysAndPostalCodesWaitForIt) {
    Session session;
    const QString away = session.folder() + "/away.db";
    struct BranchForm : TBaseForm {
        BranchForm() : TBaseForm("UT01", {"CFG_BranchProfile", "Branch_ID"}, "CHI") { FLockTableName = "CFG_BranchProfile"; }
        PostalAddress address{*this};
        TQORxEditKey& industry = field<TQORxEditKey>("pdeIndustry", "Industry").keyOf("IO_IndustryCode").notSaved();
        using TBaseForm::bSaveClick;
    };
    auto* form = new BranchForm;
    ASSERT_TRUE(form->Open());
    std::filesystem::rename(session.database.file(), away.toStdString());
    form->address.postalCode.SetEditText("53202");
    session.answers.expect("What you have typed is still here");
    // Typing the code alone asks nothing of the server; leaving the field does, so the message
    // comes here.
    form->address.postalCode.leave();
    EXPECT_EQ(form->address.postalCode.GetEditText(), "53202");
    session.answers.expect("What you have typed is still here");
    EXPECT_THROW(form->industry.SetEditText("2051"), ESQLError);

    std::filesystem::rename(away.toStdString(), session.database.file());
    // The key has survived the exception above: it can be checked now without being typed again.
    EXPECT_TRUE(form->industry.ValidDataValue());
    form->bSaveClick();
    // The city was never typed. Leaving the field could not fetch it, so the save has to look up
    // 53202 once more.
    EXPECT_EQ(rowOf("SELECT PostalCode, City FROM CFG_BranchProfile WHERE Branch_ID = 'CHI'"), "53202|Milwaukee|");
}

// While the connection was away, somebody else has taken the record: it is his until he gives it back.
TEST(LostServer, AnotherUserMayHaveTheRecordByNow) {
    Session session;
    const QString away = session.folder() + "/away.db";
    auto* form = new QueryForm;
    ASSERT_TRUE(form->Open());
    form->description.SetEditText("Mine");
    std::filesystem::rename(session.database.file(), away.toStdString());
    session.answers.expect("What you have typed is still here");
    form->bSaveClick();
    std::filesystem::rename(away.toStdString(), session.database.file());

    // A second connection has its own @@SPID, so the lock row belongs to another session. Its
    // table and ID are those that QueryForm locks: CustomQueries and 1.
    TQORDatabase other;
    other.DSNConnect(session.source(), "BOB", "demo");
    other.Execute(
        "INSERT INTO CFG_Lock (Table_Name, ID, Host_ID, User_ID, Lock_DateTime) VALUES ('CustomQueries', '1', @@SPID, 'BOB', GETDATE())");
    for (const char* waits : {"first", "again"}) {
        SCOPED_TRACE(waits);
        session.answers.expect("is in use by BOB");
        form->bSaveClick();
        EXPECT_FALSE(form->FSavingSuccess);
        EXPECT_EQ(form->description.GetEditText(), "Mine");
    }
    other.Execute("DELETE FROM CFG_Lock");
    form->bSaveClick();
    EXPECT_TRUE(form->FSavingSuccess);
    EXPECT_EQ(db1.ExecuteCommand("SELECT QueryDescription FROM CustomQueries WHERE Query_ID = 1"), "Mine");
}

namespace {
// Only the first save is cut off: it commits by itself and moves the file away, so that the form's
// own commit gets no answer. The session is held by reference and has to outlive the form's saves.
struct ThingForm : QueryForm {
    ThingForm(const Session& session, const QString& key) : QueryForm(key), session(session) { setTable("Things"); }
    const Session& session;
    int saves = 0;
    // Were the record added twice, the second would get key 2 (1 + the one row already there) and
    // show up in the count.
    QString NewKey() override { return db1.ExecuteCommand("SELECT 1 + COUNT(*) FROM Things"); }
    bool SaveRecord() override {
        if (!QueryForm::SaveRecord()) return false;
        if (saves++ == 0) { // the server stores it and goes down before it can say so
            db1.Execute("COMMIT TRANSACTION");
            std::filesystem::rename(session.database.file(), (session.folder() + "/away.db").toStdString());
        }
        return true;
    }
};
} // namespace

// The empty key adds a record, "1" changes an existing one; both must know their own row again
// after the lost answer.
TEST(LostServer, ARecordIsStoredOnceThoughItsCommitWasNotAnswered) {
    for (const char* key : {"", "1"}) {
        SCOPED_TRACE(key);
        Session session;
        Define("CREATE TABLE Things (Query_ID int PRIMARY KEY, QueryDescription varchar(50))");
        if (*key) db1.Execute("INSERT INTO Things VALUES (1, 'Before')");
        auto* form = new ThingForm(session, key);
        ASSERT_TRUE(form->Open());
        form->description.SetEditText("Only once");
        session.answers.expect("The connection to the database was lost");
        form->bSaveClick();
        EXPECT_FALSE(form->FSavingSuccess);
        std::filesystem::rename((session.folder() + "/away.db").toStdString(), session.database.file());
        form->description.SetEditText("Still only once");
        form->bSaveClick();
        EXPECT_TRUE(form->FSavingSuccess) << "nobody else has changed it";
        EXPECT_EQ(rowOf("SELECT Query_ID, QueryDescription FROM Things"), "1|Still only once|");
        EXPECT_EQ(db1.ExecuteCommand("SELECT COUNT(*) FROM Things"), "1");
    }
}
