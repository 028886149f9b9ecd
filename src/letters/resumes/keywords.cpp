/*
 * Provides two modal maintenance screens, one for the keywords of each skill and one for the words
 * in ResumeLex. Both list their records through a stored procedure and list again as the user
 * types, while the base form calls the overrides for parameters, buttons and saving. On the first
 * screen a keyword is tried against the full-text index before it enters the grid. Giving skills
 * to employees then searches the resumes for the keywords in the database, not those in the grid,
 * and is therefore offered only while browsing.
 */
#include "controls/fields/text_edit.h"
#include "controls/long_work.h"
#include "controls/widgets/side_menu.h"
#include "core/errors.h"
#include "core/full_text.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "screens/forms/maintenance_form.h"
#include "screens/forms/modal_screen.h"
#include "screens/lists/owned_rows.h"

#include <QAction>
#include <QComboBox>
#include <QGroupBox>
#include <QInputDialog>
#include <QLineEdit>

// What a resume is understood by: the words that tell of a skill, and people's names.

namespace {

// As the full-text index holds them.
QString anyOf(const QStringList& keywords) {
    QStringList phrases;
    // Inner quotes are dropped because they would end the phrase early. The blanks give a word at
    // either edge a blank on both sides during the replacement, and trimmed takes them off again.
    // The keywords java and data entry become "java" or "data entry".
    for (QString keyword : keywords) phrases.append('"' + ReplaceCAndCPlusPlus(' ' + keyword.remove('"') + ' ').trimmed() + '"');
    return phrases.join(" or ");
}

class TfrmResumeSkillKeywords : public TBaseMaintenanceForm {
public:
    TfrmResumeSkillKeywords()
        : TBaseMaintenanceForm("UT01", {"IO_Skill", "Code"},
                               {.procedure = "GRID_LIST_KEYWORDSKILLS",
                                .key = "Code",
                                .title = "Resume Skill Keywords",
                                .one = "skill",
                                .none = "No skill has this name"}) {}

private:
    QLabel& lblTitle = heading("Resume Skill Keywords");
    QLineEdit& dfFind = widget("dfFind", new QLineEdit);
    QGroupBox& skillGroup = group(" Skill ");
    TQORxEdit& pdeCode = field<TQORxEdit>("pdeCode", "Code", "Code").readOnly();
    TQORxEdit& pdeDescription = field<TQORxEdit>("pdeDescription", "Description", "Description").readOnly().wide();
    QGroupBox& keywordGroup = group(" Keywords ");
    OwnedRows keywords{*this, "GridKeywords", {"IO_CodeKeyword", "SkillCode", "GRID_LIST_IOSKILL", {{"Keyword", "Keyword"}}}};
    // Null until MakeMenu has run; SecurityChanged uses them unchecked, so the menu has to exist
    // before it is called.
    QAction *add_ = nullptr, *modify_ = nullptr, *remove_ = nullptr, *give_[3] = {};

    QString ListParameters() const override { return QuotedStr(dfFind.text()); }
    QString RecordName() const override { return pdeCode.GetEditText() + " - " + pdeDescription.GetEditText(); }

    void FormCreate() override {
        resize(1100, 640);
        dfFind.setPlaceholderText("Find a skill by its code or description");
        connect(&dfFind, &QLineEdit::textChanged, this, handler([this] { ShowList(); }));
    }

    void MakeMenu() override {
        TBaseMaintenanceForm::MakeMenu();
        for (const char* unused : {"New", "Delete"}) menu().MenuItemByCaption(unused)->setVisible(false); // skills are kept elsewhere
        menu().addGap();
        add_ = menu().addItem("Add Keyword...", [this] { type(0); });
        modify_ = menu().addItem("Modify Keyword...", [this] { type(keywords.grid.GetRow()); });
        remove_ = menu().addItem("Remove Keyword", [this] {
            keywords.grid.DeleteRow();
            keywords.Edited();
            SecurityChanged();
        });
        menu().addGap();
        give_[0] = menu().addItem("Add Only This Skill", [this] {
            // give expects the operator as well as the value, since it puts this text straight
            // after the column name.
            give("= " + QuotedStr(PrimaryID()));
            inform("Employees with matching key words on their resumes have been updated with skill code " + PrimaryID() + ".");
        });
        give_[0]->setToolTip("Add this skill to employees with resumes having these keywords");
        // A tree is told by the beginning of its codes: for skill IT the condition is LIKE 'IT%',
        // which takes in IT itself and ITDB.
        give_[1] = menu().addItem("Add This Skill Tree", [this] { giveMany("LIKE " + QuotedStr(PrimaryID() + '%')); });
        give_[2] = menu().addItem("Add All Skills", [this] { giveMany("IS NOT NULL"); });
    }

