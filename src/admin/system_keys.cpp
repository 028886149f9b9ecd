/*
 * Shows the rows of QORSysConfig as a tree, with a search and the details of one key beside it,
 * and lets the value be changed. Selecting an item runs show(), which reads the key afresh. edit()
 * starts a state in which tree, search and closing are blocked, and save() checks the text, stores
 * it and ends that state through show(). allow() derives what can be used from key_, generated_
 * and editing_, so it has to run after they change. The items also carry descriptions and values
 * in small letters for the search, and save() keeps the value there up to date.
 */
#include "controls/colours.h"
#include "controls/fields/check_box.h"
#include "controls/fields/memo.h"
#include "controls/fields/text_edit.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/constants.h"
#include "core/handler.h"
#include "database/configuration.h"
#include "screens/forms/modal_screen.h"
#include "screens/forms/scroll_form.h"
#include "screens/records/record_changes.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QColorDialog>
#include <QCryptographicHash>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QPushButton>
#include <QRegularExpression>
#include <QTreeWidget>
#include <QTreeWidgetItemIterator>
#include <QUuid>

namespace {

// Has no alpha byte, which doesn't matter: a QColor made from a QRgb ignores it and is opaque.
constexpr QRgb hoverLabelColour = 0x4a1486; // as the program comes

// Hashes the capital text of a fresh UUID, braces included, and encodes the 32 hex digits of the
// MD5 as text, not its 16 bytes. The result is thus 44 characters long and ends in "=". The
// capitals must come before toBase64(), whose output depends on case.
QString newToken() {
    const QByteArray id = QUuid::createUuid().toString(QUuid::WithBraces).toUpper().toLatin1();
    return QString::fromLatin1(QCryptographicHash::hash(id, QCryptographicHash::Md5).toHex().toUpper().toBase64());
}

// What a key of that type stores for a typed text, or why it can't be stored.
struct Checked {
    // An empty refusal means that the text is accepted. The value can't tell, because it may
    // rightly be empty, as for a String key.
    QString value, refusal;
};
Checked checkedValue(const QString& key, const QString& type, const QString& text) {
    // The program knows these words and no others.
    static const QMap<QString, QStringList> words{
        {QLatin1String(Key::LoginMode.key), {"SQL", "TRUSTED", "MIXED", "ENCRYPTED"}},
        {QLatin1String(Key::PayrollType.key), {"NONE", "ADP", "QUEL", "DYN-QUEL", "LINTOR"}},
        {QLatin1String(Key::RateBasis.key), {"MARKUP", "MARGIN"}},
        {QLatin1String(Key::RebuildFullTextIndexes.key), {"0", "1", "2"}},
    };
    // A key with a list of words is decided here and never gets to the check of its type. Words
    // are found in any spelling and stored in capitals: "adp" becomes ADP.
    if (const QStringList known = words.value(key); !known.isEmpty()) {
        if (known.contains(text, Qt::CaseInsensitive)) return {text.toUpper(), {}};
        return {{}, QString("This key can't be \"%1\".\r\n\r\nMust be one of: %2").arg(text, known.join(", "))};
    }
    // The first takes digits with an optional sign, or hex digits after $ or 0x: "-12" and "$1F"
    // pass, "1,000" and "1.5" don't. The second also takes "12.", ".5" and "1e3". Neither takes an
    // empty text.
    static const QRegularExpression whole("^[+-]?(\\d+|(\\$|0[xX])[0-9a-fA-F]+)$"), amount("^[+-]?(\\d+\\.?\\d*|\\.\\d+)([eE][+-]?\\d+)?$");
    // A build that this client isn't within would keep everybody out, and nobody could take it back.
    const bool isMinimum = key == QLatin1String(Key::BuildMin.key);
    // The first two characters must be those of this build, and the rest is compared as text,
    // character by character. With a build "12.5" a minimum of "12.6" is refused and "12.4"
    // passes; for the maximum it is the other way round. The build itself passes as either.
    if (const QString own = gCalvaneBuild;
        (isMinimum || key == QLatin1String(Key::BuildMax.key)) && (text.left(2) != own.left(2) || (isMinimum ? text > own : text < own)))
        return {{}, QString("With \"%1\" nobody could log in with this build, %2, to change it again.").arg(text, own)};
    // Only the first letter of the type counts, and a key without a type is refused like one of an
    // unknown type.
    switch (type.isEmpty() ? 0 : type[0].unicode()) {
    case 'S': return {text, {}};
    case 'I':
        if (whole.match(text).hasMatch()) return {text, {}};
        return {{}, "Not a valid integer value.\r\n\r\nMust be a whole number without commas, decimal \r\npoints, dollar signs, etc."};
    case 'Y':
        // The first letter decides, so "y" and "yep" are both stored as Yes.
        if (text.startsWith(u'y', Qt::CaseInsensitive)) return {"Yes", {}};
        if (text.startsWith(u'n', Qt::CaseInsensitive)) return {"No", {}};
        return {{}, "Not a valid Yes or No value.\r\n\r\nMust be either Yes or No.\r\n"};
    case 'M':
        if (amount.match(text).hasMatch()) return {text, {}};
        return {{}, "Invalid data in Value"};
    default: return {{}, "The type of this key is unknown."};
    }
}

// What the office has configured, as a tree of keys. They come with the database: only their values change here.
class TfrmConfigKeys : public TBaseScrollForm {
public:
    TfrmConfigKeys() : TBaseScrollForm("UT01") {
        setWindowTitle("Manage System Keys");
        resize(1000, 620);
    }

private:
    QTreeWidget& keys_ = *new QTreeWidget;

