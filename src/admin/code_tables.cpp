/*
 * One window maintains the rows of many small database tables, or with another constructor
 * argument the interview questions. A choice in IOTables goes through takeTable(), for code tables
 * also takeCodes(), to show(), which points the base form at the table, binds the fields whose
 * columns it has and hides the others. The members from chosen_ to always_ describe the current
 * table, and the overrides for listing, loading, saving and deleting rely on them, so a table has
 * to be taken before its list is shown. Each of the two modes has its own opener.
 */
#include "admin/code_table_columns.h"
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/house_locale.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "platform/calculator.h"
#include "screens/forms/maintenance_form.h"
#include "screens/openers.h"

#include <QAction>
#include <QLabel>

namespace {

// Table names and titles are compared without regard to case, so that "CODEPAYBILL" from the
// database and "CodePayBill" in the code mean the same table.
bool same(const QString& text, const char* other) { return text.compare(QLatin1String(other), Qt::CaseInsensitive) == 0; }

// All code tables in one window: its fields are the columns that any of them has, and a table shows its own.
class TfrmManageSystemTables : public TBaseMaintenanceForm {
public:
    // The record table, list procedure and key passed here are only a start: show() replaces them
    // through setTable() and SetList() as soon as a table is taken.
    explicit TfrmManageSystemTables(bool asInterview)
        : TBaseMaintenanceForm("UT01",
                               asInterview ? RecordTable{"CFG_EmployeeInterview", "Question_ID"} : RecordTable{"PHYSICAL_OB_TABLE", "Code"},
                               {.procedure = "GRID_LIST_IOCodeTable",
                                .key = "Code",
                                .title = "",
                                .one = "item",
                                .none = "No entries",
                                .deletes = "Delete the current item?"}),
          asInterview_(asInterview) {
        resize(1100, 640);
    }

private:
    // Has to stay above lblTitle: members are initialized in the order of their declaration, and
    // the title already reads it.
    const bool asInterview_;
    QLabel& lblTitle = heading(asInterview_ ? "Interview Editor" : "Manage System Tables");
    // Chooses the table and is no column of it, so it is not saved, and show() leaves it out when
    // it binds and hides fields.
    TQORCombo& IOTables = field<TQORCombo>("IOTables", "Table").notSaved().left().onChange([this] { tableChosen(); });
    QLabel& RowCount = widget("RowCount", new QLabel);
    QLabel& FixedLabel = widget("FixedLabel", new QLabel("Table is Fixed"));

    QGroupBox& entry = group("Entry");
    // The last argument of a field is its column, which show() looks up in the column list of the
    // chosen table. Code and Description are the exceptions: show() can bind them to a differently
    // named key column.
    TQORxEdit& Code = codeField("Code", "Code", "Code").required();
    TQORxEdit& ScreenID = field<TQORxEdit>("ScreenID", "Window ID", "ScreenID").readOnly();
    TQORxEdit& QuestionID = field<TQORxEdit>("interviewquestionid", "Question ID", "Question_ID").readOnly();
    TQORxEdit& EventID = field<TQORxEdit>("EventID", "Event ID", "Event_ID").readOnly();
    TQORxEdit& Description = field<TQORxEdit>("Description", "Description", "Description").required().wide();
    // Screen and Field are not read from the record: ReadRecord() copies them from the selected
    // row of the list.
    TQORxEdit& Screen = field<TQORxEdit>("Screen", "Screen", "Screen").readOnly().notSaved();
    TQORxEdit& FieldOnIt = field<TQORxEdit>("Field", "Field", "Field").readOnly().notSaved();
    TQORxEdit& OldLabel = field<TQORxEdit>("OldLabel", "Old Label", "OldLabel").readOnly().notSaved().wide();
    TQORxEdit& NewLabel = field<TQORxEdit>("NewLabel", "New Label", "NewLabel").length(50).wide();
    TQORCheckbox& IsDefault = field<TQORCheckbox>("IsDefault", "Default", "IsDefault");
    TQORCheckbox& IsVisible = field<TQORCheckbox>("IsVisible", "Visible", "IsVisible");
    // The column holds a text, not a bit, so the box is never bound to it: AfterLoad() ticks it
    // for "CP", and SaveRecord() writes "CP" or "GEN".
    TQORCheckbox& CareerOnly = field<TQORCheckbox>("CareerOnly", "Code is for Career Order Only", "CodeClass");

