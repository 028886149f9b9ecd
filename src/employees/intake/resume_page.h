#pragma once

#include "controls/form_part.h"

#include <QByteArray>

#include <functional>

class PageEdit;

// The résumé that somebody brings along: read from a file or written in the editing window, never typed on the page
// itself. It is stored with the employee.
class ResumePage : public FormPart {
public:
    ResumePage(FormFields& form, std::function<QString()> printName);

    bool HasResume() const { return !content_.isEmpty(); }

    void Loaded(const QString& employee) override;
    bool Changed() const override { return content_ != stored_; }
    void Store(const QString& employee) override;
    void Stored(bool added) override;

private:
    void show(const QByteArray& content);
    void showMenu(const QPoint& at);
    void edit();
    void readFromDisk();
    void checkWords();

    std::function<QString()> printName_;
    PageEdit& page_;
    QByteArray content_, stored_; // RTF, or the plain text of a file
};
