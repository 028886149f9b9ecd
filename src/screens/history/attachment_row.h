#pragma once

#include "screens/history/entry_files.h"
#include "screens/history/titled_row.h"

class DocumentSession;
class QCheckBox;
class QLabel;
class QPushButton;

// The file of one entry, in one line: choose it, look at it, say whether it is a resume. It is stored with the entry.
class AttachmentRow : public TitledRow {
    Q_OBJECT

public:
    explicit AttachmentRow(QWidget* parent = nullptr);

    void Load(const EntryFile& file); // of a stored entry; one without a name has no file
    void AllowChanges(bool may);      // else it can be looked at
    void Attach(const QString& path, bool isResume);
    void Store(const QString& historyID); // what has changed; again, if the transaction fails
    bool Changed() const { return changed_; }
    bool IsEmpty() const { return file_.name.isEmpty(); }
    QString CopyTo(const QString& folder);   // for a mail: the path of the copy; empty without a file
    bool IsOpen() const { return session_; } // in its program

Q_SIGNALS:
    void changed();

protected:
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    void choose();
    const QByteArray& content();
    void open();
    void show();

    QPushButton *bAttach_, *bolekill_;
    QLabel* lblAFileName_;
    QCheckBox* cbIsResume_;
    EntryFile file_;
    QByteArray content_;
    bool read_ = true; // content_ holds the file
    bool changed_ = false;
    bool mayChange_ = true;
    DocumentSession* session_ = nullptr;
};
