/*
 * Tells in text what the views, tables and procedures of the database do, and compares that text
 * with one expected file for each kind. The constructor reads codes, triggers, definitions and
 * small tables from the catalogue; the methods that tell of a view, table or procedure work from
 * these maps. Each runs a statement as usual and then again with one thing changed, a parameter, a
 * column or a right, and reports what is otherwise. The trials on columns and rights are shared by
 * all three.
 */
#include "definitions.h"
#include "outcomes.h"
#include "support/files.h"

#include <sstream>

namespace {

// Turns a literal of SQL into what it stands for: 'E0000001' loses its quotes and NULL becomes
// empty. An empty text passes through, since index 0 of an empty string is its terminator and not
// a quote.
std::string bare(const std::string& value) { return value[0] == '\'' ? value.substr(1, value.size() - 2) : value == "NULL" ? "" : value; }

// How much has come of a call.
std::size_t much(const Outcome& outcome) {
    std::size_t values = 0;
    for (const auto& [name, row] : outcome) {
        // An outcome with a message counts as nothing, whatever else it holds, so a call that
        // complains never wins over one that gives a row.
        if (name == "says") return 0;
        // The 1 lets a row without values still count: two rows with three values and none give 4
        // + 1 = 5.
        values += 1 + row.size();
    }
    return values;
}

// A record of each context that the client names.
const std::map<std::string, std::string> records{{"'BP'", "'B0000001'"}, {"'CM'", "'C0000001'"}, {"'CT'", "'T0000001'"},
                                                 {"'DV'", "'D0000001'"}, {"'EM'", "'E0000001'"}, {"'OA'", "'A0000001'"},
                                                 {"'OM'", "'O0000001'"}};

// What only fits as the client puts it together.
const std::map<std::string, std::string> composed{
    {"@batches", "'2'"}, {"@dockeyset", "'AR.DocumentKey'"}, {"@status_list", "'/A/'"}, {"@weekending", "'01/05/2079'"}};

// The value in use and those to try in its place. A better value is swapped with the one in use,
// so none is lost and each is still reported.
struct Parameter {
    std::string name, value;
    std::vector<std::string> others;
    bool isKey;
};

// Long lines go on further in.
std::string wrapped(const std::string& text) {
    // Breaks each line at the last blank up to position 140 and puts a margin before the rest: 8
    // blanks if the line was itself indented, otherwise 4. A blank inside the margin is refused as
    // a place to break, because the line would get no shorter and the loop would not end.
    std::string all, line;
    for (std::istringstream lines(text); std::getline(lines, line);) {
        const std::string margin = line.starts_with(' ') ? "        " : "    ";
        for (std::size_t end; line.size() > 140 && (end = line.find_last_of(' ', 140)) > margin.size();
             line = margin + line.substr(end + 1))
            all += line.substr(0, end) + '\n';
        all += line + '\n';
    }
    return all;
}

// Holds what the catalogue says and the methods that turn it into text. A new object is made for
// each of the four kinds, so the maps are read again each time. Keys are in lower case except
// those of the small tables, which keep their names as the catalogue has them; look up the others
// through lower().
class Values : public TwoRecords, public testing::WithParamInterface<const char*> {
protected:
    // The order matters: the words are taken from the definitions, so these must be complete
    // first, and the tables are thinned out only when all their columns are known.
    Values() {
        // Keeps the smallest and the largest code that is not empty, quoted and ready for a
        // statement, under the column's name with an @ before it, so that a parameter of the same
        // name finds it. When several tables have a column of that name, the last one read counts.
        for (const auto& use : client->rows("SELECT ColumnName, C.name, CodeTable FROM CodeUse, syscolumns C "
                                            "WHERE C.id = OBJECT_ID(CodeTable) AND C.colid = 1"))
            for (const auto& [which, known] : {std::pair{"MIN(", &m_codes}, {"MAX(", &m_lastCodes}})
                (*known)['@' + lower(use[0])] =
                    '\'' + client->value(std::string("SELECT ") + which + use[1] + ") FROM " + use[2] + " WHERE " + use[1] + " > ''") +
                    '\'';
        for (const auto& trigger : client->rows("SELECT definition FROM sys.sql_modules M, sys.objects O WHERE O.object_id = M.object_id "
                                                "AND O.type = 'TR' ORDER BY O.name")) {
            // The table's name stands between the ON that follows TRIGGER and the next blank:
            // "CREATE TRIGGER T ON Orders FOR UPDATE" gives "orders". A trigger must be written
            // that way, for a line break after the name would become part of it.
            const std::size_t at = trigger[0].find(" ON ", trigger[0].find(" TRIGGER ")) + 4;
            m_triggers[lower(trigger[0].substr(at, trigger[0].find(' ', at) - at))].push_back(trigger[0]);
        }
        for (const auto& module : client->rows("SELECT O.name, M.definition FROM sys.objects O, sys.sql_modules M "
                                               "WHERE M.object_id = O.object_id AND O.type <> 'TR'"))
            definitions[lower(module[0])] = module[1];
        for (const auto& [name, definition] : definitions) m_words[name] = wordsOf(definition);
        for (const auto& column : owner.rows("SELECT O.name, C.name, T.name FROM sysobjects O, syscolumns C, systypes T "
                                             "WHERE O.type = 'U' AND C.id = O.id AND T.xusertype = C.xusertype"))
            m_tables[column[0]][column[1]] = column[2];
        // Keeps tables of 1 to 99 rows; for others the CASE gives NULL. The trials read a first
        // row from each table, which an empty one doesn't have.
        std::erase_if(m_tables, [&](const auto& table) {
            return owner.value("SELECT CASE WHEN COUNT(*) BETWEEN 1 AND 99 THEN 1 END FROM [" + table.first + "]") != "1";
        });
    }

