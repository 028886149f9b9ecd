#pragma once

#include "controls/form/form_part.h"
#include "controls/widgets/when_seen.h"

class QPushButton;
class TQORGridSQL;
struct EmployeeRef;

// The requests to the service that looks into an employee's past, and what it has found.
class BackgroundPage : public FormPart {
public:
    BackgroundPage(FormFields& form, std::function<EmployeeRef()> employee);

    static bool MayBeSeen();
    void Loaded(const QString& employee) override;

private:
    void read();
    void enableButtons();
    void sendRequest();
    void getResults();
    void viewResults();
    void remove();
    QString batch() const;

    std::function<EmployeeRef()> employee_;
    TQORGridSQL& requests_;
    QPushButton &send_, &get_, &view_;
    WhenSeen& seen_;
};
