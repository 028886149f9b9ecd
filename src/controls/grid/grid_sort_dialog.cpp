/*
 * Lets the user pick up to three sort fields with a direction each and turns the choice into text
 * such as "3 DESC,1". The numbers are places in the layout's columns, counted from 1. The
 * constructor reads such a text into three keys, changed() and enable() keep the keys consistent
 * while the user edits, and order() writes the text again. The keys fill from the front: one
 * behind an empty key is emptied and disabled.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/form/field_dialog.h"
#include "controls/grid/grid_dialogs.h"
#include "controls/grid/grid_layout.h"
#include "core/text.h"

#include <QLabel>

static constexpr QLatin1String notDisplayed(" --- not displayed");
static const char* const hints[] = {"First sort field", "Optional second sort field", "Optional third sort field"};

namespace {

class SortDialog : public FieldDialog {
public:
    // Fields are created by the initialiser of keys_, which has run before this body starts.
    SortDialog(QWidget* parent, const GridLayout& layout, const QString& order)
        : FieldDialog(parent, "frmSortGrid", "Advanced Sort"), layout_(layout) {
        QStringList captions;
        // Captions are the only link between a combo and its column, so a caption that occurs
        // twice is offered once.
        for (const GridColumn& one : layout.columns)
            if (one.isSortable() && !captions.contains(shown(one))) captions.append(shown(one));
        // With "2 DESC,5" the first key gets the column at index 1, descending, the second the one
        // at index 4, ascending. value() gives an empty string past the end, so the third stays
        // empty.
        const QStringList entries = order.split(u',', Qt::SkipEmptyParts);
        for (int i = 0; i < 3; ++i) {
            keys_[i].column.SetItems(captions);
            keys_[i].column.setToolTip(QLatin1String(hints[i]));
            const int number = QORStrToInt(entries.value(i));
            if (number > 0) keys_[i].column.Load(shown(layout.columns.value(number - 1)));
            keys_[i].setDescending(entries.value(i).endsWith(" DESC"));
            // Connected after this key was loaded, so its own loading doesn't run changed().
            keys_[i].column.OnChange([this, i] { changed(i); });
        }
        keys_[0].column.SetRequired(true);
        for (int i : {1, 2}) { // emptying the second empties the third as well
            keys_[i].column.SetJump([this, i] {
                keys_[i].column.FocusEdit();
                keys_[i].column.ClearItemIndex();
            });
            keys_[i].column.SetJumpLook("clear", i == 1 ? "Sort by the first field only" : "Sort by the first and second fields only");
        }
        if (keys_[0].column.GetEditText().isEmpty()) keys_[0].column.SetItemIndex(0);
        // Needed once after loading, to bring the enabled state in line with what was loaded.
        enable();
        button("&OK", [this] { accept(); });
        button("&Cancel", [this] { reject(); });
    }

    QString order() const {
        QStringList entries;
        for (const Key& key : keys_) {
            // Where several columns show the same text, the first one stands for it, as in the
            // list of captions. A key whose text matches no column is left out.
            const auto chosen = std::find_if(layout_.columns.begin(), layout_.columns.end(),
                                             [&](const GridColumn& one) { return shown(one) == key.column.GetEditText(); });
            if (chosen == layout_.columns.end()) continue;
            // Index 2 with "Descending" chosen gives "3 DESC"; ascending has no suffix.
            entries.append(QString::number(chosen - layout_.columns.begin() + 1) + (key.descending.GetChecked() ? " DESC" : QString()));
        }
        return entries.join(u',');
    }

private:
    // The suffix also tells a hidden column from a visible one with the same heading.
    static QString shown(const GridColumn& column) { return column.isHidden() ? column.heading() + notDisplayed : column.heading(); }

    // Holds references only, so a copy of a key still means the same widgets.
    struct Key {
        TQORCombo& column;
        TQORRadioButton& ascending;
        TQORRadioButton& descending;
        QLabel& error;

        // Sets both buttons and raises no event for either.
        void setDescending(bool on) {
            ascending.SetStateWithNoEvent(!on);
            descending.SetStateWithNoEvent(on);
        }
        // Leaves the error label alone, so changed() can empty a key and then say why.
        void clear() {
            column.ClearItemIndex();
            setDescending(false);
        }
    };

    Key key(const char* column, const char* caption, const char* up, const char* down, const char* group) {
        TQORCombo& combo = field<TQORCombo>(column, caption).wide();
        TQORRadioButton& ascending = field<TQORRadioButton>(up, "Ascending", group).left();
        TQORRadioButton& descending = field<TQORRadioButton>(down, "Descending", group).right();
        auto& error = widget("", new QLabel);
        error.hide();
        return {combo, ascending, descending, error};
    }

    // A column can be named once; of two fields that name the same one, the less important is emptied.
    void changed(int index) {
        // Emptying a combo below may report a change of its own; the flag keeps that from starting
        // a second round.
        if (settling_) return;
        settling_ = true;
        for (Key& key : keys_) key.error.hide();
        const QString text = keys_[index].column.GetEditText();
        // A newly chosen field starts ascending, whatever the former one had.
        keys_[index].setDescending(false);
        for (int other = 0; !text.isEmpty() && other < 3; ++other) {
            if (other == index || keys_[other].column.GetEditText() != text) continue;
            // The higher index loses. If the first key takes what the second shows, max(0, 1)
            // empties the second, and enable() then empties the third behind it. If the third
            // takes what the first shows, the third itself is emptied.
            Key& loser = keys_[std::max(index, other)];
            loser.clear();
            loser.error.setText(QString("\"%1\" is already being used").arg(text));
            loser.error.show();
            break;
        }
        enable();
        settling_ = false;
    }

    // Walks from the front with "before" telling whether all keys so far are filled. With only the
    // first filled, the second combo is enabled but its buttons are not, and the third key is
    // cleared and disabled.
    void enable() {
        bool before = true;
        for (Key& key : keys_) {
            if (!before) key.clear();
            key.column.SetEn(before);
            before = before && !key.column.GetEditText().isEmpty();
            key.ascending.SetEn(before);
            key.descending.SetEn(before);
        }
    }

    // Not a copy: the layout has to outlive the dialog.
    const GridLayout& layout_;
    Key keys_[3] = {key("pdcbSort1", "Sort By", "pdrbAscending1", "pdrbDescending1", "1"),
                    key("pdcbSort2", "Then By", "pdrbAscending2", "pdrbDescending2", "2"),
                    key("pdcbSort3", "Then By", "pdrbAscending3", "pdrbDescending3", "3")};
    bool settling_ = false;
};

} // namespace

// Runs modally; cancelling gives an empty string, not the current order.
QString askSortOrder(QWidget* parent, const GridLayout& layout, const QString& current) {
    SortDialog dialog(parent, layout, current);
    return dialog.exec() == QDialog::Accepted ? dialog.order() : QString();
}
