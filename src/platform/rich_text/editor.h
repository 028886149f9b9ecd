#pragma once

#include <QWidget>

#include <functional>

class PageEdit;
class QAction;
class QComboBox;
class QFontComboBox;
class QTextCharFormat;
class QToolBar;

// A rich text on its sheet of paper, with a small tool bar.
class RichTextEditor : public QWidget {
    Q_OBJECT
public:
    explicit RichTextEditor(QWidget* parent = nullptr);

    void setContent(const QByteArray& rtf);
    QByteArray content() const; // as RTF
    bool isEmpty() const;       // without any text or picture
    bool isModified() const;
    void setPrintName(const QString& name) { printName_ = name; }

    PageEdit* page() const { return page_; }

private:
    void addActions();
    QAction* addAction(const char* icon, const QString& tip, const char* keys, void (RichTextEditor::*done)());
    QAction* addSwitch(const char* icon, const QString& tip, const char* keys, std::function<void(bool)> done);
    void showLooks();
    void change(const QTextCharFormat& format);
    void toggleList(bool numbers);
    void moveLeftEdge(int pixels);
    void chooseColor();
    void indent() { moveLeftEdge(24); }
    void outdent() { moveLeftEdge(-24); }
    void bullets() { toggleList(false); }
    void numbers() { toggleList(true); }
    void checkSpelling();
    void print();

    QToolBar* bar_;
    PageEdit* page_;
    QFontComboBox* font_;
    QComboBox* size_;
    QAction *bold_, *italic_, *underline_;
    QList<QAction*> aligned_;
    QString printName_;
};

// Edits a text in a window of its own; true when the user saved it. `title` names the window, `printName` the print
// job.
bool editRichText(QWidget* parent, const QString& title, const QString& printName, QByteArray& content);
