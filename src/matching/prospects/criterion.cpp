/*
 * Lets the user put together one condition of a prospect list: an item, a value and a group. The
 * table items gives each known item a kind, and the kind decides which control is visible, which
 * condition word is stored and how the value is read. The dialog loads the criterion it was given,
 * swaps its controls when another row is chosen, and overwrites the criterion only when a save
 * passes its checks. EditProspectCriterion returns the result, or nothing if the dialog was not
 * accepted.
 */
#include "controls/captions/screen_labels.h"
#include "controls/dialogs/code_pickers.h"
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/key_edit.h"
#include "controls/house_style.h"
#include "core/handler.h"
#include "database/configuration.h"
#include "matching/prospects/criteria.h"
#include "screens/dialogs/code_trees.h"
#include "screens/forms/dialog_form.h"
#include "screens/places/postal_codes.h"

#include <QGroupBox>
#include <QLabel>
#include <QListWidget>

#include <algorithm>

namespace {

// A new kind needs its case in control(), or its value is taken from the plain text field.
enum Kind { Skill, Industry, DOT, Postal, PostalRange, List, Title, Text };

// What an item asks for. One that isn't here takes any text.
constexpr struct Item {
    // Compared with ZSCriteriaKey, which FormCreate keeps as the user data of each row.
    int key;
    Kind kind;
    // Used for the kind List alone: the code table that fills dfCombo.
    const char* codes = "";
    bool contains = false; // else the value is how it begins
} items[] = {
    {1, Skill},
    {2, Industry},
    {3, DOT},
    {4, List, "IO_ServiceArea"},
    {7, Postal},
    {8, PostalRange},
    {10, List, "CONTACTEVENTMASTER"},
    {11, Title, "", true},
    {12, List, "CFG_USERPROFILE"},
    {20, List, "IO_DIVISIONLEVEL"},
    {21, List, "CFG_BRANCHPROFILE"},
    {22, List, "CFG_USERPROFILE"},
    {23, List, "CFG_USERPROFILE"},
    {24, Text, "", true},
    {25, Text, "", true},
    {26, Text, "", true},
    {28, List, "CodeGeoState"},
    {40, Text, "", true},
    {41, List, "JOBBILLCODE"},
    {42, Text, "", true},
    {43, List, "WCCODE"},
    {44, List, "CFG_USERPROFILE"},
    {45, Text, "", true},
    {46, Text, "", true},
    {47, Text, "", true},
    {48, List, "CODESOURCECUSTOMER"},
    {49, Text, "", true},
    {50, Text, "", true},
    {51, List, "IO_MONTH"},
    {52, Text, "", true},
};
Item itemOf(int key) {
    // A key that isn't in the table, such as 5, comes back as {5, Text}: free text, stored with
    // "BEGINS".
    const auto* found = std::ranges::find(items, key, &Item::key);
    return found == std::end(items) ? Item{key, Text} : *found;
}

// Items that are called what the customer calls that field.
constexpr struct {
    const char *item, *screen, *field;
} names[] = {
    {"Skill Code", "frmNewSkill", "pdeskillcode"},
    {"Service Area", "frmEmpMaster", "pdeServiceArea"},
    {"Contact Title", "frmContMaster", "pdeTitle"},
    {"Contact Owner", "frmContMaster", "pdcbUserOwner"},
    {"Division Level", "frmDivMaster", "pdcbSales_Level"},
    {"Division Branch", "frmDivMaster", "pdcbBranch_ID"},
    {"Division Service User", "frmDivMaster", "pdcbUser_Service"},
    {"Division Sales User", "frmDivMaster", "pdcbUser_Sales"},
    {"Division User Defined 1", "frmDivMaster", "pdeUser_Defined_1"},
    {"Division User Defined 2", "frmDivMaster", "pdeUser_Defined_2"},
    {"Division User Defined 3", "frmDivMaster", "pdeUser_Defined_3"},
    {"Order Client Job Title", "frmOrderMaster", "pdeClient"},
    {"Order Billing Code", "frmOrderMaster", "pdeBillingCode"},
    {"Order Position Title", "frmOrderMaster", "pdePosition"},
};
// The match with the item's description is exact, so an item renamed in ZSCriteria falls back to
// its own name. The result is also what bSaveClick stores as the description.
QString nameOf(const QString& item) {
    for (const auto& name : names)
        if (item == QLatin1String(name.item))
            if (const LabelOverride* label = LabelList().InstanceLabel(name.screen, name.field); label && !label->caption.isEmpty())
                return label->caption;
    return item;
}

// There is a control for each way of entering a value from the start; showItem only changes which
// of them is visible, so choosing another item builds nothing.
class TFormZentraSourceCriteriaSingle : public TBaseOKCancelForm {
public:
    explicit TFormZentraSourceCriteriaSingle(const ProspectCriterion& criterion) : TBaseOKCancelForm("SO03"), criterion(criterion) {}
    // Holds the starting values and, after an accepted save, the result.
    ProspectCriterion criterion;

private:
    QGroupBox& about = group(" Data Criteria ");
    // The index is the group number, 0 for required and 1 to 3 for the optional ones; FormCreate
    // and bSaveClick both count on this order.
    TQORRadioButton* const groups_[4] = {&static_cast<TQORRadioButton&>(field<TQORRadioButton>("rbRequired", "&Required").left()),
                                         &static_cast<TQORRadioButton&>(field<TQORRadioButton>("rbGroup1", "Optional Group 1").right()),
                                         &static_cast<TQORRadioButton&>(field<TQORRadioButton>("rbGroup2", "Optional Group 2").left()),
                                         &static_cast<TQORRadioButton&>(field<TQORRadioButton>("rbGroup3", "Optional Group 3").right())};
    QListWidget& lbxItems = widget("lbxItems", new QListWidget);
    QGroupBox& comparison = group(" Comparison Values ");
    QLabel& lblItem = widget("lblItem", new QLabel);
    TQORxEditKey& skill = code("dfSkill", "IO_Skill", CodeTree::Skill, "Skill");
    TQORxEditKey& industry = code("dfIndustry", "IO_IndustryCode", CodeTree::Industry, "SIC");
    TQORxEditKey& dot = code("dfDOT", "IO_DOTCode", CodeTree::DOT, "DOT");
    TQORxEdit& postal = postalCode("dfCompareValue1").left();
    TQORxEdit& postalEnd = postalCode("dfCompareValue2").right();
    TQORCombo& dfCombo = field<TQORCombo>("dfCombo", "").wide();
    TQORxEdit& title = field<TQORxEdit>("dfTitle", "").length(255).wide().lookup([this] { LookupTitle(title); });
    TQORxEdit& text = field<TQORxEdit>("dfText", "").length(255).wide();
    QLabel& lblPlace = widget("lblPlace", new QLabel);

