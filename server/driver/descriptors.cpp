/*
 * Lets a program set, read and copy the fields of descriptor handles. The narrow and wide entry
 * points share one setter and one getter; setting stores straight into the Descriptor's own
 * members or into one Binding of its list, the list from which parameter values are later taken at
 * execution. Record n sits at index n, so slot 0 lies outside the count. Reading takes two paths:
 * facts about result columns are asked of the column attribute functions, while the other fields
 * are copied out of the stored members.
 */
#include "driver/handles.h"
#include "driver/sql_types.h"
#include "driver/texts.h"

// Descriptors: the other way to bind columns and parameters, and what programs ask of them.

namespace driver {

namespace {

// Fields of the descriptor as a whole are tried first and return at once, whatever the record
// number; only then is the number checked and a record looked up.
SQLRETURN setField(SQLHANDLE handle, SQLSMALLINT number, SQLSMALLINT field, SQLPOINTER value) {
    return guarded<Descriptor>(handle, [&](Descriptor& d) {
        // Number fields arrive as the pointer's own value and pointer fields as an address, so raw
        // and value are two views of one argument.
        const auto raw = reinterpret_cast<SQLULEN>(value);
        switch (field) {
        // One slot more than the count, since records start at index 1: a count of 3 gives 4
        // slots, and records above it are dropped.
        case SQL_DESC_COUNT: d.bindings.resize(raw + 1); return SQLRETURN(SQL_SUCCESS);
        case SQL_DESC_ARRAY_SIZE: d.arraySize = raw ? raw : 1; return SQLRETURN(SQL_SUCCESS);
        // Zero means that each buffer steps by its own element size; another value is the byte
        // length of one whole row or parameter set.
        case SQL_DESC_BIND_TYPE: d.bindType = raw; return SQLRETURN(SQL_SUCCESS);
        // The pointer is kept, not the number behind it, so a program can move its buffers between
        // executions by changing one variable.
        case SQL_DESC_BIND_OFFSET_PTR: d.offset = static_cast<SQLLEN*>(value); return SQLRETURN(SQL_SUCCESS);
        case SQL_DESC_ARRAY_STATUS_PTR:
            (d.role == Descriptor::Role::Application ? d.operations : d.status) = static_cast<SQLUSMALLINT*>(value);
            return SQLRETURN(SQL_SUCCESS);
        case SQL_DESC_ROWS_PROCESSED_PTR: d.processed = static_cast<SQLULEN*>(value); return SQLRETURN(SQL_SUCCESS);
        default: break;
        }
        // Stops here before the cast below could turn -1 into 65535.
        if (number < 1) return d.fail("07009", "Invalid descriptor index");
        Binding& binding = d.at(static_cast<SQLUSMALLINT>(number));
        switch (field) {
        // Both fields land in the same member, so the one set last counts.
        case SQL_DESC_TYPE:
        case SQL_DESC_CONCISE_TYPE: binding.cType = static_cast<SQLSMALLINT>(raw); break;
        // Setting the address is what binds a record here, and null unbinds it; a marker whose
        // record is unbound makes the execution fail with 07002.
        case SQL_DESC_DATA_PTR:
            binding.data = value;
            binding.bound = value != nullptr;
            break;
        // Besides the buffer's size in bytes, this is the step between array elements for C types
        // without a fixed size.
        case SQL_DESC_OCTET_LENGTH: binding.room = static_cast<SQLLEN>(raw); break;
        case SQL_DESC_OCTET_LENGTH_PTR: binding.length = static_cast<SQLLEN*>(value); break;
        case SQL_DESC_INDICATOR_PTR: binding.indicator = static_cast<SQLLEN*>(value); break;
        // Length and precision share one member too; the last one set wins.
        case SQL_DESC_LENGTH:
        case SQL_DESC_PRECISION: binding.size = raw; break;
        case SQL_DESC_SCALE: binding.digits = static_cast<SQLSMALLINT>(raw); break;
        case SQL_DESC_PARAMETER_TYPE: binding.direction = static_cast<SQLSMALLINT>(raw); break;
        default: break; // names of parameters and the like; markers go by their number
        }
        return SQLRETURN(SQL_SUCCESS);
    });
}

SQLRETURN getField(SQLHANDLE handle, SQLSMALLINT number, SQLSMALLINT field, SQLPOINTER value, SQLINTEGER room, SQLINTEGER* length,
                   bool wide) {
    auto& descriptor = as<Descriptor>(handle);
    if (descriptor.role == Descriptor::Role::RowFacts && (number > 0 || field == SQL_DESC_COUNT)) {
        // Text goes into the program's buffer and a number into fact, so a text field has to be in
        // this list to be handed that buffer.
        const bool isText = field == SQL_DESC_NAME || field == SQL_DESC_LABEL || field == SQL_DESC_TYPE_NAME ||
                            field == SQL_DESC_BASE_COLUMN_NAME || field == SQL_DESC_BASE_TABLE_NAME || field == SQL_DESC_TABLE_NAME ||
                            field == SQL_DESC_LOCAL_TYPE_NAME || field == SQL_DESC_SCHEMA_NAME || field == SQL_DESC_CATALOG_NAME;
        SQLSMALLINT said = 0;
        SQLLEN fact = 0;
        const auto ask = wide ? SQLColAttributeW : SQLColAttribute;
        const SQLRETURN result =
            ask(static_cast<Handle*>(descriptor.statement), static_cast<SQLUSMALLINT>(number), static_cast<SQLUSMALLINT>(field),
                isText ? value : nullptr, static_cast<SQLSMALLINT>(room), &said, &fact);
        if (length) *length = isText ? said : SQLINTEGER(sizeof(SQLSMALLINT));
        if (!isText && value) {
            // These three are copied in the full width of SQLLEN, the others as SQLSMALLINT; the
            // program's variable must match, since memcpy writes that many bytes.
            if (field == SQL_DESC_LENGTH || field == SQL_DESC_DISPLAY_SIZE || field == SQL_DESC_OCTET_LENGTH)
                std::memcpy(value, &fact, sizeof fact);
            else {
                const auto small = static_cast<SQLSMALLINT>(fact);
                std::memcpy(value, &small, sizeof small);
            }
        }
        return result;
    }
    return guarded<Descriptor>(handle, [&](Descriptor& d) {
        // Copies a fact in the width of its own type, so the casts in the returns below decide how
        // many bytes reach the program.
        const auto put = [&](auto fact) {
            if (value) std::memcpy(value, &fact, sizeof fact);
            if (length) *length = sizeof fact;
            return SQLRETURN(SQL_SUCCESS);
        };
        // A record outside the list reads as a default Binding and not as an error.
        const bool known = number > 0 && static_cast<std::size_t>(number) < d.bindings.size();
        const Binding binding = known ? d.bindings[static_cast<std::size_t>(number)] : Binding();
        switch (field) {
        // Four slots report 3. The empty list is tested first because its size minus one would
        // wrap around.
        case SQL_DESC_COUNT: return put(static_cast<SQLSMALLINT>(d.bindings.empty() ? 0 : d.bindings.size() - 1));
        case SQL_DESC_ALLOC_TYPE: return put(SQLSMALLINT(d.statement ? SQL_DESC_ALLOC_AUTO : SQL_DESC_ALLOC_USER));
        case SQL_DESC_ARRAY_SIZE: return put(d.arraySize);
        case SQL_DESC_BIND_TYPE: return put(static_cast<SQLINTEGER>(d.bindType));
        case SQL_DESC_BIND_OFFSET_PTR: return put(d.offset);
        // Chosen by role just as in setField, so a program reads back the pointer it set.
        case SQL_DESC_ARRAY_STATUS_PTR: return put(d.role == Descriptor::Role::Application ? d.operations : d.status);
        case SQL_DESC_ROWS_PROCESSED_PTR: return put(d.processed);
        case SQL_DESC_TYPE:
        case SQL_DESC_CONCISE_TYPE: return put(binding.cType);
        case SQL_DESC_DATA_PTR: return put(binding.data);
        case SQL_DESC_OCTET_LENGTH: return put(binding.room);
        case SQL_DESC_OCTET_LENGTH_PTR: return put(binding.length);
        case SQL_DESC_INDICATOR_PTR: return put(binding.indicator);
        case SQL_DESC_LENGTH: return put(binding.size);
        case SQL_DESC_PRECISION: return put(static_cast<SQLSMALLINT>(binding.size));
        case SQL_DESC_SCALE: return put(binding.digits);
        case SQL_DESC_PARAMETER_TYPE: return put(binding.direction);
        // The setter accepts record fields it does not keep, but reading one of them is an error.
        default: return d.fail("HY091", "Invalid descriptor field identifier");
        }
    });
}

} // namespace

} // namespace driver