    // The small tables that it reads or writes, also by views.
    std::vector<std::string> tablesOf(const std::string& definition) {
        // Holds the words found and also marks those already followed. A word that names a view or
        // procedure is followed into its own definition, but only the first time, so two that name
        // each other do not go round forever.
        std::set<std::string> words;
        // A lambda can't call itself by name, so it is handed to itself as the first argument.
        const auto read = [&](const auto& self, const std::set<std::string>& more) -> void {
            for (const std::string& word : more)
                if (words.insert(word).second && m_words.contains(word)) self(self, m_words[word]);
        };
        read(read, wordsOf(definition));
        std::vector<std::string> all;
        for (const auto& [table, columns] : m_tables)
            if (words.contains(lower(table))) all.push_back(table);
        return all;
    }

    // What is otherwise when a column that is compared there holds something else.
    std::vector<Change> changes(const std::string& statement, const std::string& definition, const Compared& compared,
                                const Outcome& usual) {
        std::vector<Change> all;
        const std::vector<std::string> tables = tablesOf(definition);
        Compared measures = measuresIn(definition);
        for (const std::string& table : tables) {
            for (const auto& [column, type] : m_tables[table]) {
                // Only a column that the definition compares with something can change the outcome
                // here. Keys are passed over unless they are codes.
                const auto values = compared.find(lower(column));
                if (values == compared.end() || column == "Schedule_Weekly_Hours" || // which lie on other days each day
                    (isKey(column) && !m_codes.contains('@' + lower(column))))
                    continue;
                const std::string was = shown(owner.value("SELECT TOP 1 [" + column + "] FROM [" + table + ']'));
                // Runs the statement with the column set to the value and notes what differs from
                // the usual outcome. The value is SQL, the second text is what the report shows,
                // and they differ for dates.
                const auto set = [&](const std::string& value, const std::string& is) {
                    all.push_back({table + '.' + column, is.empty() ? "''" : is,
                                   otherwise(usual, after(statement, table, column, value), was, bare(is))});
                };
                // Columns compared with another column get that column's own value, so that the
                // two are equal. The first table with a column of that name and the same type
                // settles it, even if its value turns out to be NULL.
                for (const std::string& measure : measures[lower(column)]) // neither more nor less
                    for (const std::string& other : tables) {
                        const auto same =
                            std::ranges::find_if(m_tables[other], [&](const auto& one) { return lower(one.first) == measure; });
                        if (same == m_tables[other].end() || same->second != type) continue;
                        const std::string value = owner.value("SELECT TOP 1 [" + same->first + "] FROM [" + other + ']');
                        if (value != "NULL")
                            all.push_back({table + '.' + column, "as " + same->first,
                                           otherwise(usual, after(statement, table, column, '\'' + value + '\''), was, shown(value))});
                        break;
                    }
                // The days around today are worked out when the statement runs, while the report
                // says "today - 1", so the expected text holds on any date. Otherwise a bit is
                // turned, a column compared with no constant becomes empty or 0, and the rest take
                // each constant in turn.
                if (type.find("date") != std::string::npos)
                    for (const int days : {-1, 0, 1})
                        set("strftime('%Y-%m-%d 00:00:00.000', 'now', 'localtime', '" + std::to_string(days) + " day')",
                            days < 0   ? "today - 1"
                            : days > 0 ? "today + 1"
                                       : "today");
                else if (type == "bit")
                    set(was == "1" ? "0" : "1", was == "1" ? "0" : "1");
                else if (values->second.empty())
                    set(type.ends_with("char") ? "''" : "0", type.ends_with("char") ? "''" : "0");
                else
                    for (const std::string& value : values->second) set(value, value);
            }
        }
        std::set<std::string> rights = rightsIn(definition);
        // Here any one of several screens is enough, so they are joined into one entry and changed
        // together. Taking the right from a single screen would show no difference while another
        // still gives it.
        if (wordsOf(definition).contains("mayenterslips")) { // whoever may write in one of its screens
            std::string screens;
            for (const std::string& screen : rightsIn(definitions["mayenterslips"])) screens += (screens.empty() ? "" : ", ") + screen;
            rights.insert(screens);
        }
        // The WHERE travels inside the value and limits the change to these screens. The list is
        // set between commas, so in ", CM02, EM01," only a whole name such as ", CM02," is found
        // and not a part of one.
        for (const std::string& screens : rights)
            for (const std::string right : {"1", "2", "3"}) // to write, to read, and none
                all.push_back({"right to " + screens, right,
                               otherwise(usual, after(statement, "SecurityGroupObject", "AccessLevel",
                                                      right + " WHERE instr(', " + screens + ",', ', ' || Object_ID || ',')"))});
        return all;
    }