    // The lookup runs long after this call; it may capture edit by reference because that names
    // the control itself, not a local object.
    TQORxEditKey& code(const char* name, const char* table, CodeTree tree, const char* called) {
        TQORxEditKey& edit = field<TQORxEditKey>(name, "").keyOf(table).wide();
        edit.SetLookup([&edit, tree] { LookUpCode(tree, edit); });
        edit.ValidationErrorMessage =
            QString("Invalid %1 Code.  Please use the lookup feature to select\r\na valid code, or enter a valid code.").arg(called);
        return edit;
    }
    // Returns the Field, not the control, so that the caller can still place it left or right. The
    // lambdas capture control instead of edit, since edit is a local that ends with this call.
    Field<TQORxEdit> postalCode(const char* name) {
        Field<TQORxEdit> edit = field<TQORxEdit>(name, "").length(10);
        TQORxEdit& control = edit;
        edit.lookup([this, &control] {
            if (const auto place = LookupPostalCode(control.GetEditText())) control.SetEditText(place->postalCode);
            showPlace();
        });
        edit.onLeave([this] { showPlace(); });
        // An empty answer accepts the value. For the kind Postal a filled field needs at least one
        // known place; an empty field passes here and is stopped in bSaveClick.
        edit.refuses([this, &control] { // a range may begin and end anywhere
            return itemOf(itemKey()).kind != Postal || !control.HasValue() || CountPlaces(control.GetEditText()) > 0
                       ? QString()
                       : QString("Invalid Postal Code.  Please use the lookup feature to select\r\na valid code, or "
                                 "enter a valid code.");
        });
        return edit;
    }

    // Without a current row this is 0, which the table doesn't hold, so itemOf turns it into plain
    // text.
    int itemKey() const { return lbxItems.currentItem() ? lbxItems.currentItem()->data(Qt::UserRole).toInt() : 0; }
    // A range gives its first field here; whoever needs the second must handle postalEnd as well.
    TQORPanel& control() const { // for the value of the chosen item
        switch (itemOf(itemKey()).kind) {
        case Skill: return skill;
        case Industry: return industry;
        case DOT: return dot;
        case Postal:
        case PostalRange: return postal;
        case List: return dfCombo;
        case Title: return title;
        case Text: break;
        }
        return text;
    }

