#pragma once

#include "core/money.h"
#include "database/result_set.h"

// What one pay code earns and costs on a slip. On a vendor's slip the pay side is the vendor's.
struct SlipLine {
    QString code, description;
    Currency payUnits, payRate, billUnits, billRate;

    int key = 0;            // of the stored line
    bool isAmount = false;  // its units are always 1
    bool copiesPay = false; // the customer pays for the same units
    bool billIsOwn = false; // its bill units no longer follow
    QString feeCode;        // of the health care fee that its bill units cost
    bool feeIsAmount = false;
    Currency feeRate; // an amount, or percent of the bill rate

    Currency PayAmount() const { return NearestCent(payUnits * payRate); }
    Currency BillAmount() const { return NearestCent(billUnits * billRate); }
    bool HasAmount() const { return PayAmount() != Currency{} || BillAmount() != Currency{}; }
    bool IsUsed() const; // hours without a rate are hours, too
    bool HasFiguresOf(const SlipLine& other) const;
};

struct AgreedRate {
    QString code;
    Currency pay, bill;
};

// The lines of a slip, and what follows from a figure that somebody has typed.
class SlipLines {
public:
    struct HourCodes {
        struct Code {
            QString code, copyTo; // a second code that gets the same units
        } regular, overtime, doubletime;
        static HourCodes Configured();
    };
    enum Figure { PayUnits, PayRate, BillUnits, BillRate };

    SlipLines() = default;
    SlipLines(const ResultSet& format, HourCodes codes); // the answer of QORAIM_CARD_FORMAT2

    std::vector<SlipLine> all;
    QString vendor;            // his key, if the lines are a vendor's
    bool isNew = true;         // bill units follow only there
    bool followsAgain = false; // also after the first time
    bool addsHealthCareFee = false;

    void Propose(const AgreedRate& rate, bool alsoForStored);
    Currency& At(int line, Figure figure);
    void Left(int line, Figure figure); // the cell was left
    void AddHealthCareFee();
    bool IsFee(int line) const; // for the hours of another line

    int Days() const;
    int Weeks() const;
    bool IsEmpty() const; // nobody is paid and nothing billed
    bool IsChanged() const;
    void Stored() { loaded_ = all; }

private:
    void followPay(SlipLine& line);
    void copyUnits(const HourCodes::Code& from);
    int hours() const;

    HourCodes codes_;
    std::vector<SlipLine> loaded_;
};