    // A view has no parameters, so only the columns it compares and the rights it asks for are
    // varied.
    std::string toldOfView(const std::string& name) {
        const std::string statement = "SELECT * FROM [" + name + ']', definition = definitions[lower(name)];
        const Outcome usual = after(statement);
        return told(name, usual, changes(statement, definition, comparedIn(definition), usual));
    }

    // Looks for the call that gives most, takes it as the usual one, and reports how each other
    // value, the further rows, another branch and changed columns differ from it. Returns an empty
    // text when the procedure may not be executed or needs a temporary table that isn't there,
    // which leaves it out of the report.
    std::string toldOfProcedure(const std::string& name) {
        // Where there is no procedure with _rows, the map gives an empty text and nothing is
        // added.
        std::string definition = definitions[lower(name)] + definitions[lower(name) + "_rows"];
        for (const std::string& word : m_words[lower(name)])
            if (word.starts_with("list_")) definition += definitions[word]; // what several lists share
        const Compared compared = comparedIn(definition);
        std::vector<Parameter> parameters = parametersOf(name, definition, compared);
        // Writes the list of arguments with at most one value replaced. The replaced one is known
        // by its address, so the pointer must lead into parameters itself and not to a copy. "its
        // key" becomes the record of the last context before it: after 'EM' it is 'E0000001'.
        const auto arguments = [&](const Parameter* changed = nullptr, const std::string& value = "") {
            std::string all, record = "''";
            for (const Parameter& one : parameters) {
                const std::string& given = &one == changed ? value : one.value;
                if (const auto context = records.find(given); context != records.end()) record = context->second;
                all += (all.empty() ? " " : ", ") + (given == "its key" ? record : given);
            }
            return all;
        };
        std::map<std::string, Outcome> known;
        // Each different list of arguments is run once and its outcome kept. The references stay
        // good while others are added, because a map doesn't move its entries.
        const auto call = [&](const std::string& given) -> const Outcome& {
            const auto [outcome, isNew] = known.try_emplace(given);
            if (isNew) outcome->second = after("EXECUTE " + name + given);
            return outcome->second;
        };

        // The call that most comes of is the usual one.
        const std::vector<Parameter> own = parameters;
        Outcome usual = call(arguments());
        // Goes through the parameters once and keeps each value that gives strictly more, so later
        // ones are tried on top of earlier gains and a tie leaves the first choice in place.
        const auto better = [&] {
            for (Parameter& one : parameters)
                for (std::string& value : one.others)
                    if (const Outcome& other = call(arguments(&one, value)); much(other) > much(usual)) {
                        usual = other;
                        std::swap(one.value, value);
                    }
        };
        better();
        // If no single change brings a row, all parameters but the keys take their first
        // alternative together, and the search begins again. If that fails too, the first choice
        // is restored, and its outcome comes from those already kept.
        if (much(usual) == 0) {
            for (Parameter& one : parameters)
                if (!one.others.empty() && !one.isKey) std::swap(one.value, one.others[0]); // what is left out by those who ask for all
            usual = call(arguments());
            better();
            if (much(usual) == 0) {
                parameters = own;
                usual = call(arguments());
            }
        }
        if (text(usual).starts_with("says The EXECUTE permission") || text(usual).starts_with("says Invalid object name '#")) return "";

        std::vector<Change> others;
        for (const Parameter& one : parameters)
            for (const std::string& value : one.others) {
                const Outcome& now = call(arguments(&one, value));
                // For keys, the fourth record, which doesn't exist, and any that gives a like
                // outcome are left out of the report; they were still tried above as a possible
                // usual call.
                if (one.isKey && (value.ends_with("0000004'") || isAlike(usual, now))) continue;
                others.push_back({one.name, value, otherwise(usual, now, bare(one.value), bare(value))});
            }
        if (definition.find("UNION") != std::string::npos) { // each row has a source of its own
            // Runs directly and not through call, which would return the kept outcome without
            // running anything, while the further rows are read right after it. The first row is
            // in the usual outcome, so further[0] is reported as row 2.
            after("EXECUTE " + name + arguments());
            for (std::size_t i = 0; i < further.size(); ++i)
                others.push_back({"row " + std::to_string(i + 2), "", text({{"shows", further[i]}})});
        }
        if (!name.starts_with("GRID_")) // these show less then
            others.push_back(
                {"in another branch", "",
                 otherwise(usual, after("EXECUTE " + name + arguments(), "PHYSICAL_SS_BRANCH_PRIVILEGE", "IsAccessList", "0"))});
        for (const Change& other : changes("EXECUTE " + name + arguments(), definition, compared, usual)) others.push_back(other);
        return told(name + arguments(), usual, others);
    }

