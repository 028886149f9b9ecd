#pragma once

#include "engine/translator/translator.h"

#include <functional>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

namespace engine {

// Its parts lie in the files translate_*.cpp, and those for CONTAINS in full_text.cpp.
class Translator {
public:
    Translator(Program* program, Catalogue& catalogue, const TranslatorOptions& options, bool inlineConstants);

    struct Piece { // a translated expression
        std::string sql;
        DataType type;
        int binding = -1;    // it is this parameter and nothing more
        bool column = false; // it brings its own collation
        bool nullable = true;
        bool null = false; // the word NULL
        bool identity = false, computed = false;
        std::string table, baseColumn;
        std::string open; // a sum that may go on, as SQLite reads only some thirty levels of nesting
    };

    struct SourceColumn {
        std::string name, sqlName;
        DataType type;
        bool nullable = true, identity = false;
        const Expression* computed = nullptr;
        std::string table, baseColumn, mask;
    };

    struct SourceInfo {
        std::string alias;    // as the text calls it
        std::string name;     // the table
        std::string sqlAlias; // empty: columns stand alone
        std::vector<SourceColumn> columns;
        std::shared_ptr<const Table> table;
        std::shared_ptr<const Table> base; // of a query whose rows are changed through it; its column "row" says which
        bool recurs = false;               // the rows that a recursive query has found last
        std::string filter;                // which rows a security policy lets through, until a condition has it
    };

    struct Scope {
        Scope* outer = nullptr;
        std::vector<SourceInfo> sources;
        bool grouped = false;
        bool distinct = false;
        int aggregateDepth = 0;
        std::size_t hidden = 0;                 // the first sources, which an ON doesn't see
        std::unordered_set<std::string> groups; // what may stand outside an aggregate
        std::vector<std::string> loose;         // columns that stand outside and are not grouped
    };

    struct Shape {                                    // how a query's columns are wanted
        bool named = false;                           // AS c1, c2 ...
        const std::vector<DataType>* types = nullptr; // converted to these
        bool stores = false;
        bool single = false;                          // a value: more than one row is an error
        bool recurs = false;                          // a further column counts the depth of the recursion
        bool elements = false;                        // the rows of FOR XML
        bool exists = false;                          // only whether there is a row
        std::shared_ptr<const Table>* base = nullptr; // a further column names the row of this table
    };

    std::string query(const Query& query, Scope* outer, const Shape& shape, std::vector<Column>& columns,
                      std::vector<int>* variables = nullptr);
    std::string condition(const Expression& expression);
    Piece value(const Expression& expression);
    Piece converted(Piece piece, const DataType& type, bool stores = false, int style = -1, bool tryOnly = false);

    std::string insert(const Step& step);
    std::string update(const Step& step);
    std::string deletion(const Step& step);
    void knowCommons(const Query& with) { m_with.push_back(&with); }

    std::shared_ptr<Compiled> out;
    Scope* scope = nullptr;
    std::unordered_set<int> assigned; // variables that each row of this SELECT sets

private:
    friend struct InScope;
    friend struct InModule;

    // expressions
    Piece valueOf(const Expression& expression);
    Piece parameter(Binding binding);
    Piece constant(const Value& value, const DataType& type);
    Piece columnPiece(const SourceInfo& source, const SourceColumn& column);
    Piece column(const Expression& expression);
    void checkKnown(const std::string& table, const std::string& column) const; // since before the batch began
    Piece masked(Piece piece);
    Piece joinedTexts(const Piece& left, const Piece& right) const;
    Piece movedDate(Piece left, const char* operation, Piece right);
    Piece arithmetic(const Expression& expression);
    Piece caseOf(const Expression& expression);
    Piece literal(const Expression& expression);
    Piece variable(const Expression& expression);
    Piece conversion(const Expression& expression); // CAST and CONVERT
    int styleOf(const Expression& conversion);      // -1: none is given
    Piece call(const Expression& expression);
    Piece firstGiven(const Expression& expression);
    Piece nullIf(const Expression& expression);
    Piece choice(const Expression& expression);
    Piece chosen(const Expression& expression);
    Piece aggregate(const Expression& expression);
    Scope* scopeOf(const Expression& aggregate) const;
    bool aggregates(const Expression& expression) const; // over the rows of this very query
    Piece window(const Expression& expression);
    Piece joinedRows(const Expression& expression, Piece text);
    Piece scalar(const Expression& expression);
    Piece userFunction(const Expression& expression, const Module& module);
    std::string compare(Expression::Kind kind, Piece left, Piece right);
    static bool isAlike(const DataType& a, const DataType& b);     // they compare without a conversion
    void align(Piece& left, Piece& right);                         // converts one to the other's type, as far as needed
    Piece again(const Expression& expression, const Piece& first); // its value once more, with as little work
    void spend(std::size_t characters);
    static void checkComparable(const Piece& left, const Piece& right, const char* operation);
    bool isGiven(const Piece& piece) const; // the word NULL or a variable
    static bool isSameKind(const DataType& a, const DataType& b);
    bool beginsPlain(const Expression& pattern) const;
    std::string between(const Expression& expression);
    std::string like(const Expression& expression);
    std::string inList(const Expression& expression);
    std::string inQuery(const Expression& expression);
    std::string allOrAny(const Expression& expression);
    std::string contains(const Expression& expression);
    std::string signature(const std::string& sql) const;
    static std::string collated(const Piece& piece);
    static std::string whole(const Piece& piece); // with a check of its range
    static std::string checked(const std::string& sql, const DataType& type, char operation);
    static std::string continued(const Piece& sum, const DataType& type);