    TQORNumEdit& Weight = field<TQORNumEdit>("Weight", "Weight", "Degree_Weight").whole();
    TQORNumEdit& UpperLimit = field<TQORNumEdit>("UpperLimit", "Upper Limit", "Upper_Bound").money().left();
    TQORNumEdit& AutoPlan = field<TQORNumEdit>("AutoPlan", "Auto Plan", "Auto_Planning_Count").whole().right();
    TQORNumEdit& Withholding = field<TQORNumEdit>("Withholding", "Withheld (%)", "Withholding").decimals(4).range(0, 99);
    TQORNumEdit& GuaranteeDays = field<TQORNumEdit>("GuaranteeDays", "Days", "NumOfDays").whole();
    TQORxEdit& DomainName = field<TQORxEdit>("DomainName", "Domain Name", "DomainName").required().length(30);
    // The range limits each of the two numbers by itself; that the minimum does not exceed the
    // maximum is checked in BeforeSave().
    TQORNumEdit& ProbabilityMin =
        field<TQORNumEdit>("ProbabilityMin", "Minimum Probability", "Probability_Min").whole().range(0, 100).left();
    TQORNumEdit& ProbabilityMax =
        field<TQORNumEdit>("ProbabilityMax", "Maximum Probability", "Probability_Max").whole().range(0, 100).right();
    TQORCheckbox& IsLost = field<TQORCheckbox>("IsLost", "Is a Lost Order Stage", "Is_Lost");

    TQORCombo& DueType = field<TQORCombo>("DueType", "Due Type", "DueType")
                             .items({"1 - Net Days", "2 - Date", "3 - End of Month", "4 - None"})
                             .required()
                             .left();
    TQORNumEdit& DueDays = field<TQORNumEdit>("DueDays", "Days", "DueDays").whole().right();
    TQORCombo& DiscountType = field<TQORCombo>("DiscountType", "Discount Type", "DiscountType")
                                  .items({"1 - Days", "2 - Date", "3 - End of Month", "4 - None"})
                                  .required()
                                  .left();
    TQORNumEdit& DiscountDays = field<TQORNumEdit>("DiscountDays", "Days", "DiscountDays").whole().right();
    TQORCombo& DiscountCalc =
        field<TQORCombo>("DiscountCalc", "Discount Calc.", "DiscountCalc").items({"1 - Percent", "2 - Amount"}).required().left();
    TQORNumEdit& DiscountPercent = field<TQORNumEdit>("DiscountPercent", "Percent", "DiscountPercent").decimals(3).right();
    TQORCheckbox& IsPurchases = field<TQORCheckbox>("IsPurchases", "Purchases", "IsPurchases");
    TQORCheckbox& IsDiscount = field<TQORCheckbox>("IsDiscount", "Discount", "IsDiscount");
    TQORCheckbox& IsFreight = field<TQORCheckbox>("IsFreight", "Freight", "IsFreight");
    TQORCheckbox& IsMisc = field<TQORCheckbox>("IsMisc", "Misc", "IsMisc");
    TQORCheckbox& IsTax = field<TQORCheckbox>("IsTax", "Tax", "IsTax");