    // What follows when a column of the first row changes, or the row goes, by the table's triggers.
    std::string toldOfTable(const std::string& table) {
        // A table without triggers gives an empty text, since nothing follows from its changes.
        const std::vector<std::string>& triggers = m_triggers[lower(table)];
        if (triggers.empty()) return "";
        const Rows columns = owner.rows("SELECT C.name, T.name, C.length FROM syscolumns C, systypes T WHERE C.id = OBJECT_ID('" + table +
                                        "') AND T.xusertype = C.xusertype ORDER BY C.colid");
        // The columns come in their order in the table, and the first is taken as the key. Every
        // statement below works on the row with the smallest key that isn't empty.
        const std::string key = '[' + columns[0][0] + ']',
                          first = " WHERE " + key + " = (SELECT MIN(" + key + ") FROM [" + table + "] WHERE " + key + " > '')";
        std::vector<Change> all;
        for (const auto& column : columns) {
            const std::string name = lower(column[0]);
            std::set<std::string> values;
            std::vector<std::string> asking; // whether just this column has changed
            for (const std::string& trigger : triggers) {
                const bool keepsCodes = trigger.find("ReplaceCode") != std::string::npos;
                // Triggers that mention ReplaceCode are tried on the first column alone, the
                // others on the columns after it that they name.
                if (keepsCodes != (&column == &columns[0]) || (!keepsCodes && !wordsOf(trigger).contains(name))) continue;
                values.merge(newValues(column));
                if (!keepsCodes && column[1] != "bit") values.merge(comparedIn(trigger)[name]);
                // Such a trigger may act differently when other columns hold something else, so
                // those it compares are varied too, further down.
                if (lower(trigger).find("update(" + name + ')') != std::string::npos) asking.push_back(trigger);
            }
            for (const std::string& value : values) {
                // Turns the words of the report into SQL: "today - 1" becomes CONVERT(date,
                // GETDATE() - 1), since what follows the first five letters is kept, and "turned"
                // becomes 1 minus the column.
                const std::string set = value.starts_with("today") ? "CONVERT(date, GETDATE()" + value.substr(5) + ')'
                                        : value == "turned"        ? "1 - [" + column[0] + ']'
                                                                   : value;
                const std::string statement = "UPDATE [" + table + "] SET [" + column[0] + "] = " + set + first;
                const Outcome usual = after(statement);
                // The changed column itself is taken out, so what is told is the work of the
                // triggers.
                all.push_back({column[0], value, text(besides(column[0], table, usual))});
                for (const std::string& trigger : asking)
                    for (const Change& change : changes(statement, trigger, comparedIn(trigger), usual))
                        if (change.name != table + '.' + column[0])
                            all.push_back({column[0] + ' ' + value + " with " + change.name, change.value, change.outcome});
            }
        }
        all.push_back({"deleted", "", text(after("DELETE FROM [" + table + ']' + first))});
        return told(table, {}, all);
    }

