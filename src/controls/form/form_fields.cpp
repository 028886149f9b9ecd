/*
 * Collects the fields, groups, pages and buttons that a derived form declares, has them laid out,
 * and treats the fields as one record. Declaring adds at the end: to the current group, which
 * Layout opens when there is none, on the last page. Once all is declared, arrange applies labels
 * and lengths and places the pages; after that Layout aligns the columns again when a group's
 * layout or visibility changes. Edits in fields and parts meet in followChanges, which has
 * ShowChanged called later from the event loop. Loading, clearing and checking walk the same list
 * of fields.
 */
#include "controls/form/form_fields.h"

#include "controls/captions/screen_labels.h"
#include "controls/captions/widget_labels.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_range.h"
#include "controls/fields/key_edit.h"
#include "controls/form/field_page.h"
#include "controls/form/form_part.h"
#include "controls/house_style.h"
#include "controls/widgets/scroll_area.h"
#include "core/handler.h"
#include "core/messages.h"
#include "database/column_lengths.h"
#include "database/database.h"

#include <QEvent>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QListView>
#include <QPushButton>
#include <QTabBar>
#include <QTabWidget>
#include <QVBoxLayout>
#include <cxxabi.h>
#include <set>
#include <utility>

namespace {

// Buttons that are declared one after the other stand side by side.
class ButtonRow : public QWidget {
public:
    explicit ButtonRow(QWidget* parent) : QWidget(parent), row(new QHBoxLayout(this)) {
        row->setContentsMargins(0, 4, 0, 4);
        row->setSpacing(house::rowGap);
        row->addStretch();
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    }
    // Goes in before the stretch, which stays last, so the buttons keep to the left in the order
    // they come.
    void add(QWidget* button) { row->insertWidget(row->count() - 1, button); }

private:
    QHBoxLayout* row;
};

// Whether the user could bring it on the screen.
bool reachable(const QWidget* widget) {
    for (; widget && !widget->isWindow(); widget = widget->parentWidget()) {
        const QWidget* parent = widget->parentWidget();
        // Between a page and its QTabWidget lies a stack, hence the grandparent. For a page the
        // tab is asked and not isHidden, because the pages behind the current one are hidden and
        // yet within reach.
        const auto* tabs = parent ? qobject_cast<QTabWidget*>(parent->parentWidget()) : nullptr;
        if (tabs) {
            const int tab = tabs->indexOf(const_cast<QWidget*>(widget));
            if (!tabs->isTabVisible(tab) || !tabs->isTabEnabled(tab)) return false;
        } else if (widget->isHidden()) {
            return false;
        }
    }
    return true;
}

bool missing(const TQORPanel* field) {
    return field->A_QORRequired() && field->A_IncludeWhenSave && !field->HasValue() && reachable(field);
}

} // namespace

// Keeps the columns of all pages aligned. Captions may change at any time.
struct FormFields::Layout : QObject {
    explicit Layout(QWidget* content) : content(content) { addPage(content); }

    FieldPage& addPage(QWidget* widget) {
        pages.append(new FieldPage(widget));
        return *pages.last();
    }

    void addGroup(QWidget* group) {
        current = pages.last()->addGroup(group);
        buttons = nullptr;
        group->installEventFilter(this);
    }

    // Fields that belong to no titled group.
    FieldGrid& grid() {
        // page sets current back to null, so the first field on a new page opens a group there.
        if (!current) addGroup(new QWidget(pages.last()->parentWidget()));
        return *current;
    }

    void align() {
        if (aligned == FieldGrid::changes) return;
        FieldPage::Halves halves;
        for (FieldPage* page : pages) page->include(halves);
        for (FieldPage* page : pages) page->setColumns(halves);
        // Read after setColumns, so that changes made by setting the columns don't set off another
        // round.
        aligned = FieldGrid::changes;
    }