    TQORNumEdit& SortOrder = field<TQORNumEdit>("SortOrder", "Sort Order", "SortOrder").whole().left();
    // On leaving, a fee code gets its single occurrence back: a typed 3 becomes 1 again, while a 0
    // stays when an existing code is edited.
    TQORNumEdit& Occurrences =
        field<TQORNumEdit>("Occurrences", "Occurrences", "Occurrences").whole().right().onLeave([this] { fitToHealthCareFee(); });
    TQORCheckbox& AmountOnly = field<TQORCheckbox>("AmountOnly", "Amount Only", "IsAmountOnly");
    TQORCheckbox& CopyPay = field<TQORCheckbox>("CopyPay", "Copy Pay Units", "IsCopyPay");
    TQORCombo& PayCost =
        field<TQORCombo>("PayCost", "Payroll Cost", "PayCostMethod").codes("CodePRCostMethod").required().left().onChange([this] {
            showPercents();
        });
    TQORNumEdit& PayPercent = field<TQORNumEdit>("PayPercent", "Percent", "PayCostPercent").decimals(4).right();
    TQORCombo& BillCost =
        field<TQORCombo>("BillCost", "Billing Cost", "BillCostMethod").codes("CodeRMCostMethod").required().left().onChange([this] {
            showPercents();
        });
    TQORNumEdit& BillPercent = field<TQORNumEdit>("BillPercent", "Percent", "BillCostPercent").decimals(4).right();
    TQORCheckbox& ShowOnOrder = field<TQORCheckbox>("ShowOnOrder", "Show On Order / Assignment", "IsShowOnOMAndOA");
    // Ticking the box sets Occurrences to 1 first, because fitToHealthCareFee() alone would keep a
    // 0 in an existing code.
    TQORCheckbox& ACAFee = field<TQORCheckbox>("ACAFee", "ACA Fee Pay/Bill Code", "Is_ACA_Fee_Related").left().onChange([this] {
        if (ACAFee.GetChecked()) Occurrences.SetValue(1);
        fitToHealthCareFee();
    });
    TQORCombo& CopyBillUnits = field<TQORCombo>("CopyBillUnits", "Copy Bill Units From", "ACA_Fee_Copy_BillUnits_Code")
                                   .codes("CodePayBillHourlyTypesOnlyPlus")
                                   .right()
                                   .refuses([this] { return refusedCopy(); })
                                   .onChange([this] { takeSortOrder(); });

    TQORCheckbox& IssueDate = field<TQORCheckbox>("IssueDate", "Issue Date Required", "IsIssueDateRequired");
    TQORCheckbox& ExpirationDate = field<TQORCheckbox>("ExpirationDate", "Expiration Date Required", "IsExpirationDateRequired");
    TQORCheckbox& Restrict = field<TQORCheckbox>("Restrict", "Restrict Assignment", "DefaultRestrictAssignment");
    TQORCheckbox& Alert = field<TQORCheckbox>("Alert", "Report Alert Upon Expiration", "DefaultAlertUponExpiration");
    TQORCombo& SystemCode = field<TQORCombo>("SystemCode", "System Code", "SystemCode").codes("IO_SystemRequirementCodes");
    TQORCheckbox& TempBuddy = field<TQORCheckbox>("TempBuddy", "TempBuddy Requirement", "IsTempBuddyRequirement");
    TQORxEdit& OfferCode = codeField("OfferCode", "Offer Code", "Offer_Code").length(2);
    TQORxEdit& NoOfferCode = codeField("NoOfferCode", "No Offer Code", "No_Offer_Code").length(2);
    TQORNumEdit& Premium = field<TQORNumEdit>("Premium", "Employee Required Contribution", "Employee_Premium_Share").decimals(2).right();
    TQORCheckbox& MEC = field<TQORCheckbox>("MEC", "MEC", "IsMinimumEssentialCoverage");
    TQORCheckbox& Terminated = field<TQORCheckbox>("Terminated", "Terminated", "IsTerminated");
    TQORCombo& BillingCode = field<TQORCombo>("BillingCode", "Billing Code", "Billing_Code").codes("JobBillCode").required();
    TQORCombo& PayBillCode = field<TQORCombo>("PayBillCode", "PayBill Code", "PayBillCode").codes("CODEPAYBILLWITHOCCURRENCES").required();

    TQORxEdit& Brief = field<TQORxEdit>("Brief", "Brief", "Question_Short").required().length(50).wide();
    TQORCombo& Category = field<TQORCombo>("Category", "Category", "Category").codes("IO_InterviewCategory").required();
    TQORNumEdit& Sequence = field<TQORNumEdit>("Sequence", "Sequence", "Sequence").whole();
    TQORxMemo& Long = field<TQORxMemo>("Long", "Long", "Question_Long").length(4096).lines(5);
    TQORxMemo& Prompt = field<TQORxMemo>("Prompt", "Prompt", "Prompt").length(4096).lines(5);
    TQORCombo& Frequency = field<TQORCombo>("Frequency", "Frequency", "Frequency").codes("IO_EventFrequency").required();
    TQORxMemo& FrequencyComment = field<TQORxMemo>("FrequencyComment", "Frequency Comment", "Frequency_Comment").length(4096).lines(3);
    TQORxMemo& Audience = field<TQORxMemo>("Audience", "Audience", "Audience").length(4096).lines(3);
    TQORxMemo& UnitDescription = field<TQORxMemo>("UnitDescription", "Unit Description", "Unit_Description").length(4096).lines(3);
    TQORNumEdit& UnitCost = field<TQORNumEdit>("UnitCost", "Unit Cost", "Unit_Cost").money();
    TQORNumEdit& UnitPostage = field<TQORNumEdit>("UnitPostage", "Unit Postage", "Unit_Postage").money();

