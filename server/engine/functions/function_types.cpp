/*
 * Tells what type a call of a built-in function gives, and which of its arguments are read as
 * texts, without running anything. Both answers come from one table, searched by name without
 * regard to case. Each entry names a rule and a type and length to start from; functionType then
 * lets the rule keep these or replace them from the types of the arguments. A name that is not in
 * the table is no built-in function here: functionType answers nothing and readsText false.
 */
#include "engine/functions/functions.h"
#include "engine/values/text_order.h"

#include <algorithm>
#include <string>

namespace engine {

namespace {

// The rule chooses the case in functionType; a new one needs a case there, or the call just gives
// the type and length of its entry.
enum class Rule : std::uint8_t {
    Fixed,    // always the type named
    SameText, // a text as long as the first argument
    Part,     // the same, and bytes of bytes
    Longest,  // a text as long as all arguments together
    Grown,    // a text of up to 8000 characters, or as long as it likes when the first argument may be
    First,    // the first argument's type
    Combined, // the type that takes precedence among the arguments
    Numeric,  // as First; a text, bit or small integer gives way to the type named
};

// The type and length are where functionType starts, and rules that take the argument's type need
// neither. For Decimal the length stands for the precision: scope_identity's 38 means
// decimal(38,0).
struct Known {
    const char* name;
    Rule rule;
    Type type = Type::Unknown;
    int length = 0;
    // For example 3 marks arguments 0 and 1 (charindex), 7 the first three (replace), 9 arguments
    // 0 and 3 (stuff), and ~0u every bit (concat).
    unsigned texts = 0; // bit n: argument n is read as a text
};

// Names must be in lower case, since find lowers the name it is given and compares exactly. Of two
// entries with one name the first would win.
constexpr Known known[] = {{"len", Rule::Fixed, Type::Int, 0, 1},
                           {"datalength", Rule::Fixed, Type::Int},
                           {"upper", Rule::SameText, Type::VarChar, 0, 1},
                           {"lower", Rule::SameText, Type::VarChar, 0, 1},
                           {"ltrim", Rule::SameText, Type::VarChar, 0, 1},
                           {"rtrim", Rule::SameText, Type::VarChar, 0, 1},
                           {"trim", Rule::SameText, Type::VarChar, 0, 1},
                           {"left", Rule::SameText, Type::VarChar, 0, 1},
                           {"right", Rule::SameText, Type::VarChar, 0, 1},
                           {"substring", Rule::Part, Type::VarChar},
                           {"reverse", Rule::SameText, Type::VarChar, 0, 1},
                           {"charindex", Rule::Fixed, Type::Int, 0, 3},
                           {"patindex", Rule::Fixed, Type::Int, 0, 3},
                           {"replace", Rule::Grown, Type::VarChar, 8000, 7},
                           {"stuff", Rule::Grown, Type::VarChar, 8000, 9},
                           {"replicate", Rule::Grown, Type::VarChar, 8000, 1},
                           {"space", Rule::Fixed, Type::VarChar, 8000},
                           {"ascii", Rule::Fixed, Type::Int, 0, 1},
                           {"unicode", Rule::Fixed, Type::Int, 0, 1},
                           {"char", Rule::Fixed, Type::Char, 1},
                           {"nchar", Rule::Fixed, Type::NChar, 1},
                           {"concat", Rule::Longest, Type::VarChar, 0, ~0u},
                           {"concat_ws", Rule::Longest, Type::VarChar, 0, ~0u},
                           {"quotename", Rule::Fixed, Type::NVarChar, 258, 3},
                           {"str", Rule::Fixed, Type::VarChar, 30},
                           {"soundex", Rule::Fixed, Type::VarChar, 4, 1},
                           {"difference", Rule::Fixed, Type::Int, 0, 3},
                           {"parsename", Rule::Fixed, Type::NVarChar, 128, 1},
                           {"getdate", Rule::Fixed, Type::DateTime},
                           {"sysdatetime", Rule::Fixed, Type::DateTime},
                           {"getutcdate", Rule::Fixed, Type::DateTime},
                           {"dateadd", Rule::Fixed, Type::DateTime},
                           {"datediff", Rule::Fixed, Type::Int},
                           {"datediff_big", Rule::Fixed, Type::BigInt},
                           {"datename", Rule::Fixed, Type::NVarChar, 30},
                           {"datepart", Rule::Fixed, Type::Int},
                           {"day", Rule::Fixed, Type::Int},
                           {"month", Rule::Fixed, Type::Int},
                           {"year", Rule::Fixed, Type::Int},
                           {"isdate", Rule::Fixed, Type::Int},
                           {"eomonth", Rule::Fixed, Type::Date},
                           {"datefromparts", Rule::Fixed, Type::Date},
                           {"datetimefromparts", Rule::Fixed, Type::DateTime},
                           {"abs", Rule::Numeric, Type::Float},
                           {"sign", Rule::Numeric, Type::Float},
                           {"ceiling", Rule::Numeric, Type::Float},
                           {"floor", Rule::Numeric, Type::Float},
                           {"round", Rule::Numeric, Type::Float},
                           {"power", Rule::Numeric, Type::Float},
                           {"degrees", Rule::Numeric, Type::Float},
                           {"radians", Rule::Numeric, Type::Float},
                           {"sqrt", Rule::Fixed, Type::Float},
                           {"square", Rule::Fixed, Type::Float},
                           {"exp", Rule::Fixed, Type::Float},
                           {"log", Rule::Fixed, Type::Float},
                           {"log10", Rule::Fixed, Type::Float},
                           {"sin", Rule::Fixed, Type::Float},
                           {"cos", Rule::Fixed, Type::Float},
                           {"tan", Rule::Fixed, Type::Float},
                           {"cot", Rule::Fixed, Type::Float},
                           {"asin", Rule::Fixed, Type::Float},
                           {"acos", Rule::Fixed, Type::Float},
                           {"atan", Rule::Fixed, Type::Float},
                           {"atn2", Rule::Fixed, Type::Float},
                           {"pi", Rule::Fixed, Type::Float},
                           {"rand", Rule::Fixed, Type::Float},
                           {"isnumeric", Rule::Fixed, Type::Int},
                           {"isnull", Rule::First},
                           {"nullif", Rule::First},
                           {"coalesce", Rule::Combined},
                           {"system_user", Rule::Fixed, Type::NVarChar, 128},
                           {"suser_sname", Rule::Fixed, Type::NVarChar, 128},
                           {"suser_name", Rule::Fixed, Type::NVarChar, 128},
                           {"original_login", Rule::Fixed, Type::NVarChar, 128},
                           {"user_name", Rule::Fixed, Type::NVarChar, 128},
                           {"current_user", Rule::Fixed, Type::NVarChar, 128},
                           {"session_user", Rule::Fixed, Type::NVarChar, 128},
                           {"host_name", Rule::Fixed, Type::NVarChar, 128},
                           {"app_name", Rule::Fixed, Type::NVarChar, 128},
                           {"db_name", Rule::Fixed, Type::NVarChar, 128},
                           {"db_id", Rule::Fixed, Type::SmallInt},
                           {"scope_identity", Rule::Fixed, Type::Decimal, 38},
                           {"newid", Rule::Fixed, Type::UniqueIdentifier},
                           {"pwdencrypt", Rule::Fixed, Type::VarBinary, 256},
                           {"hashbytes", Rule::Fixed, Type::VarBinary, 8000},
                           {"pwdcompare", Rule::Fixed, Type::Int},
                           // what ODBC's escapes {fn ...} call otherwise
                           {"ucase", Rule::SameText, Type::VarChar, 0, 1},
                           {"lcase", Rule::SameText, Type::VarChar, 0, 1},
                           {"length", Rule::Fixed, Type::Int, 0, 1},
                           {"locate", Rule::Fixed, Type::Int, 0, 3},
                           {"now", Rule::Fixed, Type::DateTime},
                           {"curdate", Rule::Fixed, Type::Date},
                           {"curtime", Rule::Fixed, Type::Time},
                           {"dayofmonth", Rule::Fixed, Type::Int},
                           {"dayofweek", Rule::Fixed, Type::Int},
                           {"dayofyear", Rule::Fixed, Type::Int},
                           {"hour", Rule::Fixed, Type::Int},
                           {"minute", Rule::Fixed, Type::Int},
                           {"second", Rule::Fixed, Type::Int},
                           {"quarter", Rule::Fixed, Type::Int},
                           {"week", Rule::Fixed, Type::Int},
                           {"monthname", Rule::Fixed, Type::NVarChar, 30},
                           {"dayname", Rule::Fixed, Type::NVarChar, 30},
                           {"mod", Rule::Fixed, Type::Int}};

const Known* find(std::string_view name) {
    const std::string lowered = lowerText(name);
    const auto* found = std::find_if(std::begin(known), std::end(known), [&](const Known& k) { return lowered == k.name; });
    return found == std::end(known) ? nullptr : found;
}

// What is neither text nor bytes counts as 30 characters once it is turned into a text, so left of
// an int gives varchar(30).
int textLength(const DataType& type) { return type.isText() || type.isBinary() ? type.length : 30; }

} // namespace

// Starts from the entry's type and length and lets its rule adjust them. The arguments are looked
// at for their types alone; their number is not checked, so each case must cope with too few.
std::optional<DataType> functionType(std::string_view name, const std::vector<DataType>& arguments) {
    const Known* const function = find(name);
    if (!function) return std::nullopt;
    DataType result{function->type, function->length};
    // The entry's length moves to the precision here, with length and scale 0; the line above has
    // put it in the wrong member for a Decimal.
    if (result.type == Type::Decimal) result = {Type::Decimal, 0, function->length, 0};
    // Its type is DateTime as for getdate, so the scale is what tells the two apart.
    if (lowerText(name) == "sysdatetime") result.scale = 8;
    // A call without arguments gets a default type here, so the cases below may read `first`
    // without asking.
    const DataType first = arguments.empty() ? DataType{} : arguments.front();
    switch (function->rule) {
    case Rule::Fixed: break;
    case Rule::Part:
        // Bytes stay bytes: substring of a binary(16) gives varbinary(16). Anything else is
        // treated as a text below. The length is the upper bound that the first argument sets, not
        // the one the call asks for.
        if (first.isBinary()) return DataType{Type::VarBinary, first.length};
        [[fallthrough]];
    case Rule::SameText:
        result.length = textLength(first);
        // The entry says VarChar, and only a first argument of a national type changes that:
        // nchar(10) gives nvarchar(10), while char(10) gives varchar(10).
        if (first.type == Type::NChar || first.type == Type::NVarChar || first.type == Type::NText) result.type = Type::NVarChar;
        break;
    case Rule::Longest: {
        // The lengths are added in 64 bits, so many long arguments can't overflow an int before
        // the limit is applied. varchar(10) and an int give 10 + 30 = 40; three of varchar(4000)
        // give 12000, which is over 8000 and becomes Max.
        std::int64_t length = 0;
        for (const DataType& argument : arguments) length += textLength(argument);
        result.length = length > 8000 ? DataType::Max : static_cast<int>(length);
        break;
    }
    case Rule::Grown:
        // The result can be longer than the first argument, so its length is not taken over:
        // replace on a varchar(50) keeps the entry's 8000, and only Max carries through.
        if (first.length == DataType::Max) result.length = DataType::Max;
        if (first.type == Type::NChar || first.type == Type::NVarChar || first.type == Type::NText) result.type = Type::NVarChar;
        break;
    case Rule::First:
        // If the first argument has no known type, the second decides, so isnull of such an
        // argument and an int is an int. With one argument alone the type stays Unknown.
        result = first.type == Type::Unknown && arguments.size() > 1 ? arguments[1] : first;
        // The result is a plain value of the base type, so the name of a user's type does not go
        // with it.
        result.userType.clear();
        break;
    case Rule::Combined:
        // The result starts as Unknown, which ranks -1, so the first argument with a known type
        // replaces it. From there a higher rank wins, and within the same type the greater length.
        // For varchar(10), int, varchar(50) the int wins over the first text, and the last one
        // can't win it back; for varchar(10), varchar(50) the result is varchar(50).
        for (const DataType& argument : arguments) { // the types stand in the order of precedence but for texts
            const auto rank = [](const DataType& type) {
                // Bytes rank 0 and texts 1; the 2 added to the others keeps them above both
                // wherever they stand in Type. Among those, the order of the enumerators decides,
                // so moving one in Type changes what COALESCE gives.
                return type.isText() ? 1 : type.isBinary() ? 0 : type.type == Type::Unknown ? -1 : 2 + static_cast<int>(type.type);
            };
            if (rank(argument) > rank(result) || (argument.type == result.type && argument.length > result.length)) result = argument;
        }
        result.userType.clear();
        break;
    case Rule::Numeric:
        // This too leans on the order in Type: whatever stands from Int to Float keeps its own
        // type, with precision and scale. Integers outside that range and bytes become Int, and
        // the rest, such as texts, keep the entry's Float.
        if (first.type >= Type::Int && first.type <= Type::Float)
            result = first;
        else if (first.isInteger() || first.isBinary())
            result = {Type::Int};
        // Rounding to a whole number leaves no decimals: floor of a decimal(9,2) is a
        // decimal(9,0), with the precision as it was.
        if (result.type == Type::Decimal && (lowerText(name) == "floor" || lowerText(name) == "ceiling")) result.scale = 0;
        // Here the argument's precision and scale are dropped, as the factor with pi brings new
        // decimals: degrees of a decimal(9,2) is a decimal(38,15).
        if (result.type == Type::Decimal && (lowerText(name) == "degrees" || lowerText(name) == "radians"))
            result = {Type::Decimal, 0, 38, 15};
        break;
    }
    return result;
}

// Arguments count from 0. The range is checked before the shift, because shifting a 32-bit number
// by 32 or more, or by less than 0, is undefined. For stuff, 9 is binary 1001: arguments 0 and 3
// give true, 1 and 2 false.
bool readsText(std::string_view name, int argument) {
    const Known* const function = find(name);
    return function && argument >= 0 && argument < 32 && (function->texts >> argument & 1);
}

} // namespace engine
