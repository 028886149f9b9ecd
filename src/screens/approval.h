#pragma once

class FormFields;
class TQORCheckbox;
class TQORxDate;
class TQORxEdit;

// The "Approved" box of a person's record. Unticked, the record waits for its approval from today on.
class Approval {
public:
    explicit Approval(FormFields& form);
    Approval(const Approval&) = delete;
    Approval& operator=(const Approval&) = delete;

    void Show(); // after a record was loaded

    TQORCheckbox& pdcbIsApproved;
    TQORxDate& approvalPending; // since when; empty when approved

private:
    void clicked();
    TQORxEdit& approvalPendingType_;
};