    // What takeTable() took last, kept apart from what the box shows now. tableChosen() compares
    // the two to notice a change, and AfterLoad() puts the box back to it.
    QString chosen_;    // in IOTables
    // False for the tables in otherTables, which bring their own procedure and key; a code table
    // is described by its row in PHYSICAL_OB_TABLE instead.
    bool codes_ = true; // it is a list of codes
    // NoNewRows bars New and Delete, Fixed bars Edit as well; SecurityChanged() applies it to the
    // menu.
    enum { Free, NoNewRows, Fixed } changes_ = Free;
    // Goes into the SQL conditions as a bare name, so it must be a real column of the table, which
    // the list's key need not be: a table of kind "L" is listed by Description but keyed by
    // Literal.
    QString keyColumn_;
    // The field bound to keyColumn_, found anew by show(). Its text is the key as it will be after
    // saving, while PrimaryID() is the key the record was opened with.
    TQORPanel* keyBox_ = &Code;
    // An SQL assignment, put behind SET in an UPDATE of the row just saved; empty if the table
    // needs none.
    QString always_; // what every row of it holds

    // The handlers run long after this method has returned, so they capture the edit itself and
    // not the local box. On leaving, "ab1" becomes "AB1"; a text already in capitals is not set
    // again.
    Field<TQORxEdit> codeField(const char* name, const char* caption, const char* column) {
        const auto box = field<TQORxEdit>(name, caption, column);
        TQORxEdit& edit = box;
        return box.refuses([&edit] { return RefusedKey(edit, "System Codes"); }).onLeave([&edit] {
            if (const QString code = edit.GetEditText(); code != code.toUpper()) edit.SetEditText(code.toUpper());
        });
    }

    bool is(const char* name) const { return same(table(), name); }

    // --- The table

    void FormShowing() override {
        if (asInterview_) {
            IOTables.SetLabel("Category");
            IOTables.SetCodes("IO_InterviewCategory");
        } else {
            // Only tables with a mark in IOModify are offered, since takeCodes() derives from it
            // what may be changed.
            QStringList names =
                db1.Query("SELECT RTRIM(PrettyName) FROM PHYSICAL_OB_TABLE WHERE IOClass IN ('C', 'L', 'S', 'F', 'R', 'A', 'T') "
                          "AND IOModify IS NOT NULL ORDER BY PrettyName")
                    .texts();
            // These come after the sorted names. The entry without a title belongs to the
            // interview editor, which finds it by just that, so it must not appear here.
            for (const OtherTable& other : otherTables)
                if (*other.title) names.append(QLatin1String(other.title));
            IOTables.SetItems(names);
        }
        IOTables.AllowClear = false;
        // Without the blocker, setting the index could call tableChosen(), which would list and
        // select before the base class has shown the form.
        const QSignalBlocker quiet(IOTables); // the list is filled once
        IOTables.SetItemIndex(0);
        takeTable(); // also in an office without any category
        TBaseMaintenanceForm::FormShowing();
        // Needs the rows, so it comes after the base class has filled the list.
        selectDefault();
        IOTables.FocusEdit();
    }

    // During an entry the fields belong to the table in chosen_, so another choice is ignored
    // until the form browses again. The first test also ends the call when AfterLoad() merely puts
    // the old choice back.
    void tableChosen() {
        if (chosenName() == chosen_ || mode() != Mode::Browse) return;
        takeTable();
        ShowList();
        selectDefault();
    }

    // The interview categories are identified by their code, the tables by the name the user sees.
    QString chosenName() const { return asInterview_ ? IOTables.GetCDCode() : IOTables.GetEditText(); }