    QLabel& lblTitle = heading("Manage System Keys");
    QGroupBox& searchGroup = group("Search");
    // Any change to what is searched for forgets the position, and find() then starts from an end
    // of the tree.
    TQORxEdit& pdedSearch =
        field<TQORxEdit>("pdedSearch", "Search").wide().onEnterKey([this] { find(1, true); }).onChange([this] { from_ = nullptr; });
    TQORCheckbox& inDescription = field<TQORCheckbox>("inDescription", "Also search description").onChange([this] { from_ = nullptr; });
    TQORCheckbox& inValue = field<TQORCheckbox>("inValue", "Also search value").onChange([this] { from_ = nullptr; });
    QPushButton& btnSearch = button("btnSearch", "Search", [this] { find(1, true); });
    QPushButton& btnNext = button("btnNext", "&Next", [this] { find(1); });
    QPushButton& btnPrevious = button("btnPrevious", "&Previous", [this] { find(-1); });
    QLabel& lblNotFound = widget("lblNotFound", new QLabel("Not Found"));

    QGroupBox& keyGroup = group("Key");
    TQORxEdit& edKey = field<TQORxEdit>("edKey", "Key").readOnly().wide();
    TQORxMemo& edDescription = field<TQORxMemo>("edDescription", "Description").readOnly().lines(3);
    TQORxEdit& edType = field<TQORxEdit>("edType", "Type").readOnly().left();
    TQORxEdit& Value = field<TQORxEdit>("Value", "Value").wide().onEnterKey([this] { save(Value.GetEditText()); });
    QLabel& sample = widget("sample", new QLabel);
    QLabel& lblWarning = widget("lblWarning", new QLabel("Check with Calvane before modifying this value"));

    QAction *save_ = nullptr, *cancel_ = nullptr, *edit_ = nullptr, *generate_ = nullptr, *colour_ = nullptr, *clear_ = nullptr;
    QTreeWidgetItem* from_ = nullptr; // where the next step of the search begins
    QString key_;                     // that is shown
    QString type_;
    // generated_ belongs to the key shown: its value is made or cleared, not typed. editing_ lasts
    // from edit() to the next show().
    bool generated_ = false, editing_ = false;

    // ValueOf stays unset for secret keys, which both the search and save() rely on.
    enum Data { KeyOf = Qt::UserRole, DescriptionOf, ValueOf };

    // The name of the key decides, not its type, and capitals matter.
    bool isColour() const { return key_.contains("FormColor") || key_.endsWith("Color"); }
    bool isHoverLabel() const { return key_.contains("HoverLabelColor"); }