    std::map<std::string, std::string> definitions;

private:
    // Gives values unlike those of the first row, from the column's name, type and length. The
    // order of the checks matters: a geolocation key also ends in "key" and must be caught before
    // the general rule, which points to the second record. A plain text becomes 'Other' cut to the
    // length, so 'Oth' for 3.
    std::set<std::string> newValues(const Rows::value_type& column) {
        if (column[1].find("date") != std::string::npos) return {"NULL", "today - 1", "today", "today + 1"};
        if (column[1] == "bit") return {"turned"};
        if (lower(column[0]).ends_with("geolocationkey")) return {"60601"}; // a place, whose name follows
        if (isKey(column[0]) && column[2] == "8") return {keyNamed(column[0], 2)};
        if (!column[1].ends_with("char")) return {"77"};
        if (const auto code = m_lastCodes.find('@' + lower(column[0])); code != m_lastCodes.end()) return {code->second};
        return {'\'' + std::string("Other").substr(0, std::stoul(column[2])) + '\''};
    }

    // Works on its own copy, so the caller still has the whole outcome to compare with. Entries
    // left without values are dropped, except those that begin with "gone", which say something
    // even when empty.
    static Outcome besides(const std::string& column, const std::string& table, Outcome outcome) {
        for (auto& [name, row] : outcome)
            if (name.starts_with(table + ' ')) std::erase_if(row, [&](const auto& one) { return one.first == column; });
        std::erase_if(outcome, [](const auto& one) { return one.second.empty() && !one.first.starts_with("gone"); });
        return outcome;
    }

    // Chooses for each parameter a first value and those to try after it, from its name, type and
    // length and from the columns it is compared with. The compared values come as a copy because
    // looking up a missing name adds an entry.
    std::vector<Parameter> parametersOf(const std::string& procedure, const std::string& definition, Compared compared) {
        std::vector<Parameter> all;
        Compared partners = partnersIn(definition);
        const std::vector<std::string> tables = tablesOf(definition);
        for (const auto& row :
             client->rows("SELECT C.name, T.name, C.length, C.colid FROM syscolumns C, systypes T WHERE C.id = OBJECT_ID('" + procedure +
                          "') AND T.xusertype = C.xusertype ORDER BY C.colid")) {
            const std::string name = lower(row[0]);
            const auto names = [&](const char* part) { return name.find(part) != std::string::npos; };
            const auto code = m_codes.find(name);
            // A parameter @key belongs to a context only if an earlier one already has a context
            // as its value, so the parameters must be read in their order. In a record's key,
            // character 1 is the letter after the quote, and 'K' means that no known word was
            // found.
            const bool isText = row[1].ends_with("char"), isDate = row[1].find("date") != std::string::npos,
                       isContext = row[2] == "2" && (names("context") || names("kind") || names("scope") || names("type")),
                       isOfContext = name == "@key" && std::ranges::any_of(all, [](const auto&one) { return records.contains(one.value); });
            const std::string partner = name == "@new_id" ? "employee" : partners[name].empty() ? "" : *partners[name].begin();
            const bool isRecord = isText && row[2] == "8" && (isKey(name) || isKey(partner) || keyNamed(name, 1)[1] != 'K');
            // The first rule that fits decides, and its first value becomes the usual one. For a
            // record the parameter's name is searched before its partner and the procedure,
            // because the earliest word wins: @key in a procedure named GRID_Vendor gives
            // 'V0000001'. A text that fits nothing gets its own name, cut to its length.
            std::vector<std::string> values;
            if (name == "@sortorder")
                values = {"'1'"};
            else if (isDate)
                values = {names("end") || names("last") || names("to") ? "'2021-04-30'" : "'2021-01-01'", "'2021-01-11'", "NULL"};
            else if (isOfContext)
                values = {"its key"};
            else if (isContext)
                for (const auto& [context, record] : records) values.push_back(context);
            else if (isRecord)
                for (const int number : {1, 2, 3, 4}) values.push_back(keyNamed(name + partner + procedure, number)); // there is no fourth
            else if (const auto whole = composed.find(name); whole != composed.end())
                values = {whole->second, "''"};
            else if (!isText)
                values = {"1", "0", "2"};
            else if (code != m_codes.end())
                values = {code->second, "''"};
            else if (names("user") || names("owner"))
                values = {"'demo'", "'*'"};
            else
                values = {'\'' + row[0].substr(1, std::stoul(row[2])) + '\'', "''"};
            // Adds only at the end and only what is new, so the first value stays the usual one.
            const auto add = [&](const std::string& value) {
                if (std::ranges::find(values, value) == values.end()) values.push_back(value);
            };
            for (const std::string& column : partners[name])
                if (const auto own = m_codes.find('@' + column); own != m_codes.end() && isText)
                    add(own->second), add(m_lastCodes[own->first]);
            const bool isNamed = isRecord && values[0][1] != 'K';
            // Parameters whose value is already settled by a record, a context or a sort order get
            // no more; the others also try what the first rows hold in the columns they are
            // compared with, cut to their length, and the constants of the definition.
            if (!isNamed && !isContext && !isOfContext && name != "@sortorder" && !row[1].ends_with("binary")) {
                for (const std::string& table : tables) // what finds the first record
                    for (const auto& [column, type] : m_tables[table])
                        if (partners[name].contains(lower(column))) {
                            const std::string value =
                                owner.value("SELECT TOP 1 CONVERT(varchar(99), [" + column + "], 121) FROM [" + table + ']');
                            if (value != "NULL" && value != "")
                                add(isText ? '\'' + value.substr(0, std::stoul(row[2])) + '\'' : isDate ? '\'' + value + '\'' : value);
                        }
                if (const std::string known = valueFor(row[0]); known != "''") add(known);
                for (const std::string& value : compared[name]) add(value);
            }
            // Matches a declaration such as "@Days int = 7". DEFAULT goes in second place, which
            // makes it the first alternative and so the one taken when the usual call brings
            // nothing.
            if (std::regex_search(definition, std::regex(row[0] + " [\\w()]+ = "))) values.insert(values.begin() + 1, "DEFAULT");
            all.push_back({row[0], values[0], {values.begin() + 1, values.end()}, isRecord || isKey(name)});
        }
        return all;
    }