    // queries
    std::string plain(const Query& query, const Shape& shape, std::vector<Column>& columns, std::vector<int>* variables);
    struct Items {
        std::vector<std::string> sql, signatures; // for ORDER BY, which may repeat one
    };
    Items items(const Query& query, const Shape& shape, std::vector<Column>& columns, std::vector<int>* variables);
    void addItem(Items& items, Piece piece, std::string name, const Query& query, const Shape& shape, std::vector<Column>& columns);
    void addStar(Items& items, const std::string& source, const Query& query, const Shape& shape, std::vector<Column>& columns);
    bool isTopOne(const Query& query);
    std::string from(const Source& source);
    std::string fromList(const std::vector<std::unique_ptr<Source>>& sources);
    std::string table(const Source& source);
    std::string function(const Source& source);
    std::string applied(const Source& source);
    std::string derived(const Query& query, const std::vector<std::string>& names, const std::string& alias, const std::string& name,
                        Scope* outer = nullptr);
    std::string containsTable(const Source& source);
    struct Sorting { // by a column of the result, or by something else
        std::size_t position = 0;
        std::string expression;
        bool descending = false;
    };
    std::vector<Sorting> sortings(const Query& query, const std::vector<Column>& columns, const std::vector<std::string>& items,
                                  bool strict);
    static std::string orderBy(const std::vector<Sorting>& sortings);
    std::string withTies(const Query& query, const std::string& items, const std::string& rest, std::size_t columns,
                         const std::vector<Sorting>& sortings);
    std::string inOrder(const std::string& items, const std::string& rest);
    std::string furtherColumns(const Shape& shape, bool plain);
    static std::string rowOf(const SourceInfo& source); // what tells the row of its table
    static std::string exchanged(const std::string& sql, const Scope* from, const std::function<std::string(const std::string&)>& other);
    std::string groupBy(const Query& query);
    std::string limit(const Query& query, const std::string& rows);
    std::string recursive(const Query::Common& common, const std::string& alias);
    std::string xml(const Query& query, Scope* outer, const Shape& shape, std::vector<Column>& columns);
    SourceInfo sourceOf(const std::shared_ptr<const Table>& table, std::string alias);
    SourceInfo sourceOf(const std::vector<Column>& columns, const std::vector<std::string>& names, const std::string& alias,
                        const std::string& name);
    const Query::Common* common(const std::string& name) const;
    std::string filterOf(const SourceInfo& source);
    std::string filtered(std::string condition, std::size_t first, std::size_t end);
    static void checkOrder(const Query& inner); // a query inside another one has none of its own
    void checkDatabase(const Name& name) const;

    // changes
    std::shared_ptr<const Table> changeable(const Step& step);
    struct Target { // what a statement changes, perhaps through a query
        std::shared_ptr<const Table> table;
        SourceInfo source;
    };
    std::vector<int> givenColumns(const Step& step, const Target& target) const;
    std::string insertedRows(const Step& step, const Table& table, const std::vector<int>& columns, const std::string& defaults);
    int columnAt(const Table& table, const std::string& name) const;
    Piece defaultOf(const TableColumn& column);
    bool isQuery(const Name& name);
    std::string changed(const Step& step, Target& target);
    int targetColumn(const Target& target, const std::string& name) const;
    std::string choice(const Step& step, const Target& target); // WHERE
    std::string limited(const Step& step);

    Program* m_program;
    Catalogue& m_catalogue;
    const TranslatorOptions& m_options;
    bool m_inline; // constants stand in the text instead of parameters
    int m_aliases = 0;
    int m_depth = 0;
    std::size_t m_spent = 0;
    std::vector<const Query*> m_with;
    struct Recursion { // a common table that is being read and names itself
        const Query::Common* common;
        std::string name;
        std::vector<Column> columns;
    };
    std::vector<Recursion> m_recursions;
    int m_deepest = 100;                             // OPTION (MAXRECURSION ...)
    std::string m_changing;                          // the alias through which an UPDATE or DELETE changes a table
    std::string m_changed;                           // and the one that it has there
    const std::vector<Piece>* m_arguments = nullptr; // of the table function being read
    bool m_inModule = false;                         // a view or function reads: its owner may
    std::string m_mask;                              // of a column that the value being translated reads
    bool m_filters = true;                           // not in what a filter itself reads
    bool m_fullJoin = false;                         // either side may miss: its tables are filtered before
    Scope* m_beside = nullptr;                       // what a query in APPLY sees around it
    bool m_isChoice = false;                         // what isn't chosen converts nothing
    bool m_deeper = false;                           // the value will stand in a query within its own
};

struct InScope { // makes a scope the current one
    InScope(Translator& translator, Translator::Scope& scope) : m_translator(translator), m_before(translator.scope) {
        translator.scope = &scope;
    }
    ~InScope() { m_translator.scope = m_before; }
    Translator& m_translator;
    Translator::Scope* m_before;
};

struct InModule { // translates what a view or function reads, with these arguments
    InModule(Translator& translator, const std::vector<Translator::Piece>* arguments)
        : m_translator(translator), m_arguments(std::exchange(translator.m_arguments, arguments)),
          m_before(std::exchange(translator.m_inModule, true)) {}
    ~InModule() {
        m_translator.m_arguments = m_arguments;
        m_translator.m_inModule = m_before;
    }
    Translator& m_translator;
    const std::vector<Translator::Piece>* m_arguments;
    bool m_before;
};

bool isAggregate(const std::string& name);

// The engine's own functions, which need the catalogue or the session: object_id, columnproperty, error_number ...
std::optional<DataType> engineFunctionType(const std::string& name);

} // namespace engine
