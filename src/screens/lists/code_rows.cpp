/*
 * Dialogs that add and change rows of skills or occupations in a grid. CodeRowForm shows one row
 * as fields and writes them back into its cells; two forms derive from it, and a third takes many
 * codes from one text. Here the database is asked only to check and describe codes, while the
 * changes go into the grid. AddCodeRow, EditCodeRow and AddManyCodes are the ways in, and answer
 * true when the user has accepted.
 */
#include "screens/lists/code_rows.h"

#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/key_edit.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/grid/grid.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"
#include "screens/dialogs/code_trees.h"
#include "screens/forms/dialog_form.h"
#include "screens/wait_cursor.h"

#include <QPushButton>
#include <cmath>

namespace {

// One row as a record: a field's column is the grid's, by its caption.
class CodeRowForm : public TBaseOKCancelForm {
public:
    CodeRowForm(const char* screenID, TQORGridSQL& grid, bool adds, const char* name, const char* newOne)
        : TBaseOKCancelForm(screenID), adds_(adds), grid_(grid), name_(name), new_(newOne) {
        FCheckForChanges = true;
    }

protected:
    void FormShow() override { showRow(); }

    // Runs when the form opens, and again when the form for occupations turns from adding to
    // updating. It relies on the order of the fields: the first is the code, which is locked in an
    // update, and the second then gets the focus.
    void showRow() {
        setWindowTitle(QLatin1String(adds_ ? "Insert %1" : "Update %1").arg(QLatin1String(adds_ ? new_ : name_)));
        fields().first()->SetIsReadOnly(!adds_); // what the row is about
        // A new row loads empty texts, which also clears the fields. Check boxes take "Yes" in the
        // cell as checked and anything else as not; a combo gets the code of the text that the
        // cell shows.
        for (TQORPanel* field : fields()) {
            const QString cell = adds_ ? QString() : grid_.CellText(field->A_QORTColumn);
            if (qobject_cast<TQORCheckbox*>(field))
                field->Load(SQLBit(cell.compare("Yes", Qt::CaseInsensitive) == 0));
            else
                field->Load(qobject_cast<TQORCombo*>(field) ? CodeOf(cell) : cell);
        }
        (adds_ ? fields().first() : fields().at(1))->FocusEdit();
    }

    // The last question before the grid is touched. An override that answers false tells the user
    // why.
    virtual bool mayStore() { return true; }

    void bSaveClick() override {
        // The blank row comes only after all checks, so a refused save leaves the grid without a
        // half-made row. mayStore stands last and can count on the required fields being filled.
        if (!InitializeSaveVariables() || MissingRequired() || !mayStore()) return;
        if (adds_) grid_.AddBlankRow();
        for (TQORPanel* field : fields()) {
            QString text = field->GetEditText();
            // Unchecked is an empty cell, not "No"; showRow reads it back the same way.
            if (const auto* box = qobject_cast<TQORCheckbox*>(field)) text = box->GetChecked() ? "Yes" : QString();
            // Zero and less are stored as an empty cell: 0 years look like years that weren't
            // given.
            if (const auto* number = qobject_cast<TQORNumEdit*>(field); number && number->GetValue() <= 0) text.clear();
            grid_.SetCellText(field->A_QORTColumn, text);
            // The first word of the caption leads to the column beside it, so "Industry Code"
            // fills "Industry Description". A key field with another pattern of caption would miss
            // its column.
            if (const auto* key = qobject_cast<TQORxEditKey*>(field)) // "Skill ID" has its "Skill Description"
                grid_.SetCellText(field->A_QORTColumn.section(u' ', 0, 0) + " Description", key->KeyDescription());
        }
        grid_.SetSortAllowed(false); // sorting reads the stored rows again
        TBaseOKCancelForm::bSaveClick();
    }

    // Makes a field for a code that is looked up in a tree and belongs to a table. The lookup
    // holds a reference to the field itself, not to a local copy, so it stays valid after the
    // return.
    TQORxEditKey& code(const char* name, const char* caption, const char* column, const char* table, CodeTree tree, int length) {
        TQORxEditKey& key = field<TQORxEditKey>(name, caption, column).keyOf(table).length(length).wide();
        key.SetLookup([&key, tree] { LookUpCode(tree, key); });
        key.ValidationErrorMessage = QString("This %1 is not valid. Please enter a valid %1.").arg(QLatin1String(caption));
        return key;
    }

