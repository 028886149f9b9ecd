#pragma once

#include "employees/pages/text_page.h"
#include "screens/history/resume.h"

#include <vector>

class DocumentSession;
class EmployeeBiography;

// The résumé of an employee. Another one may come from a file, from his history, from the generator or from the word
// processor; the one before goes into his history with the next save, if the user likes.
class EmployeeResume : public TextPage {
public:
    EmployeeResume(FormFields& form, EmployeeBiography& biography, std::function<QString()> whose);
    ~EmployeeResume() override;

    bool IsOpenOutside() const { return bool(session_); } // in the word processor

    void Loaded(const QString& employee) override;
    void Store(const QString& employee) override;
    void Stored(bool added) override;
    void SecurityChanged() override;

private:
    bool MayChange() const override;
    QByteArray Read() override { return ReadResume(employee()); }
    void AddCommands(QMenu& menu) override;

    void take(const QByteArray& document, ResumeSource source);
    void takeFile(const QString& path, const QString& name, ResumeSource source);
    void readFromDisk();
    void readFromHistory();
    void generate();
    void editOutside();
    void saveAs();
    void clear();

    EmployeeBiography& biography_;
    QPushButton& generate_;
    std::unique_ptr<DocumentSession> session_;
    std::vector<std::pair<QByteArray, ResumeSource>> replaced_;
};
