#pragma once

#include <QString>
#include <QWidget>
#include <functional>
#include <optional>

class QKeyEvent;
class QLabel;
class QMenu;
class QToolButton;
struct LabelOverride;

// What a field asks the form that it stands in.
class FieldOwner {
public:
    virtual ~FieldOwner() = default;
    virtual QString FormName() const = 0; // by which the customer's captions are kept; empty: it keeps its own

    bool EnterMovesOn = false; // as Tab does: where figures are typed with one hand
};

// One field of a record: a caption, an edit and, where asked for, a lookup and a jump button. Screens, the form load
// and the record save know fields only by this class; each kind of edit derives from it.
//
// Keys are the same in every kind: F2 looks up, Esc brings back what was loaded, Enter does what leaving would do.
class TQORPanel : public QWidget {
    Q_OBJECT
    Q_PROPERTY(QString errorLabel MEMBER A_QORErrorLabel)

public:
    explicit TQORPanel(QWidget* parent = nullptr);

    // The value. Load remembers what it is given: "changed" means different from that.
    virtual void Load(const QString& value) = 0;       // as it came from the database
    virtual void LoadNothing() { Load({}); }           // there is no record: a default where the kind has one
    virtual QString GetEditText() const = 0;           // as shown, trimmed
    virtual void SetEditText(const QString& text) = 0; // as if typed
    virtual bool CheckChange() const = 0;
    virtual void ClearChange() = 0; // what is shown now counts as loaded
    virtual void Clear() { SetEditText({}); }
    void LoadStored(const QString& value) { // a record's, which a save replaces
        Load(value);
        A_QORStored = value;
    }
    // What somebody else has stored meanwhile counts as loaded, and what is typed here stays. Returns it as it would be shown.
    virtual QString LoadBeneath(const QString& value);
    virtual bool WritesValue() const { return true; }                  // false for the radio buttons that are off
    virtual bool HasValue() const { return !GetEditText().isEmpty(); } // for required fields
    virtual bool ValidDataValue() const { return true; }
    virtual QString InvalidDataMessage() const;
    virtual QString MissingDataMessage() const;

    bool GetDataValueChanged() const { return forcedChange_ || CheckChange(); }
    void SetDataValueChanged(bool changed) { forcedChange_ = changed; }
    void Propose(const QString& text); // what nobody has asked for: stored with the record, but nothing to lose
    bool IsProposal() const { return !proposal_.isEmpty() && GetEditText() == proposal_; }

    // As SQL: the literal for a statement, quoted once, or NULL. Param is the same for a procedure's parameter text:
    // without quotes around it, and empty for NULL.
    virtual QString GetSQLText() const;
    QString GetParamSQLText() const;
    virtual void SetColumnLength(int /*characters*/) {} // what the column takes, unless the screen wants less
    virtual void SetColumnLimit(double /*below*/) {}    // a number

    // Binding
    QString A_QORTable;
    QString A_QORTColumn;
    QString A_QORLookupTable;  // the code table or master table behind the value
    bool A_QORNumeric = false; // written without quotes
    bool A_IncludeWhenSave = true;
    bool A_QORSecret = false;            // travels as a parameter and reaches no log: social security numbers, passwords
    std::optional<QString> A_QORStored;  // what the column held when it was read: a save replaces nothing else
    TQORPanel* A_QORChosenFor = nullptr; // the field whose record this one belongs to: a save compares it, too

    // Where it stands in its group. The kit spreads fields over the columns itself unless a screen says more.
    enum Column { ColAuto, ColLeft, ColRight, ColBoth, ColBeside }; // beside: in the cell of the field before
    Column A_QORSColumn = ColAuto;

    // Look and state
    QString GetLabel() const;
    virtual void SetLabel(const QString& caption); // one that the customer's label group overrides stays overridden
    bool A_QORRequired() const { return required_; }
    virtual void SetRequired(bool required);
    bool IsReadOnly() const { return readOnly_ || frozen_; }
    virtual void SetIsReadOnly(bool readOnly);
    void SetEn(bool enabled);                      // enables or greys caption, edit and buttons; a read-only field stays as it is
    void SetFrozen(bool frozen);                   // the record can't be saved now: nobody types in vain
    void SetLookup(std::function<void()> handler); // F2, right click and the button
    void SetJump(std::function<void()> handler);   // opens the record that the value names
    void SetJumpLook(const char* icon, const QString& hint);
    void SetJumpAlwaysDisable(); // the value may be seen, its record may not
    void SetStatusMsg(const QString& text) { statusText_ = text; }
    QString StatusMsg() const { return statusText_.isEmpty() ? usualStatus() : statusText_; }
    void SetOnEnterKey(std::function<void()> handler) { onEnterKey_ = std::move(handler); } // instead of leaving
    void OnChange(std::function<void()> handler);
    void OnLeave(std::function<void()> handler);
    void SetRule(std::function<QString()> rule) { rule_ = std::move(rule); } // see Field::refuses
    bool Acceptable() const;                                                 // valid, and no rule is against it
    void FocusEdit();                   // shows the field, brings its page forward and gives it the focus
    void Reject(const QString& reason); // tells the user what is wrong with its value, and goes there
    bool leave();                       // what happens when the focus goes: false and a message when the value is refused