    void FormCreate() override {
        keys_.setObjectName("KeyView");
        keys_.setHeaderHidden(true);
        keys_.setUniformRowHeights(true);
        keys_.setMinimumWidth(320);
        keys_.setMaximumWidth(440); // the rest shows long keys and values
        placeBeside(keys_);
        connect(&keys_, &QTreeWidget::currentItemChanged, this, handler([this] { show(); }));
        connect(&keys_, &QTreeWidget::itemDoubleClicked, this, handler([this] { edit(); }));
        lblNotFound.hide();
        setHouseMark(&lblWarning, "warning", true);
        sample.setFixedHeight(24);
        sample.setAutoFillBackground(true);

        save_ = menu().addItem("Save", [this] { save(Value.GetEditText()); });
        // Cancelling is nothing but showing again: show() ends the editing and loads the stored
        // value over the typed one.
        cancel_ = menu().addItem("Cancel", [this] { show(); });
        menu().addGap();
        edit_ = menu().addItem("Edit Key", [this] { edit(); });
        // Saves at once, either a new token or, if there is a value, an empty one. Replacing a
        // token therefore takes two rounds of editing, the first to clear it and the second to
        // generate.
        generate_ = menu().addItem("Generate Key", [this] { save(Value.GetEditText().isEmpty() ? newToken() : QString()); });
        colour_ = menu().addItem("Edit Color", [this] { chooseColour(); });
        // The invalid QColor becomes an empty text in setColour(). Nothing is stored until Save.
        clear_ = menu().addItem("Clear", [this] { setColour(isHoverLabel() ? QColor(hoverLabelColour) : QColor()); });
        colour_->setToolTip("Change the color");
        clear_->setToolTip("Reset the color");
    }

    void FormShow() override {
        const WaitCursor wait;
        load();
        show();
        pdedSearch.FocusEdit();
    }

    // --- The tree

    void load() {
        // Keeps currentItemChanged quiet while the tree is filled, so that no show() runs in
        // between. FormShow calls it once afterwards.
        const QSignalBlocker quiet(&keys_);
        const ResultSet rows = db1.Query("SELECT ConfigKey, Description, ValueString, IsSecret FROM QORSysConfig ORDER BY ConfigKey");
        for (int row = 0; row < rows.rowCount(); ++row) {
            const QString key = rows.value(row, 0);
            QStringList path = key.split(u'\\');
            // The tree is five levels deep. Of a longer key such as A\B\C\D\E\F the items A to E
            // are made, but the key itself is attached to none of them and can't be edited here.
            const bool whole = path.size() <= 5;
            QTreeWidgetItem* item = keys_.invisibleRootItem();
            for (const QString& text : path.mid(0, 5)) item = childOf(*item, text);
            if (!whole) continue;
            item->setData(0, KeyOf, key);
            item->setData(0, DescriptionOf, rows.value(row, 1).toLower());
            // A secret value never gets into the tree, so a search can't reveal which key holds
            // it.
            if (rows.value(row, 3) != "1") item->setData(0, ValueOf, rows.value(row, 2).toLower());
        }
        // Only now, because childOf() looks at nothing but the last child and needs the order of
        // the query while the tree grows.
        keys_.sortItems(0, Qt::AscendingOrder);
    }

    // Keys come in their order, so that only the last one can be the same. Only the first part is found in any spelling.
    QTreeWidgetItem* childOf(QTreeWidgetItem& parent, const QString& text) {
        QTreeWidgetItem* last = parent.childCount() ? parent.child(parent.childCount() - 1) : nullptr;
        // An item at the top has no parent() either, so the comparison with the invisible root is
        // what tells the first part of a key from the second.
        const auto letters = parent.parent() || &parent != keys_.invisibleRootItem() ? Qt::CaseSensitive : Qt::CaseInsensitive;
        if (last && last->text(0).compare(text, letters) == 0) return last;
        return new QTreeWidgetItem(&parent, {text});
    }