    // Sets the state for the current choice and ends in show(), but does not fill the list; that
    // is left to the caller.
    void takeTable() {
        chosen_ = chosenName();
        // In the interview editor the choice is a category and not a table, so the entry is found
        // by its empty title, whatever category is chosen.
        const auto* other = std::find_if(std::begin(otherTables), std::end(otherTables),
                                         [this](const OtherTable& one) { return asInterview_ ? !*one.title : same(chosen_, one.title); });
        codes_ = other == std::end(otherTables);
        if (codes_) return takeCodes();
        // A table that cannot grow loses New and Delete, but its rows can still be edited.
        changes_ = other->grows ? Free : NoNewRows;
        keyColumn_ = QLatin1String(other->key);
        show(QLatin1String(other->table.name), other->table, other->procedure, other->key);
    }

    // Reads what PHYSICAL_OB_TABLE says about the table: its real name, the kind that decides the
    // key column, and the mark that decides which changes are allowed.
    void takeCodes() {
        const ResultSet row =
            db1.Query(QString("SELECT TableKey, IOClass, IOModify FROM PHYSICAL_OB_TABLE WHERE PrettyName = ") + QuotedStr(chosen_));
        // A name without a description leaves by an exception, before show() binds any field to a
        // table.
        if (row.isEmpty()) throw EAbort();
        const QString name = row.value(0, 0), kind = row.value(0, 1), mark = row.value(0, 2);
        // A table without an entry of its own in codeTables gets the plain layout.
        const CodeTable* table = &plainCodeTable;
        for (const CodeTable& one : codeTables)
            if (same(name, one.name)) table = &one;
        // "F" fixes the table, "D" keeps its set of rows, and any other mark leaves it free. The
        // two exceptions below adjust this result and so have to follow it.
        changes_ = mark == "F" ? Fixed : mark == "D" ? NoNewRows : Free;
        // The rows of this table can be edited even when it is marked as fixed, but none can be
        // added or deleted.
        if (same(name, "CodeRMInvoiceFormat") && changes_ == Fixed) changes_ = NoNewRows;
        // With this billing type the pay and bill codes are free whatever their mark says.
        if (same(name, "CodePayBill") && same(db1.Config(Key::BillingType), "INVMAN")) changes_ = Free;
        // Tables of kind "L" and "T" have no separate code: their text is the key. The list names
        // that column "Description" in both cases, while the table of an "L" calls it "Literal".
        const bool byText = kind == "L" || kind == "T";
        keyColumn_ = kind == "L" ? "Literal" : kind == "T" ? "Description" : same(name, "CodeGeoState") ? "StateCode" : "Code";
        show(name, *table, "GRID_LIST_IOCodeTable", byText ? "Description" : "Code");
    }

    // Of all fields only those that the table has.
    void show(const QString& name, const CodeTable& its, const char* procedure, const char* listKey) {
        // The description of a table gives its columns as one text with blanks between the names.
        QStringList columns = QString::fromLatin1(its.columns).split(u' ', Qt::SkipEmptyParts);
        // The previous table may have bound these two to its own key column, such as Literal or
        // StateCode. Both names are used for the look-up below, so they have to be reset first.
        Code.A_QORTColumn = "Code";
        Description.A_QORTColumn = "Description";
        if (codes_) {
            // Where the text is the key, Description is bound to it and Code stays hidden unless
            // listed; otherwise Code takes the key column, so for CodeGeoState it edits StateCode.
            const bool byText = keyColumn_ == "Literal" || keyColumn_ == "Description";
            (byText ? Description : Code).A_QORTColumn = keyColumn_;
            // Added for every code table, so the entries in codeTables need not name them.
            columns += {Description.A_QORTColumn, "IsDefault"};
            if (!byText) { // what is there already can be added to
                columns += keyColumn_;
                // The box must hold the longest code stored, or an existing one could not be shown
                // in full: with a set length of 4 and a stored code of 6 characters, the limit
                // becomes 6.
                const int longest = db1.ExecuteCommand(QString("SELECT MAX(LEN(%1)) FROM %2").arg(keyColumn_, name)).toInt();
                Code.SetMaxLength(std::max(its.code, longest));
            }
        }
        Description.SetMaxLength(its.description);
        Description.SetLabel(same(name, "CFG_ScreenSequence") ? "Window Title" : "Description");
        always_ = QLatin1String(its.always);

        // From here on is() answers for the new table. Before this call it would still mean the
        // previous one, which is why this method compares name itself.
        setTable(name);
        FLockTableName = name;
        for (TQORPanel* field : fields()) {
            if (field == &IOTables) continue;
            const bool has = columns.contains(columnOf(*field), Qt::CaseInsensitive);
            // These three are shown but not bound: two are copied from the list, and CareerOnly is
            // translated from a text.
            const bool fromList = field == &Screen || field == &FieldOnIt || field == &CareerOnly;
            // An empty table marks a field as not bound; ListShown() uses the same mark to hide
            // the column in the list.
            field->A_QORTable = has && !fromList ? name : QString();
            field->setVisible(has && !(field == &IsDefault && same(name, "IO_HistoryEvent"))); // the system's own choice
            if (columnOf(*field).compare(keyColumn_, Qt::CaseInsensitive) == 0) keyBox_ = field;
        }
        FixedLabel.setVisible(codes_ && changes_ != Free);
        SetList(procedure, listKey);
        // The list gets the captions of the fields, so this has to follow the new label of
        // Description and the new columns. CareerOnly is left out because its long caption does
        // not suit the class, which is named below.
        for (const TQORPanel* field : fields())
            if (field != &CareerOnly) list().SetColumnCaption(field->A_QORTColumn, field->GetLabel());
        list().SetColumnCaption("IsQOROnly", "Reserved");
        list().SetColumnCaption("CodeClass", "Class");
    }