    void SecurityChanged() override {
        TBaseMaintenanceForm::SecurityChanged();
        const bool edits = mode() != Mode::Browse, any = keywords.grid.GetRowCount() > 0;
        dfFind.setEnabled(!edits);
        add_->setEnabled(edits);
        modify_->setEnabled(edits && any);
        remove_->setEnabled(edits && any);
        // give reads the keywords from the table, so changes still open in the grid would not
        // count.
        for (QAction* give : give_) give->setEnabled(!edits);
        // The other two stay enabled without rows here, because other skills may have keywords.
        if (!any) give_[0]->setEnabled(false);
    }

    // --- The keywords of a skill

    void type(int row) { // 0: another one
        // Grid rows count from 1, which leaves 0 free to mean a new keyword.
        QString keyword = row ? keywords.grid.CellText("Keyword", row) : QString();
        do { // a refused one can be mended
            // simplified also joins inner runs of blanks, so "data   entry" becomes "data entry".
            // A refused text is offered again.
            keyword =
                QInputDialog::getText(this, row ? "Modify Keyword" : "Add Keyword", "Keyword", QLineEdit::Normal, keyword).simplified();
            if (keyword.isEmpty()) return;
        } while (!canBeSearched(keyword));
        // A keyword that is there already is selected instead of entered twice. The row being
        // modified is passed over, so "sql" can still become "SQL".
        for (int other = 1; other <= keywords.grid.GetRowCount(); ++other)
            if (keywords.grid.CellText("Keyword", other).compare(keyword, Qt::CaseInsensitive) == 0 && other != row)
                return keywords.grid.SetRow(other);
        // Added only after all checks, so cancelling leaves no blank row behind.
        if (!row) row = keywords.grid.AddBlankRow();
        keywords.grid.SetCellText("Keyword", keyword, row);
        keywords.grid.SetRow(row);
        keywords.Edited();
        SecurityChanged();
    }

    static bool canBeSearched(const QString& keyword) {
        if (keyword.size() > 100) return showError("A keyword has at most 100 characters."), false;
        const QuietErrors quiet;
        try {
            // The server itself is the judge: the keyword is phrased by anyOf just as give will
            // phrase it, and only an error refuses it. Finding no resume is fine.
            db1.Query("SELECT TOP 1 [KEY] FROM CONTAINSTABLE(Resume, *, " + QuotedStr(anyOf({keyword})) + ')');
            return true;
        } catch (const ESQLError& error) {
            // A lost connection says nothing about the keyword, so the database's own message is
            // shown instead.
            if (!db1.Answers()) return showError(error.text), false;
            showError("There is a problem with your proposed keyword. Typically this error is \r\ncaused by single letters in your "
                      "keyword.  For example:\r\n\r\n"
                      "Q && A\r\nQ and A\r\nA/R\r\nA/P\r\n\r\n(Microsoft technology replaces the punctuation marks and noise words in \r\n "
                      "the above examples with "
                      "spaces.)\r\n\r\n"
                      "Microsoft Index Server technology does not allow these kinds of \r\nkeyword searches.  Please contact Microsoft for "
                      "more information.\r\r"
                      "*** This problem may also occur if \"Full-Text Indexing\" support\r*** has not been set up on your database.\r");
            return false;
        }
    }

    // --- Skills for those whose resumes tell of them. Who has one keeps it as it is.

    void give(const QString& codes) {
        // codes goes into the SQL as it stands, so callers must quote the value in it.
        const QStringList skills =
            db1.Query("SELECT DISTINCT SkillCode FROM IO_CodeKeyword WHERE SkillCode " + codes + " ORDER BY 1").texts();
        LongWork work("Adding skills", int(skills.size()));
        for (const QString& skill : skills) {
            // Cancelling leaves by exception, which also skips the caller's message of success.
            // Skills handled before this one have already been executed.
            if (!work.Step(skill)) throw EAbort();
            const QStringList words = db1.Query("SELECT Keyword FROM IO_CodeKeyword WHERE SkillCode = " + QuotedStr(skill)).texts();
            // Adds the skill to each employee whose resume matches at least one keyword. Status
            // '1' is carried over; any other status, null included, becomes '2'. NOT EXISTS lets a
            // repeated run pass over those who have the skill. Both values go into one arg call,
            // so a "%1" inside a keyword isn't taken for a placeholder.
            db1.Execute(
                QString("INSERT INTO EmployeeSkill (Employee_ID, Skill_ID, Status, Actual_Job_Experience) "
                        "SELECT EM.Employee_ID, %1, CASE EM.Status WHEN '1' THEN '1' ELSE '2' END, 0 "
                        "FROM CONTAINSTABLE(Resume, *, %2) FOUND INNER JOIN EmployeeMaster EM ON EM.Employee_ID = FOUND.[KEY] "
                        "WHERE NOT EXISTS (SELECT * FROM EmployeeSkill OWN WHERE OWN.Employee_ID = EM.Employee_ID AND OWN.Skill_ID = %1)")
                    .arg(QuotedStr(skill), QuotedStr(anyOf(words))));
        }
    }

