/*
 * Provides what dossiers are printed from: the papers, read from the program's resources, and the
 * values and rows that a run needs. GiveCircumstances hands a PaperRun the facts about user,
 * office and day, together with the functions for rows that a single query can't deliver. Those
 * functions take their keys from the run, ask the database where needed and return a ResultSet
 * with named columns of text.
 */
#include "printing/dossiers.h"

#include "core/house_locale.h"
#include "core/sql.h"
#include "criteria/criteria.h"
#include "database/configuration.h"
#include "database/custom_captions.h"
#include "screens/records/record_context.h"
#include "screens/session/user.h"

#include <QDirIterator>
#include <QFile>

// The scores in two columns. A score that the office doesn't use is left out; one that is longer than its column gets
// all of them a line of their own.
static ResultSet testScores(PaperRun& run) {
    constexpr int Scores = 50, Width = 40;
    const auto score = [&](int number) { return run.value(QString("Score_%1").arg(number)); };
    const auto label = [](int number) { return CustomLabel(QString("Test_UD_%1").arg(number), "(user-defined)"); };
    const auto isUsed = [&](int number) {
        // Used means that there is a value or that the office has put a label of its own in place
        // of the default one.
        return !score(number).isEmpty() || !label(number).startsWith("(user-defined)", Qt::CaseInsensitive);
    };
    bool isLong = false;
    for (int i = 1; i <= Scores; ++i) isLong |= score(i).size() > Width;
    QList<QStringList> rows;
    const int lines = isLong ? Scores : Scores / 2;
    for (int i = 1; i <= lines; ++i) {
        // In two columns score 1 stands beside 26 and 25 beside 50. With a long score there are 50
        // lines, both halves of a line hold the same score, and IS_LONG tells which form it is.
        const int beside = isLong ? i : i + lines;
        // A line goes only when both of its scores are unused; an unused one beside a used one
        // stays in it.
        if (isUsed(i) || isUsed(beside)) rows.append({isLong ? "1" : "0", label(i), score(i), label(beside), score(beside)});
    }
    return ResultSet::ofTexts({"IS_LONG", "LEFT_LABEL", "LEFT_SCORE", "RIGHT_LABEL", "RIGHT_SCORE"}, rows);
}

// The qualities that an evaluation form asks for, each with four ratings. A mark ends the texts of each.
static ResultSet ratedQualities(PaperRun& run) {
    // The order matters below: a change of ComponentID starts a new quality, so its texts have to
    // come together.
    const ResultSet texts =
        db1.QueryWith("SELECT ComponentID, ColumnData FROM QORRAVLDefinitions WHERE RAVLType = ? ORDER BY ComponentID, SequenceID",
                      {run.value("RAVLType")});
    QList<QStringList> rows;
    QString quality;
    qsizetype column = 0;
    for (int row = 0; row < texts.rowCount(); ++row) {
        // Asking for isEmpty() gives the first text a row even if its ID is empty and thus equal
        // to the initial `quality`.
        if (const QString id = texts.value(row, 0); rows.isEmpty() || id != quality) {
            rows.append(QStringList(10));
            quality = id;
            column = 0;
        }
        // Columns go in pairs of name and meaning. The first text of a pair becomes the name,
        // later ones are joined to the meaning with a space before each, and a mark moves on from
        // 0 to 2, 4, 6 and 8. Further marks stay at 8, the last pair of the ten columns.
        if (const QString text = texts.value(row, 1); text == "//EOC//")
            column = std::min<qsizetype>(column + 2, 8);
        else if (QString& name = rows.last()[column]; name.isEmpty())
            name = text;
        else
            rows.last()[column + 1] += ' ' + text;
    }
    return ResultSet::ofTexts(
        {"QUALITY", "MEANING", "RATING1", "MEANING1", "RATING2", "MEANING2", "RATING3", "MEANING3", "RATING4", "MEANING4"}, rows);
}

// What can be asked and shown of candidates, as this agency's screens call it.
static QHash<QString, QString> columnNames() {
    QHash<QString, QString> names;
    // The keys become text because the queries' values, by which the names are looked up, are
    // texts.
    for (const SearchColumn& column : OfferedColumns(searchedEmployees, "SELECT * FROM ZMColumn ORDER BY ColumnKey"))
        names[QString::number(column.key)] = column.label;
    return names;
}

// Always gives one row of three titles; a column that wasn't chosen, or whose key has no name,
// leaves its title empty.
static ResultSet chosenColumns(PaperRun& run) {
    const QHash<QString, QString> names = columnNames();
    const ResultSet chosen =
        db1.QueryWith("SELECT Column_Number, ColumnKey FROM ZMColumnMaster WHERE ZentraMATCHKey = ? AND Column_Number IN (1, 2, 3)",
                      {run.value("ZentraMATCHKey")});
    QStringList titles(3);
    // The query lets only the numbers 1 to 3 through, which keeps the index within the three
    // titles.
    for (int row = 0; row < chosen.rowCount(); ++row) titles[chosen.value(row, 0).toInt() - 1] = names.value(chosen.value(row, 1));
    return ResultSet::ofTexts({"LABEL1", "LABEL2", "LABEL3"}, {titles});
}