    void SetOwner(const FieldOwner& owner) { owner_ = &owner; }
    QString A_QORErrorLabel; // its name in messages when it has no caption
    bool A_QORMustBeVisible = false;

    QLabel* caption() const { return caption_; }
    QWidget* edit() const { return edit_; }
    bool takesTyping() const;                     // what is only picked from a list doesn't
    void markMissing(bool missing);               // in the check of required fields
    void setOverride(const LabelOverride* label); // the customer's own; null: as designed
    void setVisible(bool visible) override;       // a field that the customer has hidden stays hidden

    // The captions of a column end at the same place; the page tells each field where.
    int captionWidth() const;
    void foldCaption(); // a long one takes two lines from now on, where fields stand close to one another
    void setCaptionWidth(int width);
    bool captionFirst() const { return captionFirst_; } // else behind the edit, as with a check box
    virtual int editWidth() const { return 200; }       // that it asks for; fields in one cell share the room by it
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

Q_SIGNALS:
    void changed(); // by the user or by SetEditText, not by Load
    void entered();
    void left(); // the focus has gone and the value is valid

protected:
    void setEdit(QWidget* edit, bool captionFirst = true);
    void valueShown();                  // to be called when another value stands in the edit
    virtual void fillMenu(QMenu& menu); // of the right click
    virtual void lookupNow() {
        if (onLookup_) onLookup_();
    }
    virtual bool looksUp() const { return bool(onLookup_); }
    virtual bool menuOnRightClick() const { return !looksUp(); } // else it looks up
    virtual bool key(QKeyEvent&) { return false; }               // true: done
    virtual void restore() { SetEditText(loaded_); }             // Esc
    virtual bool escapeRestores() const { return true; }         // else it is the window's: a note is too long to lose
    virtual void enter() {}
    virtual void accept() {} // the valid value may be shown in its usual form
    virtual void tellLeft() { Q_EMIT left(); }
    virtual void refuse() {} // an invalid value: the last valid one may come back
    virtual void explainRefusal();
    virtual void jumpNow() { onJump_(); }
    virtual void showEnabled(bool enabled);
    virtual QString usualStatus() const { return {}; }
    virtual void placeEdit(const QRect& place);
    virtual int editHeight() const;
    virtual int fixedEditWidth() const { return 0; } // 0: all the room there is
    virtual void placeRest(const QRect&) {}          // what a fixed edit leaves behind the buttons

    bool eventFilter(QObject* object, QEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;

    QString loaded_; // what Load was given, in the form that the edit shows

private:
    bool answer(QEvent& event); // true: done
    bool answerKey(QKeyEvent& press);
    QToolButton* button(const char* icon, const QString& hint, std::function<void()> handler);
    void place();
    int captionHeight() const;
    void showStatus(const QString& text);
    bool mayChange() const { return enabled_ && !IsReadOnly(); }
    void rightClick(const QPoint& globalPosition);
    void showCaption();
    QString folded(const QString& text) const;
    void customize();

    QLabel* caption_;
    QWidget* edit_ = nullptr;
    QToolButton *lookupButton_ = nullptr, *jumpButton_ = nullptr;
    std::function<void()> onLookup_, onJump_, onEnterKey_;
    std::function<QString()> rule_;
    const FieldOwner* owner_ = nullptr;
    QString originalLabel_, label_, statusText_, proposal_;
    struct Design {
        bool required, readOnly;
    };
    std::optional<Design> design_; // what an override has changed
    bool hiddenByCustomer_ = false;
    int captionSpace_ = 0;
    bool foldsCaption_ = false, captionFirst_ = true, required_ = false, readOnly_ = false, frozen_ = false, enabled_ = true,
         forcedChange_ = false;
    bool jumpDisabled_ = false, refusing_ = false;
};

// Brings forward the pages and scroll areas that hide the widget and gives it the focus.
void SetControlFocus(QWidget* widget);
