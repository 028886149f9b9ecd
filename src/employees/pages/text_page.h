#pragma once

#include "controls/form/form_part.h"
#include "controls/widgets/when_seen.h"

#include <QByteArray>
#include <optional>

class PageEdit;
class QAction;
class QMenu;
class QPushButton;

// A rich text about an employee on a page of his record. It is read when the page is looked at, and written in a
// window of its own, never on the page itself.
class TextPage : public FormPart {
public:
    // `subject` names the text ("Biography"), `whose` the employee for the printer.
    TextPage(FormFields& form, PageEdit& page, QString subject, std::function<QString()> whose);

    const QByteArray& Content();                          // RTF, or the plain text of a file; empty without words
    bool HasWords() const { return !content_.isEmpty(); } // once it has been looked at
    void Replace(const QByteArray& content);

    void Loaded(const QString& employee) override;
    bool Changed() const override { return changed_; }
    void Stored(bool) override {
        changed_ = false;
        stored_.reset(); // until it is read again
    }
    void SecurityChanged() override;

protected:
    virtual QByteArray Read() = 0;             // the text of employee()
    void RefuseIfOther(const QByteArray& now); // in the save: somebody else has stored another text since it was read
    virtual void AddCommands(QMenu&) {}
    virtual void Shown() {} // another text than before

    QPushButton& button(const char* name, const char* caption, std::function<void()> run);
    QPushButton& editButton(const char* name);
    QAction* command(QMenu& menu, const char* caption, std::function<void()> run, bool enabled = true);

    PageEdit& page() const { return page_; }
    const QString& employee() const { return employee_; } // none: a new one

private:
    QString editCaption() const;
    void show(const QByteArray& content);
    void showMenu(const QPoint& at);
    void edit();
    void checkWords();

    PageEdit& page_;
    WhenSeen& seen_;
    const QString subject_;
    std::function<QString()> whose_;
    QPushButton* edit_ = nullptr;
    QString employee_;
    QByteArray content_;
    std::optional<QByteArray> stored_;
    bool changed_ = false;
};
