#include "controls/text_edit.h"
#include "database/database.h"
#include "screens/record_form.h"
#include "support/session.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace {
struct QueryForm : TBaseForm {
    QueryForm() : TBaseForm("UT01", {"CustomQueries", "Query_ID"}, "1") { FCloseWindow = false; }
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
    session.answers.expect("The connection to the database was lost");
    form->bSaveClick();
    session.answers.expect("does not answer");
    form->bSaveClick();
    EXPECT_FALSE(form->FSavingSuccess);
    EXPECT_TRUE(form->isVisible());
    EXPECT_EQ(form->description.GetEditText(), "Typed while it went down");

    std::filesystem::rename(away.toStdString(), session.database.file());
    form->bSaveClick();
    EXPECT_TRUE(form->FSavingSuccess);
    EXPECT_EQ(stored(), "Typed while it went down");
    form->close();
}