    // ReadRecord() binds both label boxes to the column of the selected row. Had show() compared
    // that name, it would no longer find them under "OldLabel" and "NewLabel" in the column list.
    QString columnOf(const TQORPanel& field) const { // the labels' is another one for each row
        return &field == &OldLabel ? "OldLabel" : &field == &NewLabel ? "NewLabel" : field.A_QORTColumn;
    }

    // The shared code procedure needs the table's name and the interview procedure the category;
    // the other tables are listed without a parameter.
    QString ListParameters() const override { return codes_ || asInterview_ ? QuotedStr(chosen_) : QString(); }

    void ListShown() override {
        if (codes_) {
            // All code tables share one list procedure, so its columns can include some that this
            // table lacks. Only a column present in the layout is touched.
            for (const TQORPanel* field : fields())
                if (list().Layout().indexOf(field->A_QORTColumn) >= 0)
                    list().SetColumnHidden(field->A_QORTColumn, field->A_QORTable.isEmpty());
            // No field decides about these, so they are shown for IO_HistoryEvent and hidden for
            // every other code table.
            for (const char* column :
                 {"IsQOROnly", "CodeClass", "DiscountAmount", "DefaultAlertDays", "DefaultUserToAlert"}) // without a field
                list().SetColumnHidden(QLatin1String(column), !is("IO_HistoryEvent"));
        }
        list().HideNullColumns();
        const int rows = list().GetRowCount();
        RowCount.setText(houseLocale.toString(rows) + (rows == 1 ? " Item" : " Items"));
    }

    void MakeMenu() override {
        TBaseMaintenanceForm::MakeMenu();
        menu().addGap();
        menu().addItem("Calculator", [] { ShowCalculator(); });
    }

    // Only code tables are given an IsDefault column by show(), so for the others there is nothing
    // to look for.
    void selectDefault() {
        if (codes_) list().SelectRow({"IsDefault"}, {"Yes"});
    }

    // --- The entry

    RecordKey entryKey(const QString& key) const {
        // In this table the key of a list row names a column and not a row, so the condition is 1
        // = 1 and the key passed in is not used.
        if (is("CFG_Domain")) return {{"1", "1", true}}; // has one row
        return {{keyColumn_, key}};
    }

    QString RecordQuestion() const override {
        // PrimaryID() stands here as a column name without quotes: a list key of Label7 would read
        // SELECT Label7 FROM CFG_Domain.
        if (is("CFG_Domain")) return QString("SELECT %1 FROM %2").arg(PrimaryID(), table());
        return SelectStatement(table(), keyColumn_ + u'=' + QuotedStr(PrimaryID()));
    }

    // The two label boxes must have their column before the base class reads the record, as it
    // changes with each selected row. Screen and Field are in the list only and are copied from
    // there.
    bool ReadRecord() override {
        if (is("CFG_Domain")) {
            OldLabel.A_QORTColumn = NewLabel.A_QORTColumn = PrimaryID();
            for (TQORxEdit* place : {&Screen, &FieldOnIt}) place->Load(list().CellText(place->A_QORTColumn));
        }
        return TBaseMaintenanceForm::ReadRecord();
    }

