#pragma once

#include "core/money.h"

#include <QString>

#include <vector>

// What one pay code earns and costs on a slip. On a vendor's slip the pay side is the vendor's.
struct SlipLine {
    int key = 0; // of the stored line
    QString code, description;
    Currency payUnits, payRate, billUnits, billRate;

    bool isAmount = false;  // its units are always 1
    bool copiesPay = false; // the customer pays for the same units
    bool billIsOwn = false; // its bill units no longer follow
    QString feeCode;        // of the health care fee that its bill units cost
    bool feeIsPercent = false;
    Currency feeRate; // an amount, or percent of the bill rate

    Currency PayAmount() const { return NearestCent(payUnits * payRate); }
    Currency BillAmount() const { return NearestCent(billUnits * billRate); }
    bool HasAmount() const { return PayAmount() != Currency{} || BillAmount() != Currency{}; }
    bool IsUsed() const; // hours without a rate are hours, too
    bool IsTakenBack() const { return payUnits + billUnits < Currency{}; }
    bool BillsAs(const SlipLine& other) const { return billUnits == other.billUnits && billRate == other.billRate; }
    bool HasFiguresOf(const SlipLine& other) const { return payUnits == other.payUnits && payRate == other.payRate && BillsAs(other); }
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
    SlipLines(std::vector<SlipLine> lines, HourCodes codes);

    std::vector<SlipLine> all;
    QString vendor;            // his key, if the lines are a vendor's
    bool isNew = true;         // bill units follow only there
    bool followsAgain = false; // also after the first time
    bool addsHealthCareFee = false;

    Currency& At(int line, Figure figure);
    void Type(int line, Figure figure, Currency cents);          // what was loaded comes back with all its decimals
    void Left(int line, Figure figure);                          // the cell was left
    void Propose(int line, Currency payRate, Currency billRate); // in place of what was proposed, not of what was typed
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
    void followHours();
    int hours() const;

    HourCodes codes_;
    bool addsWholeFee_ = false; // else what nobody has changed keeps the fee that it had
    std::vector<SlipLine> loaded_;
};
