#pragma once

#include <QString>
#include <QWidget>
#include <functional>

class FormFields;
class QLabel;
class QToolButton;
class TQORDatabase;

// One field of a record: a caption, an edit and, where asked for, a lookup and a jump button. Screens, the form load
// and the record save know fields only by this class; each kind of edit derives from it.
class TQORPanel : public QWidget {
    Q_OBJECT

public:
    explicit TQORPanel(QWidget* parent = nullptr);
    ~TQORPanel() override;

    // The value. Load remembers what it is given: "changed" means different from that.
    virtual void Load(const QString& value) = 0;       // as it came from the database
    virtual void LoadNothing() { Load({}); }           // there is no record: a default where the kind has one
    virtual QString GetEditText() const = 0;           // as shown, trimmed
    virtual void SetEditText(const QString& text) = 0; // as if typed
    virtual QString GetSQLText() const;                // the literal for a statement, quoted once, or NULL
    virtual bool CheckChange() const = 0;
    virtual void ClearChange() = 0; // what is shown now counts as loaded
    virtual void Clear() = 0;
    virtual bool WritesValue() const { return true; } // false for the radio buttons that are off
    virtual bool HasValue() const { return !GetEditText().isEmpty(); } // for required fields
    virtual bool ValidDataValue() const { return true; }
    virtual QString InvalidDataMessage() const;

    bool GetDataValueChanged() const { return forcedChange_ || CheckChange(); }
    void SetDataValueChanged(bool changed) { forcedChange_ = changed; }

    // Binding
    QString A_QORTable;
    QString A_QORTColumn;
    QString A_QORLookupTable;  // the code table or master table behind the value
    bool A_QORNull = false;    // empty is stored as NULL
    bool A_QORNumeric = false; // written without quotes; empty is 0
    bool A_IncludeWhenSave = true;
    bool A_QORSecret = false; // travels as a parameter and reaches no log: social security numbers, passwords

    enum Column { ColLeft, ColRight, ColBoth };
    Column A_QORSColumn = ColLeft; // where it stands in its group

    // Look and state
    QString GetLabel() const;
    virtual void
    SetLabel(const QString& caption); // a caption that the customer's label group overrides stays overridden
    QString OriginalLabel() const { return originalLabel_; }
    bool A_QORRequired() const { return required_; }
    virtual void SetRequired(bool required);
    bool IsReadOnly() const { return readOnly_; }
    virtual void SetIsReadOnly(bool readOnly);
    virtual void SetEn(bool enabled);              // enables or greys caption, edit and buttons
    void SetLookup(std::function<void()> handler); // F2, right click and the button
    void SetJump(std::function<void()> handler);   // opens the record that the value names
    void SetStatusMsg(const QString& text) {
        statusText_ = text;
    } // what the status bar says while the field has the focus
    QString StatusMsg() const { return statusText_; }
    void FocusEdit(); // brings its page forward, too

    QString A_QORErrorLabel; // its name in messages when it has no caption
    bool A_QORMustBeVisible = false;

    QLabel* caption() const { return caption_; }
    QWidget* edit() const { return edit_; } // the widget that holds the text
    TQORDatabase& database() const;

Q_SIGNALS:
    void changed(); // by the user or by SetEditText, not by Load
    void entered();
    void left(); // the edit has lost the focus and its value is valid

protected:
    void setEdit(QWidget* edit);
    void lookupNow() const;

private:
    friend class FormFields;
    QLabel* caption_;
    QWidget* edit_ = nullptr;
    QToolButton* lookupButton_ = nullptr;
    QToolButton* jumpButton_ = nullptr;
    std::function<void()> onLookup_, onJump_;
    QString originalLabel_, statusText_;
    bool required_ = false, readOnly_ = false, forcedChange_ = false;
};
