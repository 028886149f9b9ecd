#pragma once

#include "controls/form/form_part.h"

#include <vector>

class QGroupBox;
class QWidget;
class TQORCheckbox;
class TQORCombo;
class TQORLabel;
class TQORNumEdit;

// Up to two recruiters and two sales people share a commission; their percents make 100.
//     CommissionSplit commissions{*this, "OrderCareer"};
class CommissionSplit : public FormPart {
public:
    CommissionSplit(FormFields& form, const char* table);
    QGroupBox& group;
    void Clear();

    void Loaded(const QString& key) override;
    bool Refuses() override;

private:
    struct Share {
        TQORCombo &user, &branch;
        TQORNumEdit& percent;
    };
    Share share(FormFields& form, const char* table, const char* caption, const char* user, const char* column);
    void userChosen(const Share& share);
    void follow(const Share& share);
    void showTotal();

    std::vector<Share> shares_;
    TQORLabel& total_;
};

// Offices that share commissions have a page for them.
struct CommissionPage {
    CommissionPage(FormFields& form, const char* table);

    QWidget& page;
    CommissionSplit split;
    TQORCheckbox& isApproved;
};