    // Not const: TfrmInsertDOTcode clears it when the row that is being added turns out to exist.
    bool adds_;
    TQORGridSQL& grid_;

private:
    // Only the pointers are kept, so the texts must outlive the form; string literals do.
    const char *name_, *new_;
};

class TfrmNewSkill : public CodeRowForm {
public:
    TfrmNewSkill(TQORGridSQL& grid, bool adds, bool ofOrder)
        : CodeRowForm(!ofOrder ? "EM06"
                      : adds   ? "OM06"
                               : "OM04",
                      grid, adds, "Skill", "New Skill"),
          ofOrder_(ofOrder) {
        pdeSkillCode.SetRequired(true);
        pdeSkillCode.ValidationErrorMessage = "This skill code is not valid. Please enter a valid skill code.";
    }

private:
    // The declarations below set the order in which the fields are made. The code must stay first
    // and an editable field second, because showRow addresses them by position.
    TQORxEditKey& pdeSkillCode = code("pdeSkillCode", "Skill Code", "Skill ID", "IO_Skill", CodeTree::Skill, 9);
    TQORNumEdit& pdnumYears = field<TQORNumEdit>("pdnumYears", "Years Experience", "Years").whole().range(0, 99);
    TQORCheckbox& pdckJob = field<TQORCheckbox>("pdckJob", "Job Related  (AJE = Actual Job Experience)", "AJE");
    TQORCombo& pdcbConfidence = field<TQORCombo>("pdcbConfidence", "Confidence", "Confidence").codes("io_Skillconfidence");
    TQORxMemo& pdmemoComments = field<TQORxMemo>("pdmemoComments", "Comments", "Comment").length(254);

    // The search is made only when a row is added to an order. In an update the code is locked and
    // would merely find its own row; outside orders the same skill may stand there more than once.
    bool mayStore() override { // an order asks for each once
        if (!ofOrder_ || !adds_ || !grid_.SelectRow({pdeSkillCode.A_QORTColumn}, {pdeSkillCode.GetEditText()})) return true;
        inform("This skill already exists. Please edit the existing skill.");
        return false;
    }

    const bool ofOrder_;
};

class TfrmInsertDOTcode : public CodeRowForm {
public:
    TfrmInsertDOTcode(TQORGridSQL& grid, bool adds) : CodeRowForm(adds ? "EM17" : "EM16", grid, adds, "DOT Code", "DOT Code") {
        pdeDOTCode.SetRequired(true);
        // Once both codes are typed and their row exists, the form goes over to updating it.
        // isThere has already selected that row, and adds_ must be false before showRow, which
        // then loads its cells and locks the DOT code. An empty industry is left to mayStore.
        pdeIndustryCode.OnLeave([this] {
            if (!pdeIndustryCode.GetEditText().isEmpty() && isThere()) adds_ = false, showRow();
        });
    }

private:
    TQORxEditKey& pdeDOTCode = code("pdeDOTCode", "DOT Code", "DOT Code", "IO_DOTCode", CodeTree::DOT, 9);
    TQORxEditKey& pdeIndustryCode = code("pdeIndustryCode", "Industry Code", "Industry Code", "IO_IndustryCode", CodeTree::Industry, 4);
    TQORNumEdit& pdnumYears = field<TQORNumEdit>("pdnumYears", "Years Experience", "Years").whole().range(0, 99);
    TQORCombo& pdcbConfidence = field<TQORCombo>("pdcbConfidence", "Confidence", "Confidence").codes("io_Skillconfidence");
    TQORxMemo& pdmemoComments = field<TQORxMemo>("pdmemoComments", "Comments", "Comment").length(254);

    // An occupation may be there once for each industry.
    bool isThere() {
        // SelectRow also moves the selection to the row it finds, on which the change to updating
        // relies. adds_ comes first, since in an update the row would find itself.
        return adds_ && grid_.SelectRow({pdeDOTCode.A_QORTColumn, pdeIndustryCode.A_QORTColumn},
                                        {pdeDOTCode.GetEditText(), pdeIndustryCode.GetEditText()});
    }

