#pragma once

#include "controls/form/form_part.h"
#include "controls/widgets/when_seen.h"

#include <memory>

class DocumentSession;
class QLabel;
class QPushButton;

// How far an employee is with the outside service that takes up his papers.
class OnboardingPage : public FormPart {
public:
    explicit OnboardingPage(FormFields& form);
    ~OnboardingPage() override;

    static bool MayBeSeen();

    void Loaded(const QString& employee) override;
    void SecurityChanged() override;

private:
    struct Grids;
    void read();
    void submit();
    void reset();
    void openDocument();

    QLabel& status_;
    QPushButton &submit_, &reset_;
    Grids& grids_;
    WhenSeen& seen_;
    QString employee_;
    bool isWaiting_ = false; // for the provider, who takes one request
    std::unique_ptr<DocumentSession> document_;
};
