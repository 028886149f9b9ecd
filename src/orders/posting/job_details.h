#pragma once

#include "controls/form/form_part.h"

#include <QList>

class TQORCheckbox;
class TQORCombo;
class TQORPanel;
class TQORxMemo;
class WhenSeen;

// What both places where an order is posted want to know about the job.
class JobDetails : public FormPart {
public:
    explicit JobDetails(FormFields& form);

    TQORxMemo& experience;
    TQORCheckbox &relocation, &sponsorship;
    TQORCombo &employment, &education, &category, &subCategory, &years, &travel;

    QList<TQORPanel*> WantedByPortal() const;
    void ProposeRest(); // the usual answers where nobody has chosen one

    void Loaded(const QString& key) override;

private:
    void offerSubCategories();
    void categoryChanged();
    TQORCombo& choice(const char* name, const char* caption, const char* column, const char* codes);

    WhenSeen* seen_;
};