    void FormCreate() override {
        // The server sorts by its own description, so an item shown under the customer's caption
        // keeps the place of its original name. Key 3, left out here on request, is the one that
        // items gives the kind DOT.
        const ResultSet rows = db1.Query(QString("SELECT Description, ZSCriteriaKey FROM ZSCriteria %1 ORDER BY 1")
                                             .arg(db1.Config(Key::HideDOT) ? "WHERE ZSCriteriaKey <> 3" : ""));
        for (int row = 0; row < rows.rowCount(); ++row) {
            auto* item = new QListWidgetItem(nameOf(rows.value(row, 0)), &lbxItems);
            item->setData(Qt::UserRole, rows.value(row, 1).toInt());
            // The first row is the fallback: it stays current for a new criterion, whose item is
            // 0, and for an item that is no longer among the rows.
            if (row == 0 || item->data(Qt::UserRole).toInt() == criterion.item) lbxItems.setCurrentItem(item);
        }
        lbxItems.setMinimumSize(360, 220);
        setHouseMark(&lblPlace, "quiet", true);
        lblPlace.setMinimumHeight(2 * lblPlace.fontMetrics().lineSpacing()); // the window has room for both ends
        // Connected after the rows are filled, so the changes of selection above don't run
        // showItem; it is called once below instead.
        connect(&lbxItems, &QListWidget::currentRowChanged, this, handler([this] { showItem(); }));
        // A group outside 1 to 3 falls to Required, which keeps the index within the array: 2
        // checks rbGroup2, 7 checks rbRequired.
        groups_[criterion.group >= 1 && criterion.group <= 3 ? criterion.group : 0]->SetChecked(true);
        showItem();
        // Has to follow showItem, which clears every value control and fills the combo with the
        // codes of the item.
        control().Load(criterion.value); // also a code that is no longer offered
        postalEnd.Load(criterion.value2);
        showPlace();
    }
    void FormShow() override {
        setWindowTitle("ZentraSOURCE Search - New List Selection Criteria");
        lbxItems.doItemsLayout(); // it was measured before it had the look of the house
        lbxItems.scrollToItem(lbxItems.currentItem(), QAbstractItemView::PositionAtCenter);
        lbxItems.setFocus();
    }

    void showItem() {
        const Item item = itemOf(itemKey());
        lblItem.setText(lbxItems.currentItem() ? lbxItems.currentItem()->text() : QString());
        // Clearing them all keeps a value typed for one item from turning up under another.
        // postalEnd is never what control() returns, so the loop hides it and the line after it
        // shows it again for a range.
        for (TQORPanel* each : std::initializer_list<TQORPanel*>{&skill, &industry, &dot, &postal, &postalEnd, &dfCombo, &title, &text}) {
            each->Clear();
            each->setVisible(each == &control());
        }
        postalEnd.setVisible(item.kind == PostalRange);
        lblPlace.clear();
        if (item.kind == List) dfCombo.SetCodes(item.codes);
    }

    // Of a range the places where it begins and ends, as far as these codes exist.
    void showPlace() {
        // A code without a known place adds no line, so a range with one known end shows a single
        // place.
        QStringList places;
        for (const TQORxEdit* code : {&postal, &postalEnd})
            if (const auto place = PlaceOfPostalCode(code->GetEditText()))
                places += place->cityState() + ", " + place->county + ", " + place->country;
        lblPlace.setText(places.join('\n'));
    }

    void bSaveClick() override {
        if (!InitializeSaveVariables()) return;
        const Item item = itemOf(itemKey());
        // For a range both ends are checked; otherwise the second entry is the same control again,
        // which spares a separate branch.
        for (TQORPanel* value : {&control(), item.kind == PostalRange ? &postalEnd : &control()})
            if (!value->HasValue()) return value->Reject("Please enter a value for the criteria");
        // Item 4 is a List and gives "EQUAL TO", 8 is a range and gives "BETWEEN", 11 has contains
        // set and gives "CONTAINS", 1 gives "BEGINS". A list stores the code instead of the
        // visible text; other values are stored in capitals. The assignment also resets value2 and
        // group, so both are filled afterwards.
        criterion = {.item = itemKey(),
                     .description = lblItem.text(),
                     .condition = item.kind == List          ? "EQUAL TO"
                                  : item.kind == PostalRange ? "BETWEEN"
                                  : item.contains            ? "CONTAINS"
                                                             : "BEGINS",
                     .value = item.kind == List ? dfCombo.GetCDCode() : control().GetEditText().toUpper()};
        if (item.kind == PostalRange) criterion.value2 = postalEnd.GetEditText().toUpper();
        // The distance from the start of the array is the group: with rbGroup2 checked it is 2.
        criterion.group = int(std::ranges::find_if(groups_, [](const TQORRadioButton* each) { return each->GetChecked(); }) - groups_);
        // Last, so that criterion is complete when the caller finds the dialog accepted.
        TBaseOKCancelForm::bSaveClick();
    }
};

} // namespace

std::optional<ProspectCriterion> EditProspectCriterion(const ProspectCriterion& criterion) {
    TFormZentraSourceCriteriaSingle dialog(criterion);
    if (dialog.ShowModal() != QDialog::Accepted) return {};
    return dialog.criterion;
}
