#pragma once

#include "engine/engine.h"
#include "engine/parser/lexer.h"

#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

// What the parser makes of a text: a flat list of steps with jumps, whose queries and expressions are trees.

namespace engine {

struct Query;
struct Compiled; // translated to SQLite, kept where it is used again

struct Name { // [server.][database.][schema.]object
    std::string database, schema, object;
    int line = 0;
    bool empty() const { return object.empty(); }
    bool temporary() const { return !object.empty() && (object[0] == '#' || object[0] == '@'); }
};

struct Expression {
    enum class Kind : std::uint8_t {
        Null,
        Literal,
        Constant,
        Variable,
        Global,
        Column,
        Star,
        Minus,
        BitNot,
        Add,
        Subtract,
        Multiply,
        Divide,
        Modulo,
        BitAnd,
        BitOr,
        BitXor,
        Concatenate,
        Equal,
        NotEqual,
        Less,
        LessEqual,
        Greater,
        GreaterEqual,
        And,
        Or,
        Not,
        IsNull,
        IsNotNull,
        Like,
        Between,
        InList,
        InQuery,
        Exists,
        Any,
        All,
        Scalar, // a sub-query as a value
        Case,   // arguments: [operand,] condition, value, ..., [else]
        Call,
        Convert,
        Collate,
        Contains,
        Default,
    };
    Kind kind = Kind::Null;
    bool negated = false;    // NOT LIKE, NOT IN, NOT BETWEEN
    bool distinct = false;   // COUNT(DISTINCT x)
    bool hasOperand = false; // CASE x WHEN
    bool hasElse = false;
    bool tryOnly = false; // TRY_CONVERT
    bool over = false;    // a window function
    bool changed = false; // the column that += changes, whatever other tables have
    int index = -1;       // of the literal or variable
    int line = 0;
    Expression::Kind comparison = Kind::Equal; // of Any and All
    std::string name;                          // column, function, global variable
    Name qualifier;                            // table of a column, schema of a function
    std::vector<std::unique_ptr<Expression>> arguments;
    std::unique_ptr<Query> query;
    DataType type;                                                   // of a Constant and Convert
    Value value;                                                     // of a Constant
    std::vector<std::pair<std::unique_ptr<Expression>, bool>> order; // OVER and WITHIN GROUP (ORDER BY ...), true: descending
    std::vector<std::unique_ptr<Expression>> partition;
    std::string frame; // ROWS BETWEEN ... AND ...
    mutable std::shared_ptr<Compiled> compiled;

    ~Expression();
};
using ExpressionPtr = std::unique_ptr<Expression>;

struct Source { // an entry of FROM
    enum class Kind : std::uint8_t { Table, Derived, Join, Function };
    enum class Join : std::uint8_t { Inner, Left, Right, Full, Cross, Pairs }; // Pairs: row by row
    Kind kind = Kind::Table;
    Join join = Join::Inner;
    Name name;
    std::string alias;
    std::vector<std::string> columnNames; // of a derived table
    std::unique_ptr<Query> query;
    std::unique_ptr<Source> left, right;
    ExpressionPtr on;
    std::vector<ExpressionPtr> arguments; // of a table function: CONTAINSTABLE(table, column, condition)
    bool applies = false;                 // a join whose right side sees the rows of its left one: APPLY
    ~Source();
};

struct Item { // of a select list
    ExpressionPtr expression;
    std::string alias;
    int variable = -1;                    // SELECT @x = ...
    std::int64_t seed = 1, increment = 0; // IDENTITY(int, 1, 1) AS n, for SELECT ... INTO; 0: it is none
};

struct Order {
    ExpressionPtr expression;
    bool descending = false;
};

struct Query {
    // A plain SELECT, or two queries joined by a set operator.
    enum class Set : std::uint8_t { None, Union, UnionAll, Except, Intersect };
    Set set = Set::None;
    std::unique_ptr<Query> left, right;

    bool distinct = false;
    bool topPercent = false;
    bool topTies = false;
    ExpressionPtr top;
    std::vector<Item> items;
    Name into;
    std::vector<std::unique_ptr<Source>> from;
    ExpressionPtr where, having;
    std::vector<ExpressionPtr> group;
    std::vector<Order> order;
    ExpressionPtr offset, fetch;