    bool eventFilter(QObject* object, QEvent* event) override {
        // A group that is hidden has no say in where the columns stand.
        if (event->type() == QEvent::LayoutRequest || event->type() == QEvent::ShowToParent || event->type() == QEvent::HideToParent)
            align();
        // enterPage takes this back and leaves the focus on the tab bar, so that the arrow keys
        // can go on to the next tab.
        if (event->type() == QEvent::KeyPress && tabs && object == tabs->tabBar()) walksTabs = true;
        return false;
    }

    QWidget* content;
    QTabWidget* tabs = nullptr;
    QList<FieldPage*> pages; // the first is the form itself, above the tabs
    int aligned = -1;        // at that count of changes
    FieldGrid* current = nullptr;
    ButtonRow* buttons = nullptr;
    bool arranged = false, changed = false, looksForChanges = false;
    bool walksTabs = false;    // with the arrow keys
    QList<QWidget*> captioned; // group boxes and labels, which customers may rename as well
};

FormFields::FormFields(QWidget* content) : layout_(new Layout(content)) {}

// Stands here because unique_ptr needs the complete Layout to delete it.
FormFields::~FormFields() = default;

FormPart::FormPart(FormFields& form) : form_(form) { form_.parts_.append(this); }

// Takes the part out of the list that AnyChangesInsertModeOnly walks, so no dead pointer stays
// there. It reaches into the form, which therefore has to outlive its parts.
FormPart::~FormPart() { form_.parts_.removeOne(this); }

void FormPart::Edited() { form_.followChanges(); }

bool FormPart::MayChange() const { return form_.MayChange(); }

// --- Declaring

QWidget& FormFields::fieldArea() const { return *layout_->content; }

QWidget* FormFields::fieldParent() { return layout_->grid().parentWidget(); }

void FormFields::add(TQORPanel& control, const char* name, const char* caption, const char* column) {
    control.setObjectName(QString::fromLatin1(name));
    control.A_QORTable = table_;
    control.A_QORTColumn = QString::fromLatin1(column);
    control.SetOwner(*this);
    control.SetLabel(QString::fromUtf8(caption));
    layout_->grid().add(&control);
    // Ends a row of buttons: a button declared after this field begins a new one.
    layout_->buttons = nullptr;
    fields_.append(&control);
    QObject::connect(&control, &TQORPanel::changed, layout_->content, [this, &control] {
        if (control.HasValue()) control.markMissing(false);
        followChanges();
    });
}

void FormFields::addWidget(QWidget* widget, const char* name) {
    widget->setObjectName(QString::fromLatin1(name));
    if (qobject_cast<QPushButton*>(widget)) {
        if (!layout_->buttons) {
            layout_->buttons = new ButtonRow(layout_->content);
            layout_->grid().add(layout_->buttons);
        }
        layout_->buttons->add(widget);
        return;
    }
    layout_->buttons = nullptr;
    layout_->grid().add(widget);
    if (qobject_cast<QListView*>(widget)) widget->ensurePolished(); // its rows keep the height that they are first measured with
    if (qobject_cast<QLabel*>(widget)) customizable(widget);
}

void FormFields::customizable(QWidget* widget) {
    layout_->captioned.append(widget);
    // Hands over a function and not the name: while a constructor runs, typeid in FormName gives
    // the class under construction, not the finished form.
    watchLabel(widget, [this] { return FormName(); });
}

QGroupBox& FormFields::group(const char* title, const QStringList& heads) {
    auto* box = new QGroupBox(QString::fromUtf8(title).trimmed());
    box->setProperty("untitled", box->title().isEmpty());
    layout_->addGroup(box);
    // Built from the title as declared: "Ship To" becomes gbShipTo, and its head "Zip Code"
    // becomes gbShipToZipCode.
    box->setObjectName(QString("gb") + box->title().remove(u' '));
    customizable(box);
    for (const QString& text : heads) {
        auto* head = new QLabel(text);
        head->setObjectName(box->objectName() + QString(text).remove(u' '));
        head->setProperty("quiet", true);
        layout_->current->addHead(head);
        customizable(head);
    }
    return *box;
}