    void LoadNew() override {
        IsVisible.SetChecked(true);
        if (is("CodePayBill")) {
            Occurrences.SetValue(1);                                                                 // none would hide the code everywhere
            // A new code goes to the end: with 40 as the highest number it gets 41. The user can
            // still change it.
            SortOrder.SetEditText(db1.ExecuteCommand("SELECT MAX(SortOrder) + 1 FROM CodePayBill")); // hours stay first on the slip
        }
        if (asInterview_) {
            // The new question starts in the category being shown.
            Category.SelectCode(chosen_);
            Sequence.SetValue(1);
        }
    }

    void AfterLoad() override {
        // A choice made in the box during an entry was ignored by tableChosen(); this shows again
        // the table whose record is really loaded.
        IOTables.Load(chosen_);
        setWindowTitle(asInterview_ ? "Interview Editor" : "Manage System Tables");
        const bool stored = !PrimaryID().isEmpty(), editing = mode() == Mode::Edit;
        if (is("IO_HistoryEvent")) {
            // The class is read from the list, as the box has no column. Any class other than
            // "CP", and a new entry, leaves it unticked.
            CareerOnly.Load(stored && list().CellText("CodeClass") == "CP" ? "1" : QString());
            CareerOnly.setVisible(!reserved());
        }
        QuestionID.SetIsReadOnly(true); // a new one is numbered when it is saved
        // A stored code keeps its key, except for pipeline stages, which can be renamed;
        // AfterSave() then takes over the new key.
        Code.SetIsReadOnly(editing && !is("CodeOrderPipelineStage"));
        // The default hour rule keeps its description, and the default itself cannot be moved to
        // another rule here.
        const bool defaultRule = is("CodeTBHourRules") && IsDefault.GetChecked();
        Description.SetIsReadOnly(editing && (is("CodePayBill") || defaultRule));
        IsDefault.SetIsReadOnly(is("CodeTBHourRules"));
        if (is("CodePayBill")) {
            showPercents();
            fitToHealthCareFee();
        }
    }

    // The list still stands on some other row while a new entry is typed, so the mode is tested
    // before its cell is believed.
    bool reserved() const { // it belongs to the system
        return codes_ && mode() != Mode::New && list().CellText("IsQOROnly") == "Yes";
    }

    // The base class goes first and sets what the user may do; the lines after it only take
    // commands away and never grant one.
    void SecurityChanged() override {
        TBaseMaintenanceForm::SecurityChanged();
        if (changes_ != Free) menu().Enable("New", false);
        if (changes_ == Fixed) menu().Enable("Edit", false);
        if (changes_ != Free || reserved()) menu().Enable("Delete", false);
    }

    void KeyTyped() override {} // saving says when the code is there already

    // Returning false keeps the entry open. The search for a duplicate is made for code tables
    // only.
    bool BeforeSave() override {
        if (is("CodeOrderPipelineStage") && ProbabilityMax.GetValue() < ProbabilityMin.GetValue()) {
            showError("Not all required fields are filled in correctly.\r\n\r\nPlease check your work before saving.");
            return false;
        }
        const QString key = keyBox_->GetEditText();
        // A key that differs from the stored one only in case is the record's own: without this
        // test, saving an unchanged code would find its own row and be refused.
        if (!codes_ || key.compare(PrimaryID(), Qt::CaseInsensitive) == 0) return true;
        if (!db1.DoesTableRowExist(table(), keyColumn_ + u'=' + QuotedStr(key))) return true;
        keyBox_->Reject(QString("The code \"%1\" is already being used and cannot be added again.\r\n").arg(QuotedStr(key)));
        return false;
    }

    QString NewKey() override {
        if (asInterview_) {
            // The number is converted because as text "9" would be greater than "10", and the next
            // one would be 10 again. Without any question the result is empty and counting starts
            // at 1.
            const QString next = db1.ExecuteCommand("SELECT MAX(CONVERT(integer, Question_ID)) + 1 FROM CFG_EmployeeInterview");
            keyBox_->SetEditText(next.isEmpty() ? "1" : next);
        } else if (is("ContactEventMaster")) {
            keyBox_->SetEditText(FetchNextSequence(table()));
        }
        // For the other tables this is the key the user typed.
        return keyBox_->GetEditText();
    }