// Puts a criterion's value into words by its SearchDataType, here `kind`; `codes` is its
// SearchIOTable. Kinds that aren't named pass unchanged.
static QString wantedValue(const QString& value, const QString& kind, const QString& codes, ValueFormats& formats) {
    if (kind == "IOCode") return formats.Shown(value, '+' + codes);
    if (kind == "SkillCode") return formats.Shown(value, "+IO_Skill");
    if (kind == "Money") return "$ " + value;
    if (kind == "YesNo") return value == "1" ? "Yes" : "No";
    return value;
}

// What a match asks for, in words.
static ResultSet matchCriteria(PaperRun& run) {
    static const QHash<QString, QString> conditions{
        {"=", "Equals"}, {"<", "Less Than"}, {">", "Greater Than"}, {"<=", "Less Than or equal to"}, {">=", "Greater Than or equal to"},
        {"IN", "IN"}};
    QList<QStringList> rows;
    ValueFormats formats;
    const QHash<QString, QString> names = columnNames();
    // Each table is sorted by itself and the quick one comes first, so the same group number can
    // turn up in two places of the result.
    for (const QString table : {"ZMCriteriaQuick", "ZMCriteriaAdvance"}) {
        const ResultSet criteria =
            db1.QueryWith("SELECT Group_Number, Column_ID, Condition, DataValue, SearchDataType, SearchIOTable FROM " + table +
                              " C JOIN ZMColumn ON ColumnKey = Column_ID WHERE ZentraMATCHKey = ? ORDER BY Group_Number, "
                              "SortPriority",
                          {run.value("ZentraMATCHKey")});
        for (int row = 0; row < criteria.rowCount(); ++row) {
            const QString condition = criteria.value(row, 2), kind = criteria.value(row, 4);
            QString value = criteria.value(row, 3);
            if (kind == "CustomerID")
                value = CustomerName(TQORContext::Customer, value) + " - " + value;
            else if (condition != "IN") // a list of values stands as it was typed
                value = wantedValue(value, kind, criteria.value(row, 5), formats);
            // A condition that isn't in the table above is worded by the kind of value: text is
            // contained, anything else is read as a skill.
            rows.append({criteria.value(row, 0), names.value(criteria.value(row, 1)),
                         conditions.value(condition, kind == "String" ? "Containing the text" : "This or more detailed skill"), value});
        }
    }
    return ResultSet::ofTexts({"GROUP_NUMBER", "LABEL", "CONDITION", "VALUE"}, rows);
}

// The rows that take more than a SELECT.
static void giveRows(PaperRun& run) {
    run.giveRows("TestScores", testScores);
    run.giveRows("RatedQualities", ratedQualities);
    run.giveRows("MatchCriteria", matchCriteria);
    run.giveRows("ChosenColumns", chosenColumns);
}

// Resources in a static library aren't registered by themselves, so this has to run before the
// folder is listed.
static void initResources() { Q_INIT_RESOURCE(printing); }

const Papers& DossierPapers() {
    // Read once, at the first call, and shared by all later ones. If reading throws, nothing is
    // kept and the next call starts anew.
    static const Papers papers = [] {
        initResources();
        Papers all;
        for (QDirIterator files(":/printing/papers"); files.hasNext();) {
            QFile file(files.next());
            // A file that can't be opened is passed over, whereas one that can't be understood
            // stops the whole reading, with its name put before the error.
            if (!file.open(QIODevice::ReadOnly)) continue;
            try {
                all.Add(Papers::Read(QString::fromUtf8(file.readAll())));
            } catch (const std::exception& error) {
                throw std::runtime_error(files.fileName().toStdString() + ", " + error.what());
            }
        }
        return all;
    }();
    return papers;
}

// Gives a run the values that don't depend on the person or order printed, and the functions for
// its special rows. Yes and no go through SQLBit.
void GiveCircumstances(PaperRun& run) {
    run.give("PayrollView", SQLBit(User.IsPayrollView));
    run.give("HideDOT", SQLBit(db1.Config(Key::HideDOT)));
    run.give("LimitedToBranches", SQLBit(db1.UsesBranchSecurity()));
    run.give("PrintedOn", QDateTime::currentDateTime().toString("MM-dd-yyyy 'at' HH:mm:ss"));
    run.give("PrintedBy", User.Name);
    run.give("Today", houseLocale.toString(QDate::currentDate(), "MMMM dd, yyyy"));
    const QString business = db1.ExecuteCommand("SELECT Business_Type FROM CFG_Domain WHERE Domain_ID = 'DOMAIN'").trimmed();
    // Type B sets both of these, T only the first and P only the second; with any other value
    // neither is set.
    run.give("PlacesTemporary", SQLBit(business == "T" || business == "B"));
    run.give("PlacesCareer", SQLBit(business == "P" || business == "B"));
    giveRows(run);
    for (const char* unasked : {"Include_History", "Division_Details", "Contact_Details", "Order_Details", "Career_Details",
                                "Assignment_Details", "Merit_Details", "Satisfaction_Details", "Merit_ID", "Satisfaction_ID", "AsListed"})
        run.give(unasked, {}); // what not every dossier offers
}