    // Catches what leaving the industry field didn't, such as an occupation without an industry
    // that is already there.
    bool mayStore() override {
        if (!isThere()) return true;
        inform("This DOT Code already exists. Please edit the existing DOT Code.");
        return false;
    }
};

// One code out of the typed text. Its years are a whole number as text, or empty when none were
// given.
struct TypedCode {
    QString code, years;
};

// "18M" are months, "3Y" or "3" years.
QString wholeYears(QString text) {
    if (text.isEmpty()) return text;
    const QChar unit = text.back();
    // "18M" is 1.5 and gives "2", "30M" is 2.5 and gives "2" as well, "5M" gives "0". The unit is
    // compared as a capital, which readCodes provides.
    if (unit == u'M') return QString::number(std::nearbyint(QORStrToInt(text.chopped(1)) / 12.0), 'f',
                                             0); // a half to the even year
    // Whatever isn't a digit is dropped, so "3Y" and "3" both give "3".
    text.removeIf([](QChar letter) { return !letter.isDigit(); });
    return QString::number(QORStrToInt(text));
}

// Codes are separated by nearly anything; "=" leads to the years.
QList<TypedCode> readCodes(const QString& text) {
    QList<TypedCode> codes;
    TypedCode next;
    bool inYears = false;
    // The added ";" closes the last code, so it needs no treatment of its own behind the loop.
    for (const QChar letter : text.toUpper() + u';') {
        if (letter == u'\n' || QStringView(u";,./\\*:<>-+[]").contains(letter)) {
            // Separators in a row leave an empty code between them, which is skipped; so are years
            // without a code, as in "=3".
            if (!next.code.isEmpty()) codes.append({next.code, wholeYears(next.years)});
            next = {};
            inYears = false;
        } else if (letter == u'=') {
            inYears = true;
        } else if (letter > u' ') {
            (inYears ? next.years : next.code) += letter;
        }
    }
    return codes;
}

// Takes any number of codes at once, typed or picked from the tree, and enters the known ones into
// the grid when it is saved.
class TfrmManyCodeSelection : public TBaseOKCancelForm {
public:
    TfrmManyCodeSelection(TQORGridSQL& grid, CodeRows kind)
        : TBaseOKCancelForm(kind == CodeRows::Occupations   ? "EM21"
                            : kind == CodeRows::OrderSkills ? "OM05"
                                                            : "EM07"),
          grid_(grid), skills_(kind != CodeRows::Occupations) {
        FCheckForChanges = true;
    }

private:
    TQORxMemo& Memo1 = field<TQORxMemo>("Memo1", "Codes").lines(8).status("With years or months: A01=3Y, B03=18M");
    QPushButton& btnLookup = widget("btnLookup", new QPushButton("Lookup"));

    void FormCreate() override {
        connect(&btnLookup, &QPushButton::clicked, this, handler([this] { lookup(); }));
    }

    void FormShow() override {
        setWindowTitle("Insert Many DOT or Skill Codes");
        Memo1.FocusEdit();
    }

    void lookup() {
        const auto picked = PickFromTree(skills_ ? CodeTree::Skill : CodeTree::DOT);
        // Each picked code goes on a line of its own, which readCodes takes as a separator.
        // Trimming removes the line break in front when the memo was empty.
        if (picked && !picked->code.isEmpty()) Memo1.SetEditText((Memo1.GetEditText() + u'\n' + picked->code).trimmed());
    }

    void bSaveClick() override {
        const WaitCursor wait;
        const QString code = skills_ ? "Skill ID" : "DOT Code";
        const QString description = skills_ ? "Skill Description" : "DOT Description";
        const QString known = skills_ ? "SELECT Code, Description FROM IO_Skill WHERE Code = "
                                      : "SELECT DOT_Code, DOT_Title FROM IO_DOTCode WHERE DOT_Code = ";
        int invalid = 0;
        // The codes are checked one by one. An unknown one is counted and skipped without holding
        // up the others, and the user gets the number at the end.
        for (const TypedCode& typed : readCodes(Memo1.GetEditText())) {
            const ResultSet row = db1.Query(known + QuotedStr(typed.code));
            if (row.isEmpty()) {
                ++invalid;
                continue;
            }
            // A code that the grid already has is selected and its row updated, so typing it twice
            // doesn't make two rows.
            if (!grid_.SelectRow({code}, {typed.code})) grid_.AddBlankRow();
            // Code and description come from the table, so the grid shows the stored spelling and
            // not the typed one.
            grid_.SetCellText(code, row.value(0, 0));
            grid_.SetCellText(description, row.value(0, 1));
            // Without typed years a row that was there before keeps its own.
            if (!typed.years.isEmpty()) grid_.SetCellText("Years", typed.years);
        }
        if (invalid)
            inform(QString("%1 invalid %2 codes were encountered.\rThe invalid %2 codes have been ignored.")
                       .arg(invalid)
                       .arg(skills_ ? "skill" : "DOT"));
        // As for a single row: sorting would read the stored rows again, and the new ones aren't
        // among them yet.
        grid_.SetSortAllowed(false);
        TBaseOKCancelForm::bSaveClick();
    }

    TQORGridSQL& grid_;
    bool skills_;
};

// The form lives until its statement ends, which is long enough for the modal dialog and its
// answer. By then an accepted form has written its cells, and a cancelled one hasn't touched them.
bool showCodeRow(TQORGridSQL& grid, CodeRows kind, bool adds) {
    if (kind == CodeRows::Occupations) return TfrmInsertDOTcode(grid, adds).ShowModal() == QDialog::Accepted;
    return TfrmNewSkill(grid, adds, kind == CodeRows::OrderSkills).ShowModal() == QDialog::Accepted;
}

} // namespace

bool AddCodeRow(TQORGridSQL& grid, CodeRows kind) { return showCodeRow(grid, kind, true); }
// In an empty grid there is no row to load, so the answer is false and no form opens.
bool EditCodeRow(TQORGridSQL& grid, CodeRows kind) { return grid.GetRowCount() > 0 && showCodeRow(grid, kind, false); }
bool AddManyCodes(TQORGridSQL& grid, CodeRows kind) { return TfrmManyCodeSelection(grid, kind).ShowModal() == QDialog::Accepted; }
