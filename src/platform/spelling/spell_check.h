#pragma once

#include <QString>
#include <QStringList>

#include <memory>

class Dictionary;
class QLineEdit;
class QPlainTextEdit;
class QTextEdit;
class SpellCheckedText;

// Walks through the text of a control word by word; for each unknown word the user gives the replacement. Text that only
// the program may change (a read-only edit) is corrected as well.
class TSpellCheck {
public:
    TSpellCheck();
    ~TSpellCheck();

    bool CompletedMessage = false;

    bool Active() const { return dictionary_ != nullptr; }
    void SetActive(bool active); // stays inactive when no dictionary is installed

    bool CheckWordSpelling(const QString& word, QStringList& suggestions) const;

    // The number of words changed.
    int CheckRichTextSpelling(QTextEdit& edit);
    int CheckMemoTextSpelling(QPlainTextEdit& memo);
    int CheckEditTextSpelling(QLineEdit& edit);

private:
    int check(SpellCheckedText& text);
    int walk(SpellCheckedText& text);

    std::unique_ptr<Dictionary> dictionary_;
};
