#include "controls/fields/combo.h"

#include "controls/fields/row_lookup.h"
#include "controls/house_style.h"
#include "controls/text_widths.h"
#include "core/handler.h"
#include "core/shown_codes.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QCoreApplication>
#include <QKeyEvent>
#include <QScreen>
#include <QScrollBar>
#include <QStringListModel>
#include <QStylePainter>
#include <QWheelEvent>

// Shows the field's text even before its list is filled, or when the list doesn't hold it.
class ComboBox : public QComboBox {
public:
    explicit ComboBox(TQORCombo& field) : QComboBox(&field), field_(field) {
        setMaxVisibleItems(15);
        setFocusPolicy(Qt::StrongFocus);
    }

    int widthOf(const QString& text) const { return KnownWidth(font(), text) + 40; } // with the arrow
    QSize minimumSizeHint() const override {                                         // fields beside it leave this room where they can
        return {widthOf(field_.text_), house::rowHeight};
    }

protected:
    void paintEvent(QPaintEvent*) override {
        QStylePainter painter(this);
        QStyleOptionComboBox option;
        initStyleOption(&option);
        painter.drawComplexControl(QStyle::CC_ComboBox, option);
        const int room = style()->subControlRect(QStyle::CC_ComboBox, &option, QStyle::SC_ComboBoxEditField, this).width();
        option.currentText = fontMetrics().elidedText(field_.text_, Qt::ElideRight, room - 2);
        painter.drawControl(QStyle::CE_ComboBoxLabel, option);
    }

    void showPopup() override {
        runHandler([this] { field_.fillBox(); });
        field_.typed_.clear();
        int width = 0;
        for (int i = 0; i < count(); ++i) width = std::max(width, fontMetrics().horizontalAdvance(itemText(i)));
        width += 36 + (count() > maxVisibleItems() ? view()->verticalScrollBar()->sizeHint().width() : 0);
        view()->setMinimumWidth(std::clamp(width, this->width(), std::max(this->width(), screen()->size().width() / 3)));
        view()->installEventFilter(this); // before the list's own
        QComboBox::showPopup();
    }

    // Letters mark an item of the open list as they choose one of the closed. Tab takes what is marked, and goes on;
    // so does the window with a key like F9.
    bool eventFilter(QObject* object, QEvent* event) override {
        if (object != view() || event->type() != QEvent::KeyPress) return QComboBox::eventFilter(object, event);
        const auto* press = static_cast<QKeyEvent*>(event);
        if (const int index = field_.find(*press, view()->currentIndex().row()); index >= 0) {
            view()->setCurrentIndex(model()->index(index, 0));
            return true;
        }
        const int key = press->key();
        const bool isTab = key == Qt::Key_Tab || key == Qt::Key_Backtab;
        if (!isTab && (key < Qt::Key_F1 || key > Qt::Key_F12)) return false;
        QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier), command(QEvent::KeyPress, key, press->modifiers());
        QCoreApplication::sendEvent(view(), &enter);
        isTab ? void(focusNextPrevChild(key == Qt::Key_Tab)) : void(QCoreApplication::sendEvent(this, &command));
        return true;
    }

    bool event(QEvent* event) override {
        if (event->type() == QEvent::ToolTip) setToolTip(widthOf(field_.text_) > width() ? field_.text_ : QString());
        return QComboBox::event(event);
    }

    void wheelEvent(QWheelEvent* event) override { event->ignore(); } // it scrolls the page, not the value

    // Qt would make its list for it, which most never open. That comes with today's style by itself.
    void changeEvent(QEvent* event) override {
        const bool hasList = findChild<QFrame*>(QString(), Qt::FindDirectChildrenOnly);
        event->type() == QEvent::StyleChange && !hasList ? QWidget::changeEvent(event) : QComboBox::changeEvent(event);
    }

private:
    TQORCombo& field_;
};

TQORCombo::TQORCombo(QWidget* parent) : TQORPanel(parent), box_(new ComboBox(*this)) {
    setEdit(box_);
    connect(box_, &QComboBox::activated, this, [this](int index) { choose(index); });
}

// --- What it offers

void TQORCombo::SetCodes(const QString& table, TQORIOTable type) {
    A_QORLookupTable = lookup_.table = table.trimmed();
    lookup_.type = type;
    hasOwn_ = false;
}

void TQORCombo::SetKeyType(const QString& keyType) { lookup_.keyType = keyType.trimmed(); }

