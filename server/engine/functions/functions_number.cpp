/*
 * Implements T-SQL's arithmetic and mathematical functions for SQLite. Most of them compute in
 * double through numberOf, and isWhole decides whether the result goes back as an integer, because
 * T-SQL keeps the kind of the argument in functions such as sign and round. Results that are not
 * finite become error 3623 in real, power and logarithm. Division and remainder share
 * dividesByZero, which asks the session whether to raise an error or give NULL. Only random keeps
 * state between calls, one generator for each thread.
 */
#include "engine/errors.h"
#include "engine/functions/function_support.h"

#include <cmath>
#include <limits>
#include <numbers>
#include <random>

namespace engine {

namespace {

[[noreturn]] void failDomain() { throw failure(3623, "An invalid floating point operation occurred."); }

// The function is a template argument so that each one gets a plain callback of its own; SQLite's
// user data is already taken by the session facts.
template <double (*function)(double)>
void real(sqlite3_context* c, int, sqlite3_value** v) {
    const double result = function(numberOf(v[0]));
    // Catches NaN as well as infinity: sqrt(-1), log10(0) and exp(1000) all end here.
    if (!std::isfinite(result)) failDomain();
    give(c, result);
}

double degrees(double x) { return x * 180 / std::numbers::pi; }
double radians(double x) { return x * std::numbers::pi / 180; }
// At 0 this divides by zero and gives infinity, which real turns into an error.
double cotangent(double x) { return 1 / std::tan(x); }
double square(double x) { return x * x; }

// A blob counts as whole since integerOf reads it as an integer. A text does not, so a number in a
// text is treated as a float.
bool isWhole(sqlite3_value* value) { return sqlite3_value_type(value) == SQLITE_INTEGER || sqlite3_value_type(value) == SQLITE_BLOB; }

template <double (*function)(double)> // an angle in whole numbers gives one
void turned(sqlite3_context* c, int, sqlite3_value** v) {
    // For a whole argument the fraction is cut, not rounded: degrees(3) is 171.88… and gives 171,
    // radians(180) gives 3.
    const double result = function(numberOf(v[0]));
    isWhole(v[0]) ? give(c, static_cast<std::int64_t>(result)) : give(c, result);
}

void absolute(sqlite3_context* c, int, sqlite3_value** v) {
    if (isWhole(v[0])) {
        const std::int64_t value = integerOf(v[0]);
        // The smallest bigint has no positive counterpart in 64 bits, so negating it would be
        // undefined behaviour.
        if (value == std::numeric_limits<std::int64_t>::min())
            throw failure(8115, "Arithmetic overflow error converting expression to data type bigint.");
        return give(c, value < 0 ? -value : value);
    }
    give(c, std::fabs(numberOf(v[0])));
}
void sign(sqlite3_context* c, int, sqlite3_value** v) {
    // The sign is found on the double but returned in the argument's own kind: -5 gives the
    // integer -1 and -5.5 gives -1.0.
    const double value = numberOf(v[0]);
    const int result = (value > 0) - (value < 0);
    isWhole(v[0]) ? give(c, result) : give(c, static_cast<double>(result));
}
void ceiling(sqlite3_context* c, int, sqlite3_value** v) { isWhole(v[0]) ? give(c, integerOf(v[0])) : give(c, std::ceil(numberOf(v[0]))); }
void floorOf(sqlite3_context* c, int, sqlite3_value** v) { isWhole(v[0]) ? give(c, integerOf(v[0])) : give(c, std::floor(numberOf(v[0]))); }
// Rounds first and, when a third argument other than 0 asks for cutting, takes back a step that
// went too far.
void round(sqlite3_context* c, int count, sqlite3_value** v) {
    const int decimals = count > 1 ? static_cast<int>(integerOf(v[1])) : 0;
    const bool cut = count > 2 && integerOf(v[2]) != 0;
    const double value = numberOf(v[0]);
    double result = roundedTo(value, decimals);
    // round(2.78, 1, 1) rounds to 2.8, which is beyond 2.78, so 0.1 is taken off to reach 2.7.
    // copysign makes the step go toward zero for negative values too. The tiny tolerance keeps the
    // noise of doubles from counting as a step.
    if (cut && std::fabs(result) > std::fabs(value) * (1 + 1e-15)) // rounding went away from zero
        result -= std::copysign(std::pow(10.0, -decimals), value);
    // With no digits to drop before the point, a whole number returns untouched, which also spares
    // large ones the loss of digits in a double. round(1278, -2) gives 1300, and 1200 when cut.
    if (isWhole(v[0])) return decimals >= 0 ? give(c, integerOf(v[0])) : give(c, static_cast<std::int64_t>(result));
    // The subtraction can leave 2.6999999999999997 for 2.7, so a cut result is rounded once more.
    give(c, cut ? roundedTo(result, decimals) : result);
}
void roundMoney(sqlite3_context* c, int, sqlite3_value** v) { give(c, roundedTo(sqlite3_value_double(v[0]), sqlite3_value_int(v[1]))); }
void power(sqlite3_context* c, int, sqlite3_value** v) {
    const double result = std::pow(numberOf(v[0]), numberOf(v[1]));
    if (!std::isfinite(result)) failDomain();
    // A whole base gives a whole result within the int range: power(2, 31) is 2147483648 and
    // raises error 232, while power(2, -1) is 0.5 and gives 0.
    if (isWhole(v[0])) {
        if (std::fabs(result) > 2147483647)
            throw failure(232, "Arithmetic overflow error for type int, value = " + std::to_string(result) + ".");
        return give(c, static_cast<std::int64_t>(result));
    }
    give(c, result);
}
void logarithm(sqlite3_context* c, int count, sqlite3_value** v) {
    // The base is applied by division, so log(8, 2) is ln 8 / ln 2, about 3. A base of 1 divides
    // by zero and ends in the domain error.
    const double result = std::log(numberOf(v[0])) / (count > 1 ? std::log(numberOf(v[1])) : 1);
    if (!std::isfinite(result)) failDomain();
    give(c, result);
}
void arcTangent(sqlite3_context* c, int, sqlite3_value** v) { give(c, std::atan2(numberOf(v[0]), numberOf(v[1]))); }
void pi(sqlite3_context* c, int, sqlite3_value**) { give(c, std::numbers::pi); }

// The generator is seeded from the system once per thread. A seed given here restarts it and so
// also fixes the numbers that later calls on the same thread get; a NULL seed leaves it running.
void random(sqlite3_context* c, int count, sqlite3_value** v) {
    thread_local std::mt19937_64 generator{std::random_device{}()};
    if (count && sqlite3_value_type(v[0]) != SQLITE_NULL) generator.seed(static_cast<std::uint64_t>(integerOf(v[0])));
    give(c, std::uniform_real_distribution<double>()(generator));
}

// Division by zero is an error, or NULL when the session wants no warnings.
bool dividesByZero(sqlite3_context* c, double divisor) {
    if (divisor != 0) return false;
    if (factsOf(c).ansiWarnings) throw failure(8134, "Divide by zero error encountered.");
    return true;
}
void divide(sqlite3_context* c, int, sqlite3_value** v) {
    if (isWhole(v[0]) && isWhole(v[1])) {
        const std::int64_t a = sqlite3_value_int64(v[0]), b = sqlite3_value_int64(v[1]);
        if (dividesByZero(c, static_cast<double>(b))) return;
        // Dividing the smallest bigint by -1 overflows and can stop the process, so -1 is handled
        // as a negation in unsigned arithmetic, which wraps. Other divisors cut toward zero: -7 /
        // 2 gives -3.
        return b == -1 ? give(c, static_cast<std::int64_t>(0 - static_cast<std::uint64_t>(a))) : give(c, a / b);
    }
    const double divisor = numberOf(v[1]);
    if (!dividesByZero(c, divisor)) give(c, numberOf(v[0]) / divisor);
}
void modulo(sqlite3_context* c, int, sqlite3_value** v) {
    if (isWhole(v[0]) && isWhole(v[1])) {
        const std::int64_t a = sqlite3_value_int64(v[0]), b = sqlite3_value_int64(v[1]);
        if (dividesByZero(c, static_cast<double>(b))) return;
        // The remainder by -1 is 0 for any number, and computing it for the smallest bigint would
        // be undefined. Otherwise the sign follows the dividend, as with fmod below: -7 % 2 gives
        // -1.
        return give(c, b == -1 ? std::int64_t(0) : a % b);
    }
    const double divisor = numberOf(v[1]);
    if (!dividesByZero(c, divisor)) give(c, std::fmod(numberOf(v[0]), divisor));
}
void exclusiveOr(sqlite3_context* c, int, sqlite3_value** v) { give(c, integerOf(v[0]) ^ integerOf(v[1])); }
void isNumeric(sqlite3_context* c, int, sqlite3_value** v) {
    const int type = sqlite3_value_type(v[0]);
    // Integers and floats are numeric without a look at the value; blobs and NULL give 0.
    if (type != SQLITE_TEXT) return give(c, static_cast<int>(type == SQLITE_INTEGER || type == SQLITE_FLOAT));
    const std::string_view text = textOf(v[0]);
    if (text.find_first_not_of(" \t\r\n") == std::string_view::npos) return give(c, 0); // though money takes it as nought
    // A text is numeric if it converts to either type. The result is thrown away, and an Error
    // from the first attempt only leads on to the second; other exceptions pass through.
    for (const Type target : {Type::Float, Type::Money}) {
        try {
            convert(std::string(text), {Type::VarChar}, {target});
            return give(c, 1);
        } catch (const Error&) { // not this way
        }
    }
    give(c, 0);
}

} // namespace

void addNumberFunctions(sqlite3* database, SessionFacts& facts) {
    // Both forms of rand carry false, because otherwise SQLite could reuse one random number for a
    // whole query.
    static constexpr Function functions[] = {
        {"abs", 1, strict<absolute>},
        {"sign", 1, strict<sign>},
        {"ceiling", 1, strict<ceiling>},
        {"floor", 1, strict<floorOf>},
        {"round", 1, strict<round>},
        {"round", 2, strict<round>},
        {"round", 3, strict<round>},
        {"round_money", 2, strict<roundMoney>},
        {"power", 2, strict<power>},
        {"sqrt", 1, strict<real<std::sqrt>>},
        {"square", 1, strict<real<square>>},
        {"exp", 1, strict<real<std::exp>>},
        {"log", 1, strict<logarithm>},
        {"log", 2, strict<logarithm>},
        {"log10", 1, strict<real<std::log10>>},
        {"sin", 1, strict<real<std::sin>>},
        {"cos", 1, strict<real<std::cos>>},
        {"tan", 1, strict<real<std::tan>>},
        {"cot", 1, strict<real<cotangent>>},
        {"asin", 1, strict<real<std::asin>>},
        {"acos", 1, strict<real<std::acos>>},
        {"atan", 1, strict<real<std::atan>>},
        {"atn2", 2, strict<arcTangent>},
        {"degrees", 1, strict<turned<degrees>>},
        {"radians", 1, strict<turned<radians>>},
        {"pi", 0, strict<pi>},
        {"rand", 0, lenient<random>, false},
        {"rand", 1, lenient<random>, false},
        {"divide", 2, strict<divide>},
        {"modulo", 2, strict<modulo>},
        {"mod", 2, strict<modulo>},
        {"bit_xor", 2, strict<exclusiveOr>},
        {"isnumeric", 1, lenient<isNumeric>},
    };
    addFunctions(database, facts, functions, std::size(functions));
}

} // namespace engine