QWidget& FormFields::page(const char* title) {
    // The tabs are made with the first page and stand on the form's own page, below the groups
    // declared up to then.
    if (!layout_->tabs) {
        layout_->tabs = new QTabWidget(layout_->content);
        layout_->tabs->setObjectName("pages");
        layout_->pages.first()->add(layout_->tabs);
        layout_->tabs->tabBar()->installEventFilter(layout_.get());
        QObject::connect(layout_->tabs, &QTabWidget::currentChanged, layout_->tabs, [this] {
            const auto enter = [this] { enterPage(); };
            // Queued, so that the switch is complete before the focus moves. While the tabs aren't
            // visible, as when the first one is added to a form not yet shown, the focus stays
            // where it is.
            if (layout_->tabs->isVisible()) QMetaObject::invokeMethod(layout_->tabs, enter, Qt::QueuedConnection);
        });
    }
    auto* inside = new QWidget;
    auto* area = new FittingScrollArea(inside);
    layout_->tabs->addTab(area, QString::fromUtf8(title));
    layout_->addPage(inside).setContentsMargins(0, 10, 4, 20);
    // What is declared next belongs on the new page, so neither the old group nor the old row of
    // buttons may take it.
    layout_->current = nullptr;
    layout_->buttons = nullptr;
    // The scroll area is what the tab holds, and so what showPage and enablePage can find the tab
    // by.
    return *area;
}

// Typing goes on where one looks, unless something on the page has been chosen already.
void FormFields::enterPage() {
    const QWidget* page = layout_->tabs->currentWidget();
    if (std::exchange(layout_->walksTabs, false) || !page) return;
    if (QWidget* there = page->window()->focusWidget(); page->isAncestorOf(there)) {
        if (auto* line = qobject_cast<QLineEdit*>(there)) line->selectAll(); // typing replaces what it holds
        return;
    }
    for (TQORPanel* field : fields_)
        if (page->isAncestorOf(field) && field->isVisible() && field->takesTyping()) return field->FocusEdit();
}

void FormFields::showPage(const QWidget& page, bool visible) {
    layout_->tabs->setTabVisible(layout_->tabs->indexOf(const_cast<QWidget*>(&page)), visible);
}

void FormFields::enablePage(const QWidget& page, bool enabled) {
    layout_->tabs->setTabEnabled(layout_->tabs->indexOf(const_cast<QWidget*>(&page)), enabled);
}

bool FormFields::hasPages() const { return layout_->tabs; }

bool FormFields::arranged() const { return layout_->arranged; }

void FormFields::removePage(QWidget& page) {
    // The lists forget what stands on the page before it is deleted: this has to ask living
    // widgets for their parents, and current may be a grid on that page.
    const auto inside = [&page](const QWidget* widget) { return page.isAncestorOf(widget); };
    fields_.removeIf(inside);
    layout_->captioned.removeIf(inside);
    layout_->pages.removeIf([&](const FieldPage* one) { return inside(one->parentWidget()); });
    layout_->current = nullptr;
    layout_->buttons = nullptr;
    delete &page;
}

void FormFields::openPage(const QString& caption) {
    for (int page = 0; layout_->tabs && page < layout_->tabs->count(); ++page)
        if (layout_->tabs->isTabVisible(page) && layout_->tabs->tabText(page).compare(caption, Qt::CaseInsensitive) == 0)
            layout_->tabs->setCurrentIndex(page);
}

QStringList FormFields::FirstQuestions() const {
    QStringList questions;
    for (const TQORPanel* field : fields_) {
        questions.append(LengthsQuestion(field->A_QORTable));
        if (const auto* combo = qobject_cast<const TQORCombo*>(field)) questions.append(combo->ListQuestion());
    }
    return questions;
}