    // Of a group there is nothing to show, nor of a key that others continue.
    static QString keyOf(const QTreeWidgetItem* item) {
        // An empty result also stands for no item at all, and callers take it as "nothing to
        // show".
        return item && item->parent() && item->childCount() == 0 ? item->data(0, KeyOf).toString() : QString();
    }

    // --- The key

    void show() {
        editing_ = false;
        // Next and Previous go on from whatever item was selected, by hand or by the search.
        from_ = keys_.currentItem();
        key_ = keyOf(from_);
        const ResultSet row =
            key_.isEmpty() ? ResultSet()
                           : db1.QueryWith("SELECT ConfigKey, Description, DataType, ValueString, IsQOROnly, IsGenerateKey, IsSecret "
                                           "FROM QORSysConfig WHERE ConfigKey = ?",
                                           {key_});
        // With key_ empty the fields load empty, and allow() disables Edit Key.
        if (row.isEmpty()) key_.clear(); // deleted meanwhile
        const auto text = [&row](int column) { return row.isEmpty() ? QString() : row.value(0, column); };
        const auto is = [&text](int column) { return text(column) == QString("1"); };
        static const QMap<QString, QString> types{{"Y", "Yes/No"}, {"S", "String"}, {"I", "Integer"}, {"M", "Money"}};
        type_ = text(2).toUpper();
        edKey.Load(text(0));
        edDescription.Load(text(1));
        edType.Load(types.value(type_));
        // The field is masked before the opened value of a secret key goes into it.
        Value.SetPassword(is(6));
        Value.Load(is(6) ? OpenedSetting(db1, text(3)) : text(3));
        generated_ = is(5);
        lblWarning.setVisible(is(4) && types.contains(type_));
        showColour(colourFromKey(Value.GetEditText()));
        allow();
    }

    // Reads the text of Value for the caption of the generate item, so show() calls it after
    // loading. Generated keys and colours stay read-only even while editing, since their values
    // come from the menu.
    void allow() {
        keys_.setEnabled(!editing_);
        searchGroup.setEnabled(!editing_);
        Value.SetIsReadOnly(!editing_ || generated_ || isColour());
        menu().CloseMenu()->setEnabled(!editing_);
        edit_->setEnabled(!editing_ && !key_.isEmpty());
        save_->setVisible(!generated_);
        save_->setEnabled(editing_);
        cancel_->setEnabled(editing_);
        generate_->setVisible(generated_);
        generate_->setEnabled(editing_);
        generate_->setText(Value.GetEditText().isEmpty() ? "Generate Key" : "Clear Key");
        for (QAction* item : {colour_, clear_}) {
            item->setVisible(isColour());
            item->setEnabled(editing_);
        }
    }

    void edit() {
        // Double-click and F9 also lead here, and the state of the menu item already says whether
        // there is a key to edit.
        if (!edit_->isEnabled()) return;
        editing_ = true;
        allow();
        Value.FocusEdit();
    }

    void save(const QString& text) {
        // Enter in the Value field calls this even when nothing is being edited.
        if (!editing_) return;
        QString value = text.trimmed();
        // The word NULL in any spelling stands for an empty value, which then still has to pass
        // the check: a String key takes it, an Integer key doesn't.
        if (value.compare("NULL", Qt::CaseInsensitive) == 0) value.clear();
        if (!generated_) {
            const Checked checked = checkedValue(key_, type_, value);
            // editing_ stays set after a refusal, so the text can be corrected or cancelled.
            if (!checked.refusal.isEmpty()) return Value.Reject(checked.refusal);
            value = checked.value;
        }
        StoreSetting(key_, value);
        recordChanges.Tell("QORSysConfig", key_, this);
        // from_ is still the item of key_, because tree and search are disabled while editing. An
        // unset ValueOf marks a secret key and is left unset.
        if (from_->data(0, ValueOf).isValid()) from_->setData(0, ValueOf, value.toLower());
        show();
        keys_.setFocus();
    }

    // --- Colours

    void showColour(const QColor& colour) {
        sample.setVisible(isColour());
        // Starts from the palette of the form, so without a valid colour the sample has the form's
        // own background instead of the colour of the key before.
        QPalette palette = this->palette();
        if (colour.isValid()) palette.setColor(QPalette::Window, colour);
        sample.setPalette(palette);
    }