    struct Common {
        std::string name;
        std::vector<std::string> columns;
        std::shared_ptr<Query> query;
    };
    std::vector<Common> with;
    int recursion = 100; // OPTION (MAXRECURSION ...); 0: without end
    struct Xml {         // FOR XML PATH('row'), TYPE, ROOT('root')
        std::string row, root;
        bool typed = false;
        bool plain = false; // .value('.', ...) takes the text out of it again
    };
    std::unique_ptr<Xml> xml;
    int line = 0;
};
using QueryPtr = std::unique_ptr<Query>;

struct ColumnDefinition {
    std::string name;
    DataType type;
    std::string typeName; // of a user-defined type, not yet looked up
    bool nullable = true, nullableGiven = false;
    bool identity = false;
    bool fills = false; // WITH VALUES: rows that are there get the default as well
    std::int64_t seed = 1, increment = 1;
    std::string defaultText, defaultName, computedText;
    std::string mask; // MASKED WITH (FUNCTION = ...)
};

struct Constraint {
    enum class Kind : std::uint8_t { Primary, Unique, Foreign, Check, Default };
    Kind kind = Kind::Check;
    std::string name;
    std::vector<std::string> columns;
    Name target; // of a foreign key
    std::vector<std::string> targetColumns;
    std::string onDelete, onUpdate;
    std::string text; // of a check or default
};

struct Assignment {
    std::string column;
    int variable = -1;
    ExpressionPtr value;
};

struct Argument { // of EXEC
    std::string name;
    ExpressionPtr value;
    bool output = false;
    bool isDefault = false;
};

struct Step {
    enum class Kind : std::uint8_t {
        Nothing,
        Select,
        Insert,
        Update,
        Delete,
        Truncate,
        Set,
        Declare,
        Jump,
        JumpUnless,
        EndCatch,
        Return,
        Execute,
        ExecuteText,
        Print,
        RaiseError,
        Throw,
        WaitFor,
        Begin,
        Commit,
        Rollback,
        Save,
        Option,
        Use,
        CreateTable,
        AlterTable,
        DropObject,
        CreateIndex,
        DropIndex,
        CreateModule,
        CreateType,
        Login,
        Backup,
        CheckDatabase,
        Permission,
        FullText,
        SecurityPolicy,
        DeclareCursor,
        OpenCursor,
        FetchCursor,
        CloseCursor,
        DeallocateCursor,
        Checkpoint,
        Statistics,
    };
    Kind kind = Kind::Nothing;
    int line = 0;
    int target = -1;    // of a jump
    int variable = -1;  // SET @x =, EXEC @x =
    bool flag = false;  // SET ... ON, CREATE UNIQUE, IF EXISTS, ALTER instead of CREATE
    bool locks = false; // reads WITH (UPDLOCK): nobody may change the rows until the transaction ends
    Name name;
    std::string word; // option, kind of object, cursor, savepoint
    std::string text; // of a module
    QueryPtr query;   // SELECT, the source of INSERT, the cursor's query
    ExpressionPtr expression;
    std::vector<ExpressionPtr> expressions;       // of RAISERROR
    std::vector<std::string> columns;             // of INSERT and CREATE INDEX
    std::vector<std::vector<ExpressionPtr>> rows; // of VALUES
    std::vector<Assignment> assignments;
    std::vector<std::unique_ptr<Source>> from;
    std::vector<Argument> arguments;
    std::vector<ColumnDefinition> definitions;
    std::vector<Constraint> constraints;
    std::vector<int> variables;   // FETCH ... INTO
    std::vector<Name> names;      // DROP TABLE a, b
    std::unique_ptr<Step> report; // OUTPUT: what reads the changed rows
    std::unique_ptr<Step> source; // INSERT ... EXEC
    QueryPtr with;                // WITH ... before INSERT, UPDATE or DELETE: a query of nothing else
    std::shared_ptr<Compiled> compiled;
};

struct VariableDefinition {
    std::string name;
    DataType type;
    std::string typeName;
};

struct Program {
    struct Try { // an error at a step from begin to end goes on at handler
        int begin = 0, end = 0, handler = 0;
    };
    std::vector<Step> steps;
    std::vector<Try> tries;                    // inner ones first
    std::vector<VariableDefinition> variables; // the first ones are the parameters
    std::vector<Literal> literals;
    std::vector<bool> fixed; // literals whose value shaped the translation: another value needs another program

    // The literals of the text that is translated now; the fixed ones are the same in every text of this program.
    void take(const std::vector<Literal>& current);
    void dropLong(); // a document in a text is not kept with the program

    std::unordered_set<std::string> added; // "table.column", which it can't name itself

    int markers = 0; // ? in the text, the variables "?1", "?2" ...
    std::string procedure;
    DataType returns; // of a function
    bool ansiNulls = true;
};

struct ModuleParameter {
    std::string name;
    DataType type;
    std::string typeName;
    bool output = false;
    bool hasDefault = false;
    Value defaultValue;
};

// CREATE PROCEDURE, FUNCTION, VIEW or TRIGGER, read again from its text.
struct Module {
    enum class Kind : std::uint8_t { Procedure, Function, TableFunction, View, Trigger };
    Kind kind = Kind::Procedure;
    Name name;
    std::vector<ModuleParameter> parameters;
    DataType returns;
    std::string returnsTypeName;
    std::shared_ptr<Program> program;
    std::shared_ptr<Query> query; // of a view
    std::vector<std::string> columns;
    Name table; // of a trigger
    bool onInsert = false, onUpdate = false, onDelete = false;
    bool ansiNulls = true;
    bool asOwner = false; // WITH EXECUTE AS OWNER

    int parameterOf(const Argument& argument, std::size_t position) const { // -1: it has none
        for (std::size_t i = 0; i < parameters.size(); ++i)
            if (argument.name.empty() ? i == position : equalsNoCase(parameters[i].name, argument.name)) return static_cast<int>(i);
        return -1;
    }
};

} // namespace engine
