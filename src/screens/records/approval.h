#pragma once

#include "controls/form/form_part.h"

class TQORCheckbox;
class TQORxDate;
class TQORxEdit;

// The "Approved" box of a person's record. Unticked, the record waits for its approval from today on.
class Approval : public FormPart {
public:
    explicit Approval(FormFields& form);
    void Loaded(const QString& key) override;

    TQORCheckbox& pdcbIsApproved;
    TQORxDate& approvalPending; // since when; empty when approved

private:
    void clicked();
    TQORxEdit& approvalPendingType_;
};
