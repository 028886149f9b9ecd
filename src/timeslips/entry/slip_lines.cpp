/*
 * Keeps the figures of a slip's lines consistent while they are typed. Type stores a figure, and
 * Left must follow it, because only Left carries the change on to bill units, copied units and fee
 * lines. loaded_ runs parallel to the lines and is the state that typing, proposed rates, fees and
 * IsChanged compare with.
 */
#include "timeslips/entry/slip_lines.h"

#include "database/configuration.h"

#include <QHash>

#include <algorithm>

SlipLines::HourCodes SlipLines::HourCodes::Configured() {
    const auto read = [](const Key::Text& key) { return db1.Config(key).trimmed().toUpper(); };
    return {{read(Key::RegularCode), read(Key::UnitHOUR)},
            {read(Key::OvertimeCode), read(Key::UnitOVER)},
            {read(Key::DoubletimeCode), read(Key::UnitDOUBLE)}};
}

// Units of an amount line don't count as use, since the constructor sets them to 1.
bool SlipLine::IsUsed() const { return HasAmount() || (!isAmount && (payUnits != Currency{} || billUnits != Currency{})); }

SlipLines::SlipLines(std::vector<SlipLine> lines, HourCodes codes) : all(std::move(lines)), codes_(std::move(codes)) {
    for (SlipLine& line : all)
        if (line.isAmount) line.payUnits = line.billUnits = Currency::from(1);
    Stored();
}

// Indexed by Figure, so the order here must match its values.
static constexpr Currency SlipLine::*figures[] = {&SlipLine::payUnits, &SlipLine::payRate, &SlipLine::billUnits, &SlipLine::billRate};

Currency& SlipLines::At(int line, Figure figure) { return all[line].*figures[figure]; }

void SlipLines::Type(int line, Figure figure, Currency cents) {
    const Currency loaded = loaded_[line].*figures[figure];
    // A loaded figure may be finer than a cent: with 10.123 loaded, typing 10.12 keeps 10.123,
    // while 10.13 replaces it.
    At(line, figure) = NearestCent(loaded) == cents ? loaded : cents;
}

void SlipLines::followPay(SlipLine& line) {
    const Currency one = Currency::from(1);
    // Bill units between -1 and 1 give up their independence. Without followsAgain, pay 8 fills
    // bill 8, and a later pay 6 leaves it at 8; had bill been 0.5, it would become 6.
    if (line.billUnits < one && Currency{} - one < line.billUnits) line.billIsOwn = false;
    if (isNew && line.copiesPay && !line.billIsOwn) line.billUnits = line.payUnits;
    if (!followsAgain) line.billIsOwn = true;
}

void SlipLines::copyUnits(const HourCodes::Code& from) {
    const auto source = std::ranges::find(all, from.code, &SlipLine::code);
    if (from.copyTo.isEmpty() || source == all.end()) return;
    const Currency units = source->payUnits;
    // Only zero lines are filled, so a later change of the source doesn't reach a line already
    // filled.
    for (SlipLine& line : all)
        if (line.code == from.copyTo && line.payUnits == Currency{} && units != Currency{}) {
            line.payUnits = units;
            followPay(line);
        }
}

void SlipLines::Left(int line, Figure figure) {
    if (figure == PayUnits) followPay(all[line]);
    if (figure == BillUnits) all[line].billIsOwn = true;
    // Fees are computed from bill units, so they come after both the pay and the copies have
    // settled.
    for (const HourCodes::Code& code : {codes_.regular, codes_.overtime, codes_.doubletime}) copyUnits(code);
    if (addsHealthCareFee) followHours();
}

void SlipLines::Propose(int line, Currency payRate, Currency billRate) {
    SlipLine &now = all[line], &before = loaded_[line];
    // Writing loaded_ too lets a later proposal replace this one: 20, then 22 gives 22, but a
    // typed 25 stays.
    if (now.payRate == before.payRate) now.payRate = before.payRate = payRate;
    if (now.billRate == before.billRate) now.billRate = before.billRate = billRate;
}

void SlipLines::AddHealthCareFee() {
    addsWholeFee_ = true;
    followHours();
}

void SlipLines::followHours() {       // each line that costs a fee has one of its own
    QHash<QString, std::size_t> next; // where the search for the next line of a fee goes on
    for (std::size_t i = 0; i < all.size(); ++i) {
        const SlipLine& source = all[i];
        if (source.feeCode.isEmpty()) continue;
        // Starts at 0 for a new code. Two sources sharing a code whose fee lines are 2 and 3 get
        // 2, then 3.
        std::size_t& fee = next[source.feeCode];
        while (fee < all.size() && all[fee].code != source.feeCode) ++fee;
        if (fee == all.size()) continue;
        SlipLine& line = all[fee];
        // Unchanged billing gets its loaded fee back instead of a recalculated one.
        if (!addsWholeFee_ && source.BillsAs(loaded_[i])) {
            line.billUnits = loaded_[fee].billUnits;
            line.billRate = loaded_[fee].billRate;
        } else {
            // 5 percent of a bill rate of 30 gives 1.50.
            line.billRate = NearestCent(source.feeIsPercent ? source.feeRate * source.billRate / Currency::from(100) : source.feeRate);
            line.billUnits = line.billRate == Currency{} ? Currency{} : source.billUnits;
        }
        ++fee;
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
// 39 hours make 4 days; 0 to 79 hours make 1 week.
int SlipLines::Weeks() const { return std::max(1, hours() / 40); }

bool SlipLines::IsEmpty() const { return std::ranges::none_of(all, &SlipLine::HasAmount); }

bool SlipLines::IsChanged() const {
    // A differing number of lines counts as a change too.
    return !std::ranges::equal(all, loaded_, [](const SlipLine& a, const SlipLine& b) { return a.HasFiguresOf(b); });
}