extern "C" {

// The length of the value is ignored: setField stores no text, which is also why the narrow and
// wide forms do the same.
SQLRETURN SQL_API SQLSetDescField(SQLHDESC descriptor, SQLSMALLINT number, SQLSMALLINT field, SQLPOINTER value, SQLINTEGER) {
    return driver::setField(descriptor, number, field, value);
}
SQLRETURN SQL_API SQLSetDescFieldW(SQLHDESC descriptor, SQLSMALLINT number, SQLSMALLINT field, SQLPOINTER value, SQLINTEGER) {
    return driver::setField(descriptor, number, field, value);
}
SQLRETURN SQL_API SQLGetDescField(SQLHDESC descriptor, SQLSMALLINT number, SQLSMALLINT field, SQLPOINTER value, SQLINTEGER room,
                                  SQLINTEGER* length) {
    return driver::getField(descriptor, number, field, value, room, length, false);
}
SQLRETURN SQL_API SQLGetDescFieldW(SQLHDESC descriptor, SQLSMALLINT number, SQLSMALLINT field, SQLPOINTER value, SQLINTEGER room,
                                   SQLINTEGER* length) {
    return driver::getField(descriptor, number, field, value, room, length, true);
}

// Fills a record in one call. The unnamed argument, the subtype, is not used, and the record's
// direction and SQL type stay as they were.
SQLRETURN SQL_API SQLSetDescRec(SQLHDESC descriptor, SQLSMALLINT number, SQLSMALLINT type, SQLSMALLINT, SQLLEN length,
                                SQLSMALLINT precision, SQLSMALLINT scale, SQLPOINTER data, SQLLEN* size, SQLLEN* indicator) {
    return driver::guarded<driver::Descriptor>(descriptor, [&](driver::Descriptor& d) {
        driver::Binding& binding = d.at(static_cast<SQLUSMALLINT>(number));
        binding.cType = type;
        binding.room = length;
        binding.size = static_cast<SQLULEN>(precision);
        binding.digits = scale;
        binding.data = data;
        binding.length = size;
        binding.indicator = indicator;
        binding.bound = data != nullptr;
        return SQLRETURN(SQL_SUCCESS);
    });
}

// Role, statement, status and processed pointers stay the target's own. The copied bindings point
// at the same program buffers as the source's.
SQLRETURN SQL_API SQLCopyDesc(SQLHDESC from, SQLHDESC to) {
    return driver::guarded<driver::Descriptor>(to, [&](driver::Descriptor& target) {
        const auto& source = driver::as<driver::Descriptor>(from);
        target.bindings = source.bindings;
        target.arraySize = source.arraySize;
        target.bindType = source.bindType;
        target.offset = source.offset;
        target.operations = source.operations;
        return SQLRETURN(SQL_SUCCESS);
    });
}

} // extern "C"
