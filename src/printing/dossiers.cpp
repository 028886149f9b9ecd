#include "printing/dossiers.h"

#include "database/configuration.h"
#include "database/custom_captions.h"
#include "screens/user.h"

#include <QDirIterator>
#include <QFile>

static void initResources() { Q_INIT_RESOURCE(printing); }

const Papers& DossierPapers() {
    static const Papers papers = [] {
        initResources();
        Papers all;
        for (QDirIterator files(":/printing/papers"); files.hasNext();) {
            QFile file(files.next());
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

// The scores in two columns. A score that the office doesn't use is left out; one that is longer than its column gets
// all of them a line of their own.
static ResultSet testScores(PaperRun& run) {
    constexpr int Scores = 50, Width = 40;
    const auto score = [&](int number) { return run.value(QString("Score_%1").arg(number)); };
    const auto label = [](int number) { return CustomLabel(QString("Test_UD_%1").arg(number), "(user-defined)"); };
    const auto isUsed = [&](int number) {
        return !score(number).isEmpty() || !label(number).startsWith("(user-defined)", Qt::CaseInsensitive);
    };
    bool isLong = false;
    for (int i = 1; i <= Scores; ++i) isLong |= score(i).size() > Width;
    QList<QStringList> rows;
    const int lines = isLong ? Scores : Scores / 2;
    for (int i = 1; i <= lines; ++i) {
        const int beside = isLong ? i : i + lines;
        if (isUsed(i) || isUsed(beside))
            rows.append({isLong ? "1" : "0", label(i), score(i), label(beside), score(beside)});
    }
    return ResultSet::ofTexts({"IS_LONG", "LEFT_LABEL", "LEFT_SCORE", "RIGHT_LABEL", "RIGHT_SCORE"}, rows);
}

void GiveCircumstances(PaperRun& run) {
    const auto yes = [](bool is) { return QString(is ? "1" : "0"); };
    run.give("PayrollView", yes(User.IsPayrollView));
    run.give("HideDOT", yes(db1.Config(Key::HideDOT)));
    const QString business =
        db1.ExecuteCommand("SELECT Business_Type FROM CFG_Domain WHERE Domain_ID = 'DOMAIN'").trimmed();
    run.give("PlacesTemporary", yes(business == "T" || business == "B"));
    run.give("PlacesCareer", yes(business == "P" || business == "B"));
    run.giveRows("TestScores", testScores);
    for (const char* unasked :
         {"Include_History", "Division_Details", "Contact_Details", "Order_Details", "Career_Details",
          "Assignment_Details", "Merit_Details", "Satisfaction_Details", "Merit_ID", "Satisfaction_ID"})
        run.give(unasked, {}); // what not every dossier offers
}
