/*
 * Builds an employee's resume in a modal dialog and hands it back as RTF together with the
 * biography. Four checkable grids supply rows; the ticked ones become text sections, and these,
 * with the personal data, replace marks such as $$$Phone$$$ in a rich text template. On saving,
 * the ticks are stored first if that is wanted, then the document is written into the form's
 * result, and the base class's save step comes last. The request handler at the end runs the
 * dialog and reads that result only after an accepted close.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/grid/grid.h"
#include "core/dates.h"
#include "core/domains.h"
#include "core/handler.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"
#include "letters/resumes/resume_template.h"
#include "platform/rich_text/editor.h"
#include "platform/rich_text/page_edit.h"
#include "platform/rich_text/rich_text.h"
#include "screens/forms/dialog_form.h"
#include "screens/history/resume.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/records/record_context.h"
#include "screens/requests.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QGroupBox>
#include <QMenu>
#include <QPushButton>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>

namespace {

// Every place of the name takes the value, in the looks that the name has there.
void put(QTextDocument& document, const QString& name, const QString& value) {
    // insertText replaces the found selection and leaves the cursor behind the new text, so the
    // next search starts there and a value that holds the name itself can't loop. The search
    // ignores case, and a line break in the value starts a new paragraph.
    for (QTextCursor at = document.find(name); !at.isNull(); at = document.find(name, at)) at.insertText(value);
}

// What there is nothing to say about goes with its heading, unless that stands above more.
void leaveOut(QTextDocument& document, const QString& name) {
    const auto text = [](const QTextBlock& line) { return line.text().trimmed(); };
    // Steps at least once in the given direction and on over blank lines. At either end of the
    // document it returns an invalid block, whose text is empty.
    const auto filled = [&](QTextBlock line, QTextBlock (QTextBlock::*further)() const) {
        do line = (line.*further)();
        while (line.isValid() && text(line).isEmpty());
        return line;
    };
    for (QTextBlock line = document.begin(); line.isValid(); line = line.next()) {
        // Only a line that holds nothing but the mark counts. A mark within a sentence stays here,
        // and put later replaces it with the blank value.
        if (text(line).compare(name, Qt::CaseInsensitive) != 0) continue;
        const QTextBlock heading = filled(line, &QTextBlock::previous), next = filled(line, &QTextBlock::next);
        // The line above passes as a heading if it holds no mark and at most 40 characters. If the
        // next filled line holds a mark, the heading is still needed: with "Contact" above
        // $$$Phone$$$ and $$$Email$$$, a missing phone leaves all three lines, and put blanks the
        // phone later.
        if (!heading.isValid() || text(heading).contains("$$$") || text(heading).size() > 40 || text(next).contains("$$$")) return;
        QTextCursor both(heading);
        // length() counts the paragraph's separator too, so one less is the end of its text. The
        // selection takes the heading, the blank lines between and the mark; deleteChar then
        // removes the remaining separator, or an empty paragraph would stay.
        both.setPosition(line.position() + line.length() - 1, QTextCursor::KeepAnchor);
        both.removeSelectedText();
        return both.deleteChar();
    }
}

QString joined(const QStringList& parts, const char* between) {
    // Empty parts go before joining, so no separator is left hanging: "Cook" and an empty company
    // with ", " give just "Cook".
    QStringList filled = parts;
    filled.removeAll({});
    return filled.join(QLatin1String(between));
}

// With neither date the result is empty, and joined drops it together with its space. A start
// without an end reads as lasting until "Present".
QString period(const QString& from, const QString& to) {
    if (from.isEmpty()) return to.isEmpty() ? QString() : "- " + YearMonthtoMonthYear(to); // nobody knows that it still lasts
    return "- " + YearMonthtoMonthYear(from) + " to " + (to.isEmpty() ? "Present" : YearMonthtoMonthYear(to));
}

// What the resume of an employee shall tell, and by which template it is written.
class TfrmCreateResume : public TBaseOKCancelForm {
public:
    TfrmCreateResume(const QString& employee, const QByteArray& biography)
        : TBaseOKCancelForm("EM32"), employee_(employee), biography_(biography) {}

    // Stays empty until bSaveClick has written the document.
    GenerateResume::Written written;

private:
    // A list of what there is; its box counts what is chosen.
    struct Choice {
        Choice(TfrmCreateResume& form, const char* title, const char* name, const char* procedure, const char* screen, const char* key)
            : title(title), screen(screen), key(key), box(form.group(qPrintable(' ' + this->title + ' '))),
              grid(form.widget(name, new TQORGridSQL(procedure))) {
            grid.setMinimumSize(520, 120);
        }
        // Members are initialised in the order of declaration, and the box's initialiser reads
        // title, so title must stay above box.
        const QString title, screen, key;
        QGroupBox& box;
        TQORGridSQL& grid;
    };

    TQORCombo& pdcbTemplate = field<TQORCombo>("pdcbTemplate", "Resume Template").codes("CodeResumeTemplate").required().wide();
    // The key is the caption of the column that identifies a row. Skills have none, so a double
    // click opens their screen without a record, and keepSelections leaves them out.
    Choice skills{*this, "Skills", "gridSkill", "GRID_SELECT_EMPLOYEE_SKILL", "EM05", ""};
    Choice employers{*this, "Past Employers", "gridPastEmployer", "GRID_SELECT_EMPLOYEE_PAST_EMPLOYER", "EM04", "Past Employer ID"};
    Choice schools{*this, "Education", "gridEducation", "GRID_SELECT_EMPLOYEE_EDUCATION", "EM11", "Education ID"};
    Choice credentials{*this, "Credentials", "gridCredential", "GRID_SELECT_EMPLOYEE_CREDENTIAL", "EM33", "Credential Code"};
    QGroupBox& biographyBox = group(" Biography ");
    PageEdit& BIORTF = widget("BIORTF", new PageEdit);
    // The same biography_ goes into the document and back to the caller, so an edit accepted here
    // reaches both.
    QPushButton& btnEditBio = button("btnEditBio", "Edit Biography", [this] {
        if (editRichText(this, "Edit Biography", "Biography", biography_)) BIORTF.setContent(biography_);
    });
    TQORCheckbox& cbSaveSelections =
        field<TQORCheckbox>("cbSaveSelections", "&Save Employer, Education, and Credentials Selections").left();
    const std::array<Choice*, 4> choices_{&skills, &employers, &schools, &credentials};

    void FormCreate() override {
        BIORTF.setReadOnly(true);
        BIORTF.setMinimumWidth(520);
        BIORTF.setContent(biography_);
        cbSaveSelections.SetChecked(true);
        cbSaveSelections.setToolTip("Save the current employer, education, and credentials checkboxes to the database");
        pdcbTemplate.SelectDefault();
        for (Choice* choice : choices_) prepare(*choice);
        // This refresh passes no employee; it relies on prepare having given each grid its own
        // before.
        recordChanges.Listen(this, "EmployeeSkill EmployeePastEmployer EmployeeEducation EmployeeCredentials", [this] {
            for (const Choice* choice : choices_) choice->grid.RefreshSQL();
        });
    }

    void FormShow() override { setWindowTitle("Data to include in the resume for " + EmployeeName(employee_)); }

    void prepare(Choice& choice) {
        TQORGridSQL& grid = choice.grid;
        // The grids share the same two shortcuts. The context limits each to the grid that has the
        // focus; with window-wide ones Qt would find them ambiguous and trigger none. addAction is
        // what makes the shortcut work on the grid, besides its entry in the row menu.
        const auto command = [&](const char* caption, const char* keys, bool on) {
            auto* action = new QAction(caption, &grid);
            action->setShortcut(QKeySequence(keys));
            action->setShortcutContext(Qt::WidgetWithChildrenShortcut);
            connect(action, &QAction::triggered, this, handler([&grid, on] { grid.SetCheckbox("Select", on); }));
            grid.addAction(action);
            return action;
        };
        QAction *all = command("Select &All", "Ctrl+A", true), *none = command("&Unselect All", "Ctrl+U", false);
        grid.SetRowMenu([all, none](QMenu& menu) { menu.addActions({all, none}); });
        // Both signals must be connected before the refresh at the end, so that the first load
        // already sets the title and the enabled state.
        connect(&grid, &TQORGridSQL::sqlDone, this, handler([&choice] { count(choice); }));
        connect(&grid, &TQORGridSQL::checked, this, handler([&choice] { count(choice); }));
        connect(&grid, &TQORGridSQL::doubleClicked, this, handler([this, &choice] {
            OpenScreen({.screen = choice.screen,
                        .record = choice.key.isEmpty() ? QString() : choice.grid.CellText(choice.key),
                        .owner = employee_});
        }));
        grid.RefreshSQL(QuotedStr(employee_));
    }

    static void count(Choice& choice) {
        // Three ticked skills give "Skills:  3 Selected". A grid without rows is disabled, and a
        // later refresh that brings rows enables it again.
        choice.box.setTitle(QString("%1:  %2 Selected").arg(choice.title).arg(choice.grid.ColumnCheckCount("Select")));
        choice.grid.setEnabled(choice.grid.GetRowCount() > 0);
    }

    // --- The sections

    // One text for each chosen row, from the cells by their captions.
    template <class Tell>
    static QString section(const Choice& choice, const char* between, const Tell& tell) {
        // Grid rows count from 1. tell receives a function that reads a trimmed cell of the
        // current row by its caption, so each section only describes how one row reads.
        QStringList lines;
        for (int row = 1; row <= choice.grid.GetRowCount(); ++row)
            if (choice.grid.CellText("Select", row) == "1")
                lines.append(tell([&](const char* caption) { return choice.grid.CellText(caption, row).trimmed(); }));
        // With nothing ticked the result is a single space; write trims before it tests, so this
        // still counts as nothing to say.
        return lines.isEmpty() ? QString(" ") : lines.join(QLatin1String(between));
    }

    QString skillsText() const {
        return section(skills, "\n", [](const auto& cell) {
            // Years of 3 and a comment "nights" give "Welding:  3 years (nights)", and 1 gives "1
            // year". Zero or less leaves the years out.
            const double years = QORStrToFloat(cell("Years"));
            const QString comment = cell("Comment");
            return joined({cell("Skill Description") + (years > 0 ? ":  " + cell("Years") + (years == 1 ? " year" : " years") : QString()),
                           comment.isEmpty() ? comment : '(' + comment + ')'},
                          " ");
        });
    }

    QString employersText() const {
        return section(employers, "\n\n", [](const auto& cell) {
            // Joined from the inside out, so each missing cell takes its own separator along:
            // title and company with a comma, then the period, then the description on a new line.
            // Entries are parted by a blank line.
            return joined({joined({joined({cell("Job Title"), cell("Company Name")}, ", "), period(cell("Started"), cell("Ended"))}, " "),
                           cell("Job Description")},
                          "\n");
        });
    }

    QString schoolsText() const {
        return section(schools, "\n", [](const auto& cell) {
            // For these degree codes, in upper or lower case, the dates are left out.
            const bool isHighSchool = QStringList{"H", "HS", "GED", "CHS"}.contains(cell("Degree Code"), Qt::CaseInsensitive);
            return joined({joined({joined({cell("Degree"), cell("Major Study")}, ", "), cell("Institution")}, " - "),
                           isHighSchool ? QString() : period(cell("Started"), cell("Ended"))},
                          " ");
        });
    }

    QString credentialsText() const {
        return section(credentials, "\n", [](const auto& cell) {
            const QString name = cell("Credential"), issued = cell("Issue Date"), expires = cell("Expiration Date");
            // Cuts everything up to the first hyphen: "RN - Registered Nurse" becomes "Registered
            // Nurse". Without a hyphen indexOf gives -1, so the cut starts at 0 and the whole name
            // stays.
            return name.mid(name.indexOf('-') + 1).trimmed() + (issued.isEmpty() ? " - No Issue Date" : " - Issued on " + issued) +
                   (expires.isEmpty() ? " - No Expiration Date" : " - Expires on " + expires);
        });
    }

    // --- Writing it

    QByteArray write() const {
        const ResultSet person = db1.QueryWith(
            "SELECT First_Name, Last_Name, Address1, Address2, City, StateCode, PostalCode, Phone, MobilePhone, InternetSMTPEmail "
            "FROM EmployeeMaster WHERE Employee_ID = ?",
            {employee_});
        // Columns are read by their position in the SELECT above, counted from 0; a column added
        // in the middle shifts all that follow.
        const auto of = [&](int column) { return person.value(0, column).trimmed(); };
        // Gives "Austin, TX  78701"; without a city, "TX  78701".
        const QString town = (of(4).isEmpty() ? QString() : of(4) + ", ") + (of(5).isEmpty() ? QString() : of(5) + "  ") + of(6);
        const QString biography = plainText(biography_);
        const std::pair<const char*, QString> values[] = {{"FirstNameLastName", of(0) + ' ' + of(1)},
                                                          {"FirstNameLastInitial", of(0) + ' ' + of(1).left(1) + '.'},
                                                          {"Address", joined({joined({of(2), of(3)}, ", "), town}, "\n")},
                                                          {"Phone", DomainFormat(Domain::Phone, of(7))},
                                                          {"CellPhone", DomainFormat(Domain::Phone, of(8))},
                                                          {"Email", of(9)},
                                                          {"ID", employee_},
                                                          {"Biography", biography.trimmed().isEmpty() ? QString(" ") : biography},
                                                          {"Skills", skillsText()},
                                                          {"PastEmployers", employersText()},
                                                          {"Education", schoolsText()},
                                                          {"Credentials", credentialsText()}};
        const QString code = pdcbTemplate.GetCDCode();
        const QByteArray own = ReadResumeTemplate(code);
        QTextDocument document;
        loadRichText(document, own.isEmpty() ? NewResumeTemplate() : own);
        // This pass has to be finished before any value is put in: leaveOut finds its line by the
        // mark and judges the neighbours by their "$$$", which put removes.
        for (const auto& [name, value] : values)
            if (value.trimmed().isEmpty()) leaveOut(document, QString("$$$%1$$$").arg(name));
        for (const auto& [name, value] : values) // what looks like a name in his own words is none
            put(document, QString("$$$%1$$$").arg(name), QString(value).replace("$$$", "$$ $"));
        // Column 0 is searched for exactly as it comes, so it must hold the whole mark, and column
        // 1 is its value. These fields come after the built-in ones, whose marks are replaced by
        // then.
        const ResultSet more = db1.Query("EXEC QOR_GetResumeGeneratorFields " + QuotedStr(employee_));
        for (int row = 0; row < more.rowCount(); ++row) put(document, more.value(row, 0), more.value(row, 1));
        return toRtf(document);
    }

    // Which rows were chosen, for the next time.
    void keepSelections() const {
        // Nothing is committed until the rows of all three lists are updated.
        Transaction transaction;
        // Table and column names can't be bound as parameters, so they come from this fixed list;
        // the values are bound. Unticked rows are written too, or an earlier tick would survive in
        // the database.
        for (const auto& [choice, table, column] : {std::tuple{&employers, "EmployeePastEmployer", "Past_Employer_ID"},
                                                    {&schools, "EmployeeEducation", "Education_ID"},
                                                    {&credentials, "EmployeeCredentials", "Credential_ID"}})
            for (int row = 1; row <= choice->grid.GetRowCount(); ++row)
                db1.ExecuteWith(QString("UPDATE %1 SET IncludeInAutoResume = ? WHERE Employee_ID = ? AND %2 = ?").arg(table, column),
                                {SQLBit(choice->grid.CellText("Select", row) == "1"), employee_, choice->grid.CellText(choice->key, row)});
        transaction.commit();
    }

    void bSaveClick() override { // an error leaves the window open, and his resume as it is
        if (!InitializeSaveVariables() || MissingRequired()) return;
        const WaitCursor wait;
        if (cbSaveSelections.GetChecked()) keepSelections();
        // The ticks are committed by now, so they stay stored even if write fails. written is
        // assigned only once write has returned.
        written = {write(), biography_};
        TBaseOKCancelForm::bSaveClick();
    }

    const QString employee_;
    QByteArray biography_;
};

} // namespace

void RegisterResumeGenerator() {
    RegisterRequest<GenerateResume>([](const GenerateResume& about) -> GenerateResume::Result {
        TfrmCreateResume form(about.employee, about.biography);
        // A cancelled dialog gives an empty result; otherwise the text is taken out before the
        // form goes out of scope.
        if (form.ShowModal() != QDialog::Accepted) return {};
        return form.written;
    });
}
