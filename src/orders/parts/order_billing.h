#pragma once

#include "controls/form/form_part.h"
#include "terms/rate_terms.h"

#include <vector>

class LateLabel;
class TQORCombo;
class TQORxEdit;
class TQORxEditKey;

// How an order is billed: its billing profile, which decides much of the rest; the billing code with its standard
// rates; the workers' compensation code; what stands on the invoice.
class OrderBilling : public FormPart {
public:
    struct Given {
        std::function<QString()> customer, branch;
        bool career = false; // billed by codes of its own, without workers' compensation
    };
    OrderBilling(FormFields& form, Given given);

    TQORxEditKey &profile, &code;
    RateTerms Terms() const;
    bool HasWebTimecard() const { return !webTimecard_.isEmpty() && webTimecard_ != "0"; }

    std::function<void()> OnTerms;   // rates are judged in another way
    std::function<void()> OnProfile; // another profile was chosen

    void TakeProfile(const QString& key); // as if chosen
    void TakeCode(const QString& code);   // with the compensation code that belongs to it
    void ForgetTemporaryCode();           // that a career order can't have: another has to be chosen
    void SetInvoiceFields(const QStringList& values);

    void Loaded(const QString& key) override;
    bool Refuses() override;

private:
    void lookUpProfile();
    void profileLeft();
    void readProfile(bool withDefaults);
    void lookUpCode();
    void codeLeft();
    void takeStandardRisk();
    void riskLeft();
    void setRisk(const QString& policy, const QString& code);
    void choosePurchaseOrder();
    bool hasWrongCareerCode() const;
    bool refusesCareerCode() const;
    bool refusesRisk();

    Given given_;
    LateLabel& standardRates_;
    TQORxEdit& risk_; // "IL - 8292", the policy and its code
    LateLabel& riskDescription_;
    TQORxEdit &policy_, &riskCode_;
    TQORCombo& salesTax_;
    TQORxEdit& purchaseOrder_;
    std::vector<TQORxEdit*> invoiceFields_;
    QString acceptedProfile_, acceptedCode_, loadedFor_, webTimecard_;
    bool hasOtherRisk_ = false; // another code was agreed since the order was stored: the next save takes it over
};