    bool SaveRecord() override {
        // Clears the old default before the fields are written; the other way round it would wipe
        // the new one as well. It runs only if the box was ticked in this entry.
        if (IsDefault.GetChecked() && IsDefault.GetDataValueChanged()) db1.Execute(QString("UPDATE %1 SET IsDefault = 0").arg(table()));
        if (!PutFields(FWasNew, entryKey(PrimaryID()), *this)) return false;
        QString always = always_;
        // A reserved event keeps its class; for every other the box decides, in place of the
        // table's fixed assignment.
        if (is("IO_HistoryEvent") && !reserved()) always = QString("CodeClass = ") + QuotedStr(CareerOnly.GetChecked() ? "CP" : "GEN");
        // The row is found by the text of the key box, because a new or renamed record is by now
        // stored under that key and not under the one it was opened with.
        if (!always.isEmpty())
            db1.Execute(QString("UPDATE %1 SET %2 WHERE %3 = %4").arg(table(), always, keyColumn_, QuotedStr(keyBox_->GetEditText())));
        return true;
    }

    void AfterSave(bool) override {
        if (codes_) setRecordKey(keyBox_->GetEditText()); // it may have been renamed
    }

    bool DeleteRecord() override {
        db1.Execute(QString("DELETE FROM %1 WHERE %2 = %3").arg(table(), keyColumn_, QuotedStr(PrimaryID())));
        return true;
    }

    // --- Pay and bill codes

    void showPercents() {
        // The percentage belongs to cost method "P" alone and is hidden for the others.
        if (!is("CodePayBill")) return;
        PayPercent.setVisible(PayCost.GetCDCode() == "P");
        BillPercent.setVisible(BillCost.GetCDCode() == "P");
    }

    // The fee for health care is billed by the hours of another code, and costs the payroll nothing.
    void fitToHealthCareFee() {
        // Applies the rules for a fee code to the entry. While browsing nothing may be set, or
        // merely showing a record would change its fields.
        if (!is("CodePayBill") || mode() == Mode::Browse) return;
        const bool fee = ACAFee.GetChecked();
        for (TQORPanel* field : std::initializer_list<TQORPanel*>{&AmountOnly, &ShowOnOrder, &CopyPay, &PayCost, &PayPercent})
            field->SetEn(!fee);
        // The source of the units is required for a fee and locked otherwise, so the branch below
        // also empties it when the box is unticked.
        CopyBillUnits.SetEn(fee);
        CopyBillUnits.SetRequired(fee);
        if (fee) {
            for (TQORCheckbox* box : {&AmountOnly, &ShowOnOrder, &CopyPay}) box->SetChecked(false);
            // The cost box is locked for a fee, so its value has to be set here.
            PayCost.SetEditText("N");
            // A new fee code gets 1. In an existing one a 0 is respected, and any other number,
            // say 3, goes back to 1.
            if (mode() == Mode::New || Occurrences.GetValue() != 0) Occurrences.SetValue(1);
        } else {
            CopyBillUnits.ClearItemIndex();
        }
    }

    // An empty text means that the choice is accepted. The empty code is tested first, since an
    // empty code and an empty choice would otherwise count as the same.
    QString refusedCopy() const {
        const QString code = Code.GetEditText();
        return code.isEmpty() || code.compare(CopyBillUnits.GetCDCode(), Qt::CaseInsensitive) != 0
                   ? QString()
                   : "Copy Bill Units From cannot be the same as ACA Fee Code; please select another value for Copy Bill Units.";
    }

    // The fee takes the same sort number as the code whose units it copies. An emptied choice
    // leaves the number as it is.
    void takeSortOrder() {
        if (const QString code = CopyBillUnits.GetCDCode(); !code.isEmpty())
            SortOrder.SetEditText(db1.ExecuteCommand(QString("SELECT SortOrder FROM CodePayBill WHERE Code = ") + QuotedStr(code)));
    }
};

} // namespace

// Each call builds a new window that lives until ShowModal() returns, so no chosen table is
// carried over to the next opening.
void RegisterCodeTables() {
    RegisterOpener("SYSTEMTABLES", [](const Opening&) { TfrmManageSystemTables(false).ShowModal(); });
    RegisterOpener("INTERVIEWQUESTIONS", [](const Opening&) { TfrmManageSystemTables(true).ShowModal(); });
}