void FormFields::arrange() {
    // Labels come before the pages are arranged and aligned, so that those work with the captions
    // that will be seen.
    if (LabelList().Count() || LabelList().Assigning()) applyLabels();
    for (TQORPanel* field : fields_) {
        // Zero, for a length or a limit, leaves the field as it is.
        if (const int length = TextLength(field->A_QORTable, field->A_QORTColumn)) field->SetColumnLength(length);
        if (const double limit = NumberLimit(field->A_QORTable, field->A_QORTColumn)) field->SetColumnLimit(limit);
    }
    for (FieldPage* page : layout_->pages) page->arrange();
    layout_->align();
    // The connection is made the first time only; otherwise one change of the labels would apply
    // them once for every call of arrange.
    if (std::exchange(layout_->arranged, true)) return;
    QObject::connect(&LabelList(), &TQORCustomLabelList::changed, layout_->content, [this] { applyLabels(); });
}

void FormFields::putSideBySide(int excess) {
    // With tabs the first page is the form itself, which holds them, so only the pages inside
    // count. The highest less the excess is the room for each: 900 with an excess of 200 leaves
    // 700. It is measured before the captions fold, as the excess refers to the heights on entry.
    const QList<FieldPage*> pages = layout_->tabs ? layout_->pages.sliced(1) : layout_->pages;
    int highest = 0;
    for (const FieldPage* page : pages) highest = std::max(highest, page->sizeHint().height());
    for (TQORPanel* field : fields_) field->foldCaption();
    for (FieldPage* page : pages) page->setSideBySide(highest - excess);
    layout_->align();
    if (layout_->tabs) layout_->tabs->updateGeometry();
}

QPushButton& FormFields::button(const char* name, const char* caption, std::function<void()> onClick) {
    auto& made = widget(name, new QPushButton(QString::fromUtf8(caption)));
    made.setAutoDefault(false);
    QObject::connect(&made, &QPushButton::clicked, &made, handler(std::move(onClick)));
    return made;
}

QString FormFields::FormName() const {
    int status = 0;
    // __cxa_demangle allocates with malloc, so free has to release the name. From
    // "shop::TOrderForm" the part after the last :: is taken and a leading T dropped, which gives
    // OrderForm. When demangling fails the result is empty, and applyLabels then returns at once.
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, &status), std::free);
    const QString type = QString::fromLatin1(name.get()).section("::", -1);
    return type.startsWith(u'T') ? type.mid(1) : type;
}

void FormFields::showDesignedLabels() {
    for (TQORPanel* field : fields_) field->setOverride(nullptr);
    for (QWidget* widget : layout_->captioned) applyLabel(widget, {});
}

void FormFields::applyLabels() {
    const QString screen = FormName();
    if (screen.isEmpty()) return;
    for (TQORPanel* field : fields_) field->setOverride(LabelList().InstanceLabel(screen, field->objectName()));
    for (QWidget* widget : layout_->captioned) applyLabel(widget, screen);
}

TQORPanel* FormFields::fieldNamed(QStringView name) const {
    for (TQORPanel* field : fields_)
        if (field->objectName().compare(name, Qt::CaseInsensitive) == 0) return field;
    return nullptr;
}

void FormFields::setTable(const QString& table) {
    // Compares with the old table_, so that may change only afterwards. Fields that were given
    // another table keep it.
    for (TQORPanel* field : fields_)
        if (field->A_QORTable == table_) field->A_QORTable = table;
    table_ = table;
}

// --- The form as one record

QString FormFields::SelectStatement(const QString& table, const QString& where) const {
    // Ignores case, so a column bound twice is asked for once. Fields bound to Name, CITY and name
    // give "SELECT CITY,Name": sorted, and spelt as first met.
    const auto less = [](const QString& a, const QString& b) { return a.compare(b, Qt::CaseInsensitive) < 0; };
    std::set<QString, decltype(less)> columns(less);
    for (const TQORPanel* field : fields_)
        if (!field->A_QORTColumn.isEmpty() && field->A_QORTable.compare(table, Qt::CaseInsensitive) == 0)
            columns.insert(field->A_QORTColumn);
    if (columns.empty()) return {};
    const QString sql = QString("SELECT %1 FROM %2").arg(QStringList(columns.begin(), columns.end()).join(u','), table);
    return where.isEmpty() ? sql : sql + " WHERE " + where;
}