    void setColour(const QColor& colour) {
        Value.SetEditText(colour.isValid() ? colourToKey(colour) : QString());
        showColour(colour);
    }

    void chooseColour() {
        const QColor now = colourFromKey(Value.GetEditText());
        QColorDialog::setCustomColor(0, now);
        // Offers the original colour in the second custom slot, unless the first slot already
        // holds it as the current one.
        if (isHoverLabel() && now != QColor(hoverLabelColour)) QColorDialog::setCustomColor(1, QColor(hoverLabelColour));
        // A cancelled dialog returns an invalid colour, and the value stays as it was.
        if (const QColor chosen = QColorDialog::getColor(now, this); chosen.isValid()) setColour(chosen);
    }

    // --- Searching

    static bool contains(const QTreeWidgetItem& item, Data where, const QString& text) {
        // The text must be in small letters, as load() and save() store them, because this
        // comparison is exact.
        return !keyOf(&item).isEmpty() && item.data(0, where).toString().contains(text);
    }

    // Goes through a flat list of the tree, forwards with step 1 and backwards with -1, and
    // doesn't wrap around at the end. A new search starts just outside the list, at -1 or at its
    // size, so that the first step lands on the first or last item; otherwise from_ itself is
    // skipped.
    void find(int step, bool anew = false) {
        lblNotFound.hide();
        const QString text = pdedSearch.GetEditText().toLower();
        if (text.isEmpty()) return pdedSearch.FocusEdit();
        QList<QTreeWidgetItem*> all;
        // The iterator also visits items in collapsed branches, each parent before its children.
        for (QTreeWidgetItemIterator item(&keys_); *item; ++item) all.append(*item);
        const qsizetype from = anew || !from_ ? (step > 0 ? -1 : all.size()) : all.indexOf(from_);
        for (qsizetype i = from + step; i >= 0 && i < all.size(); i += step) {
            QTreeWidgetItem& item = *all[i];
            // The item's own text counts for groups too, description and value only for items that
            // have a key.
            if (!item.text(0).contains(text, Qt::CaseInsensitive) && !(inDescription.GetChecked() && contains(item, DescriptionOf, text)) &&
                !(inValue.GetChecked() && contains(item, ValueOf, text)))
                continue;
            keys_.setCurrentItem(&item);
            // show() sets this as well, but it doesn't run if the found item was already the
            // current one, and from_ may be null after a change of the search text.
            from_ = &item;
            item.setExpanded(true);
            return keys_.setFocus();
        }
        lblNotFound.show();
        // The next step then goes on from the selected item instead of starting at an end.
        from_ = keys_.currentItem();
        pdedSearch.FocusEdit();
    }

    bool FormKeyDown(QKeyEvent& key) override {
        if (key.key() == Qt::Key_F9) {
            editing_ ? save(Value.GetEditText()) : edit();
            return true;
        }
        // While editing, Escape gives up the change and isn't passed on to the base class.
        if (key.key() == Qt::Key_Escape && editing_) {
            show();
            return true;
        }
        QTreeWidgetItem* item = keys_.hasFocus() ? keys_.currentItem() : nullptr;
        if (item && key.key() == Qt::Key_Backspace) {
            // Goes up one level at a time, and from the top level to the search field.
            item->parent() ? keys_.setCurrentItem(item->parent()) : pdedSearch.FocusEdit();
            return true;
        }
        // Opens all levels below the item, but closes only the item itself.
        if (item && (key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter)) { // the whole branch
            if (item->isExpanded())
                item->setExpanded(false);
            else
                keys_.expandRecursively(keys_.currentIndex());
            return true;
        }
        return TBaseScrollForm::FormKeyDown(key);
    }

    bool FormCloseQuery() override {
        if (editing_) return false;
        // The keys include colours of the program, so these are read again when the screen closes.
        Visual.ReadColors();
        return true;
    }
};

} // namespace

void RegisterSystemKeys() { RegisterModalScreen<TfrmConfigKeys>("SYSTEMKEYS"); }