    void giveMany(const QString& codes) {
        give(codes);
        inform("Employees with matching key words on their resumes have been updated with new skill codes. ");
    }
};

class TfrmResumeNames : public TBaseMaintenanceForm {
public:
    TfrmResumeNames()
        : TBaseMaintenanceForm("UT01", {"ResumeLex", "Key_ID"},
                               {.procedure = "GRID_LIST_RESUMENAMES",
                                .key = "Key_ID",
                                .title = "Manage Resume Names",
                                .one = "name",
                                .none = "No name begins like this",
                                .deletes = "Continue with delete?"}) {}

private:
    QLabel& lblTitle = heading("Manage Resume Names");
    QComboBox& cbType = widget("cbType", new QComboBox);
    QLineEdit& edStart = widget("edStart", new QLineEdit);
    QGroupBox& nameGroup = group(" Name ");
    TQORxEdit& edName = field<TQORxEdit>("edName", "Name", "Value").required().wide();

    void FormCreate() override {
        resize(860, 520);
        for (const auto& [name, type] :
             {std::pair{"First Names - Female", "FF"}, {"First Names - Male", "FM"}, {"Last Names", "LN"}, {"Address Words", "AD"}})
            cbType.addItem(name, type);
        edStart.setPlaceholderText("List Names Starting With");
        connect(&edStart, &QLineEdit::textChanged, this, handler([this] { ShowList(); }));
        // Connected after the items are added, because the first addItem moves the index from -1
        // to 0 and would already start a listing.
        connect(&cbType, &QComboBox::currentIndexChanged, this, handler([this] { ShowList(); }));
    }

    QString type() const { return cbType.currentData().toString(); }
    QString ListParameters() const override { return QuotedStr(type()) + ", " + QuotedStr(edStart.text()); }
    QString RecordName() const override { return edName.GetEditText(); }
    void ListShown() override { list().SetEmptyText(edStart.text().isEmpty() ? "Type how the names begin" : "No name begins like this"); }
    void AfterLoad() override {
        TBaseMaintenanceForm::AfterLoad();
        if (list().GetRowCount() == 0 && mode() == Mode::Browse) setWindowTitle("Manage Resume Names");
    }

    void SecurityChanged() override {
        TBaseMaintenanceForm::SecurityChanged();
        // SaveRecord takes the type from cbType, so changing it during an edit would file the name
        // under another type.
        for (QWidget* chooses : std::initializer_list<QWidget*>{&cbType, &edStart}) chooses->setEnabled(mode() == Mode::Browse);
    }

    // Provisional: SaveRecord replaces it with the identity the database assigns.
    QString NewKey() override { return "0"; }

    bool SaveRecord() override {
        const QString name = edName.GetEditText().trimmed().toUpper();
        // Removes other rows with the same type and name before writing, so that the name stands
        // there once. An existing record spares its own row by its key.
        db1.ExecuteWith("DELETE FROM ResumeLex WHERE Type = ? AND Value = ? AND Key_ID <> ?", {type(), name, FWasNew ? "0" : PrimaryID()});
        if (!FWasNew) {
            // The base class saves what the field holds, so the trimmed capitals have to be put
            // there first: " Anna " is stored as "ANNA".
            edName.SetEditText(name);
            return TBaseMaintenanceForm::SaveRecord();
        }
        db1.ExecuteWith("INSERT INTO ResumeLex (Type, Value, Source) VALUES (?, ?, 'User')", {type(), name});
        // Has to follow the insert directly, as another insert in between could change the
        // identity returned.
        setRecordKey(db1.GetIdentity());
        return true;
    }
};

} // namespace

void RegisterResumeWords() {
    RegisterModalScreen<TfrmResumeSkillKeywords>("RESUMEKEYWORDS");
    RegisterModalScreen<TfrmResumeNames>("RESUMENAMES");
}