bool FormFields::GetFields(const QString& command) {
    const ResultSet rows = db1.Query(command);
    if (rows.isEmpty()) {
        LoadNothing();
        return false;
    }
    TQORxEditKey::Together([&] {
        for (TQORPanel* field : fields_) {
            // Only the first row is read. A field without a column, or whose column the query
            // didn't return, keeps the value it had.
            const int column = field->A_QORTColumn.isEmpty() ? -1 : rows.indexOf(field->A_QORTColumn);
            if (column >= 0) field->LoadStored(rows.value(0, column));
        }
    });
    return true;
}

void FormFields::LoadNothing() {
    for (TQORPanel* field : fields_) field->LoadNothing();
}

void FormFields::ClearFields() {
    for (TQORPanel* field : fields_) field->Clear();
}

void FormFields::ClearChanges() {
    for (TQORPanel* field : fields_) {
        field->ClearChange();
        field->SetDataValueChanged(false);
    }
    followChanges();
}

// Many fields may change at once; one look at them afterwards is enough.
void FormFields::followChanges() {
    // The first call queues a look and the others return until it has run: twenty fields changed
    // in one go cause one look. With the content as its context, it is dropped if that is
    // destroyed first.
    if (std::exchange(layout_->looksForChanges, true)) return;
    const auto look = [this] {
        // Taken back before looking, so that a change made within ShowChanged can queue another
        // look.
        layout_->looksForChanges = false;
        const bool any = AnythingTyped(); // what a page proposes is nothing to save it for
        // ShowChanged hears only of a different answer, not of each edit.
        if (std::exchange(layout_->changed, any) != any) ShowChanged(any);
    };
    QMetaObject::invokeMethod(layout_->content, look, Qt::QueuedConnection);
}

bool FormFields::AnyChanges() const { return AnyChangesInsertModeOnly() || std::any_of(fields_.begin(), fields_.end(), missing); }

// A field that isn't saved doesn't count, whatever is typed into it.
static bool changed(const TQORPanel* field) { return field->A_IncludeWhenSave && field->GetDataValueChanged(); }

bool FormFields::AnyChangesInsertModeOnly() const {
    return std::ranges::any_of(fields_, changed) || std::ranges::any_of(parts_, &FormPart::Changed);
}

bool FormFields::AnythingTyped() const {
    const auto typed = [](const TQORPanel* field) { return changed(field) && !field->IsProposal(); };
    return std::ranges::any_of(fields_, typed) || std::ranges::any_of(parts_, &FormPart::Changed);
}

bool FormFields::InvalidField() const {
    bool invalid = false;
    // A copy, to which the fields inside date ranges are added. A range that has just corrected
    // itself makes the form invalid as well, whatever its fields say.
    QList<TQORPanel*> all = fields_;
    for (const TDateRange* range : fieldArea().findChildren<TDateRange*>()) {
        all += range->findChildren<TQORPanel*>();
        invalid = invalid || range->JustCorrected();
    }
    // Goes on after the first one: leave is called on each field that isn't acceptable, and the
    // form is invalid where that returns false too.
    for (TQORPanel* field : std::as_const(all))
        if (!field->Acceptable() && !field->leave()) invalid = true;
    return invalid;
}

bool FormFields::MissingRequired() {
    TQORPanel* named = nullptr; // the last one; all are marked
    for (TQORPanel* field : fields_) {
        const bool empty = missing(field);
        // Also takes the mark off where nothing is missing, so none lingers from an earlier call.
        field->markMissing(empty);
        if (empty) named = field;
    }
    if (!named) return false;
    inform(named->MissingDataMessage(), "A Required Field is Missing");
    named->FocusEdit();
    return true;
}