void TQORCombo::SetItems(const QStringList& items) {
    own_ = items;
    hasOwn_ = true;
}

void TQORCombo::AddItem(const QString& item, int index) {
    if (IndexOfCode(CodeOf(item)) >= 0) return;
    QStringList items = Items();
    items.insert(index < 0 ? items.size() : index, item.trimmed());
    SetItems(items);
}

void TQORCombo::FillCombo() {
    forgetLookups(lookup_.table);
    hasOwn_ = false;
}

void TQORCombo::FillComboCommand(const QString& sql) {
    SetItems(db1.Query(sql).texts());
    if (own_.isEmpty()) return;
    if (A_QORRequired())
        choose(0);
    else
        ClearItemIndex();
    ClearChange();
}

const QStringList& TQORCombo::Items() const { return hasOwn_ ? own_ : lookupItems(lookup_).texts; }

void TQORCombo::fillBox() {
    // The strings are shared with the list of the session, not copied; it is read again once a code was entered.
    const auto* model = qobject_cast<QStringListModel*>(box_->model());
    if (!model || model->stringList() != Items())
        box_->setModel(new QStringListModel(Items(), box_)); // the old one belonged to the box, too
    box_->setCurrentIndex(GetItemIndex());
}

// --- What is chosen

QString TQORCombo::codeAt(int index) const {
    if (!hasOwn_) return lookupItems(lookup_).codes.value(index);
    return lookup_.type == ioNone ? own_.value(index) : CodeOf(own_.value(index));
}

int TQORCombo::IndexOfCode(const QString& code) const {
    if (code.trimmed().isEmpty()) return -1;
    if (!hasOwn_) {
        const int index = lookupItems(lookup_).indexOfCode(code);
        if (index >= 0 || !A_QORNumeric) return index;
    }
    const QString wanted = CodeOf(code);
    for (int i = 0; i < Items().size(); ++i) {
        const QString other = codeAt(i);
        if (other.compare(wanted, Qt::CaseInsensitive) == 0 || (A_QORNumeric && QORStrToInt(other) == QORStrToInt(wanted))) return i;
    }
    return -1;
}

void TQORCombo::measure() {
    longest_ = hasOwn_ ? QString() : lookupItems(lookup_).longest;
    if (!hasOwn_) return;
    for (const QString& item : own_)
        if (item.size() > longest_.size()) longest_ = item;
}

int TQORCombo::editWidth() const { return longest_.isEmpty() ? 200 : std::clamp(box_->widthOf(longest_), 140, 280); }

void TQORCombo::showValue(const QString& code, const QString& text) {
    code_ = code;
    text_ = text;
    box_->setAccessibleDescription(text); // its list may not be filled yet
    if (box_->count()) box_->setCurrentIndex(box_->findText(text));
    box_->update();
    updateGeometry();
    valueShown();
}

void TQORCombo::Load(const QString& value) {
    const bool group = lookup_.type == ioNone && !lookup_.table.isEmpty();
    const QString code = group && value.trimmed().isEmpty() ? "DEFAULT" : value.trimmed();
    const int index = hasOwn_ ? IndexOfCode(code) : -1;
    if (!code.isEmpty()) measure(); // an empty one doesn't need its list yet
    if (index >= 0)
        showValue(codeAt(index), own_[index]);
    else
        showValue(code, hasOwn_ ? code : lookupText(lookup_, code)); // also one that is no longer offered
    ClearChange();
}

void TQORCombo::LoadNothing() {
    measure();
    showValue({}, {});
    SelectDefault();
    ClearChange();
}

int TQORCombo::defaultIndex() const {
    const int byTable = hasOwn_ ? -1 : lookupItems(lookup_).defaultIndex;
    return byTable < 0 && Items().size() == 1 ? 0 : byTable;
}

QString TQORCombo::DefaultItem() const { return Items().value(defaultIndex()); }

void TQORCombo::SelectDefault() {
    if (const int index = defaultIndex(); index >= 0) showValue(codeAt(index), Items()[index]);
}

void TQORCombo::SelectCode(const QString& code) {
    const int index = IndexOfCode(code);
    showValue(codeAt(index), Items().value(index));
    ClearChange();
}

void TQORCombo::choose(int index, bool evenRequired) {
    if (index < 0 && !AllowClear && !evenRequired) return;
    const QString text = Items().value(index);
    if (text == text_) return;
    const bool isFirst = !CheckChange();
    showValue(index < 0 ? QString() : codeAt(index), text);
    if (isFirst) filled_.Forget();
    filled_.Note([this] { Q_EMIT changed(); });
}