    // The smallest and the largest code for each column that uses codes, as quoted literals. Both
    // are filled together, so a name found in one is also in the other.
    std::map<std::string, std::string> m_codes, m_lastCodes;
    std::map<std::string, std::vector<std::string>> m_triggers; // of each table
    std::map<std::string, std::set<std::string>> m_words;
    std::map<std::string, std::map<std::string, std::string>> m_tables; // of a few rows, and the types of their columns
};

} // namespace

// What comes of each view, list and other procedure, and what is otherwise when one parameter or a column that it asks for has another
// value. New ones are found in the catalogue.
TEST_P(Values, StandInTheirColumns) {
    std::string all;
    // In LIKE a bare underscore stands for any character, so it is put in brackets to mean itself.
    // Lists and procedures share a type and are parted by the name alone.
    static const std::map<std::string, std::string> kinds{
        {"views", "type = 'V' AND name NOT IN ('WorkingDay', 'WorkAnniversary', 'QORSysFileIOIni')"},
        {"tables", "type = 'U' AND name <> 'CodeGeoLocation'"},
        {"lists", "type = 'P' AND name LIKE 'GRID[_]%'"},
        {"procedures", "type = 'P' AND name NOT LIKE 'GRID[_]%'"}};
    // Sorting by name keeps the text in the same order from run to run. Only the first letter of
    // the type is compared: V for a view, U for a table, and otherwise a procedure.
    for (const auto& module : client->rows("SELECT name, type FROM sysobjects WHERE " + kinds.at(GetParam()) + " ORDER BY name"))
        all += module[1][0] == 'V' ? toldOfView(module[0]) : module[1][0] == 'U' ? toldOfTable(module[0]) : toldOfProcedure(module[0]);
    ExpectAsIn(QString("schema/%1.txt").arg(GetParam()), QString::fromStdString(wrapped(all)));
}

// Each word chooses the condition in kinds, names the expected file and becomes part of the test's
// name. A new one needs its entry in kinds, or at() throws, and may hold only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(Of, Values, testing::Values("views", "tables", "lists", "procedures"),
                         [](const auto& info) { return info.param; });
