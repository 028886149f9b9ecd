#pragma once

#include <QObject>
#include <functional>

class DocumentSession;
class QMenu;
class QPushButton;
class TQORGridSQL;

// What a list offers for the file that hangs on a history entry: to look at it, to change it, to save or delete it,
// or to add one. The list has the columns "History ID", "File Name" and "Attachment".
class EntryFileMenu : public QObject {
public:
    explicit EntryFileMenu(TQORGridSQL& entries);

    void Fill(QMenu& offers);
    void Open();           // a copy in its program. What is changed there goes back into the entry
    bool MayClose() const; // no file is open in its program; says so otherwise
    bool MaySee() const;   // that of the selected row

    std::function<void()> OnChange; // an entry has got or lost its file
    QPushButton& bolekill;          // "Release", while one is open; stands where the list wants it

private:
    void remove();
    void add(bool isResume);
    void saveAs();
    QString cell(const char* caption) const;

    TQORGridSQL& entries_;
    DocumentSession* session_ = nullptr;
};
