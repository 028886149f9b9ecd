#include "timeslips/entry/slip_lines.h"

#include "database/configuration.h"

SlipLines::HourCodes SlipLines::HourCodes::Configured() {
    const auto read = [](const Key::Text& key) { return db1.Config(key).trimmed().toUpper(); };
    return {{read(Key::RegularCode), read(Key::UnitHOUR)},
            {read(Key::OvertimeCode), read(Key::UnitOVER)},
            {read(Key::DoubletimeCode), read(Key::UnitDOUBLE)}};
}

bool SlipLine::HasFiguresOf(const SlipLine& other) const {
    return payUnits == other.payUnits && payRate == other.payRate && billUnits == other.billUnits && billRate == other.billRate;
}

bool SlipLine::IsUsed() const { return HasAmount() || (!isAmount && (payUnits != Currency{} || billUnits != Currency{})); }

SlipLines::SlipLines(const ResultSet& format, HourCodes codes) : codes_(std::move(codes)) {
    for (int row = 0; row < format.rowCount(); ++row) {
        const auto number = [&](int column) { return PlainCurrency(format.value(row, column)).value_or(Currency{}); };
        const bool isVendors = !format.value(row, 15).isEmpty();
        SlipLine line{.code = format.value(row, isVendors ? 16 : 0),
                      .description = format.value(row, 1),
                      .payUnits = number(isVendors ? 17 : 2),
                      .payRate = number(isVendors ? 18 : 3),
                      .billUnits = number(5),
                      .billRate = number(6),
                      .key = format.value(row, 14).toInt(),
                      .isAmount = format.value(row, 20) != "0",
                      .copiesPay = format.value(row, 21) == "1",
                      .feeCode = format.value(row, 22),
                      .feeIsAmount = format.value(row, 23) == "A",
                      .feeRate = PlainCurrency(format.value(row, 25)).value_or(Currency{})};
        if (line.isAmount) line.payUnits = line.billUnits = Currency::from(1);
        all.push_back(line);
    }
    Stored();
}

void SlipLines::Propose(const AgreedRate& rate, bool alsoForStored) {
    for (SlipLine& line : all)
        if ((alsoForStored || !line.key) && !rate.code.isEmpty() && line.code.compare(rate.code, Qt::CaseInsensitive) == 0) {
            line.payRate = rate.pay;
            line.billRate = rate.bill;
        }
}

Currency& SlipLines::At(int line, Figure figure) {
    static constexpr Currency SlipLine::*figures[] = {&SlipLine::payUnits, &SlipLine::payRate, &SlipLine::billUnits, &SlipLine::billRate};
    return all[line].*figures[figure];
}

void SlipLines::followPay(SlipLine& line) {
    const Currency one = Currency::from(1);
    if (line.copiesPay && line.billUnits < one && Currency{} - one < line.billUnits) line.billIsOwn = false;
    if (isNew && line.copiesPay && !line.billIsOwn) line.billUnits = line.payUnits;
    if (!followsAgain) line.billIsOwn = true;
}

void SlipLines::copyUnits(const HourCodes::Code& from) {
    const auto source = std::ranges::find(all, from.code, &SlipLine::code);
    if (from.copyTo.isEmpty() || source == all.end()) return;
    const Currency units = source->payUnits;
    for (SlipLine& line : all)
        if (line.code == from.copyTo && line.payUnits == Currency{} && units != Currency{}) {
            line.payUnits = units;
            followPay(line);
        }
}

void SlipLines::Left(int line, Figure figure) {
    if (figure == PayUnits) followPay(all[line]);
    if (figure == BillUnits) all[line].billIsOwn = true;
    for (const HourCodes::Code& code : {codes_.regular, codes_.overtime, codes_.doubletime}) copyUnits(code);
    if (addsHealthCareFee) AddHealthCareFee();
}

void SlipLines::AddHealthCareFee() {
    QString before;
    for (const SlipLine& source : all) {
        if (source.feeCode.isEmpty() || source.feeCode == before) continue;
        before = source.feeCode;
        const Currency units = source.billUnits,
                       rate = source.feeIsAmount ? source.feeRate : source.feeRate * source.billRate / Currency::from(100);
        for (SlipLine& fee : all)
            if (fee.code == before) {
                fee.billUnits = units;
                fee.billRate = NearestCent(rate);
            }
    }
}

bool SlipLines::IsFee(int line) const { return std::ranges::find(all, all[line].code, &SlipLine::feeCode) != all.end(); }

int SlipLines::hours() const {
    Currency sum;
    for (const SlipLine& line : all)
        for (const HourCodes::Code& code : {codes_.regular, codes_.overtime, codes_.doubletime})
            if (line.code.toUpper() == code.code) sum += line.payUnits;
    return qRound(sum.toDouble());
}

int SlipLines::Days() const { return hours() / 8; }
int SlipLines::Weeks() const { return std::max(1, hours() / 40); }

bool SlipLines::IsEmpty() const { return std::ranges::none_of(all, &SlipLine::HasAmount); }

bool SlipLines::IsChanged() const {
    return !std::ranges::equal(all, loaded_, [](const SlipLine& a, const SlipLine& b) { return a.HasFiguresOf(b); });
}