int TQORCombo::GetItemIndex() const { return text_.isEmpty() ? -1 : int(Items().indexOf(text_)); }

void TQORCombo::SetItemIndex(int index) { choose(index); }

void TQORCombo::SetEditText(const QString& text) {
    int index = -1;
    for (int i = 0; index < 0 && i < Items().size(); ++i)
        if (Items()[i].compare(text.trimmed(), Qt::CaseInsensitive) == 0) index = i;
    choose(index < 0 ? IndexOfCode(text) : index);
}

QString TQORCombo::Description() const { return SplitCode(text_).description; }

QString TQORCombo::GetSQLText() const {
    if (code_.isEmpty()) return "NULL";
    return A_QORNumeric ? code_ : QuotedStr(code_);
}

void TQORCombo::SetRequired(bool required) {
    TQORPanel::SetRequired(required);
    AllowClear = !required;
}

// --- Keys and mouse

void TQORCombo::restore() {
    filled_.TakeBack([this] {
        showValue(loadedCode_, loaded_);
        Q_EMIT changed();
    });
}

void TQORCombo::enter() {
    if (!hasOwn_) renewLookup(lookup_);
    typed_.clear();
}

// "03 - March" with "0", or by its name with "ma".
static bool begins(const QString& item, bool byName, const QString& typed) {
    const qsizetype dash = item.indexOf(" - ");
    return byName ? dash >= 0 && QStringView(item).mid(dash + 3).startsWith(typed, Qt::CaseInsensitive)
                  : item.startsWith(typed, Qt::CaseInsensitive);
}

// The item to choose by all that was typed since the field was entered, however slowly or fast; a letter that doesn't go
// on with it begins anew, and the same one again finds the next item. Codes come before names, and a whole one before
// those that begin with it.
int TQORCombo::find(const QKeyEvent& key, int current) {
    const QString letter = key.text().left(1);
    const bool plain = !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier));
    if (!plain || letter.isEmpty() || !letter[0].isPrint() || (letter == " " && typed_.isEmpty())) return -1;
    const int count = int(Items().size());
    for (const QString& wanted : {typed_ + letter, letter}) {
        if (const int whole = IndexOfCode(wanted); whole >= 0 && wanted != typed_) {
            typed_ = wanted;
            return whole;
        }
        for (const bool byName : {false, true})
            for (int i = 0, begin = wanted == letter ? current + 1 : std::max(current, 0); i < count; ++i) {
                const int index = (begin + i) % count;
                if (!begins(Items()[index], byName, wanted)) continue;
                typed_ = wanted;
                return index;
            }
    }
    return -1;
}

bool TQORCombo::key(QKeyEvent& event) {
    fillBox(); // the focus may have come with the window
    if (event.key() == Qt::Key_Delete || event.key() == Qt::Key_Backspace) {
        choose(-1);
        typed_.clear();
        return true;
    }
    const int index = find(event, GetItemIndex());
    if (index < 0) return false;
    choose(index);
    return true;
}

void TQORCombo::lookupNow() {
    if (TQORPanel::looksUp())
        TQORPanel::lookupNow();
    else
        LoadLookupSelection();
}

QString TQORCombo::usualStatus() const { return lookup_.table.isEmpty() ? "Choose from list" : "Choose from list - Press F2 for choices"; }

bool TQORCombo::eventFilter(QObject* object, QEvent* event) {
    // While the list is open, Enter and Esc are its own.
    if (event->type() == QEvent::KeyPress && box_->view()->isVisible()) return false;
    if (event->type() == QEvent::KeyPress) { // the box would keep the window's keys
        const auto* key = static_cast<QKeyEvent*>(event);
        if (key->key() == Qt::Key_F4 || (key->modifiers() & Qt::ControlModifier && !key->text().isEmpty())) {
            event->ignore();
            return true;
        }
    }
    return TQORPanel::eventFilter(object, event);
}

void TQORCombo::LoadLookupSelection() {
    const QString caption = QString("Lookup ") + QString(GetLabel()).remove(u':').remove(u'&');
    const std::optional<QString> picked = pickRow(this, {.caption = caption, .items = Items(), .current = text_, .mayClear = AllowClear});
    if (!picked) return;
    if (picked->isEmpty())
        choose(-1);
    else
        SetEditText(*picked);
    FocusEdit();
}
