#include "printing/dossiers.h"

#include "core/sql.h"
#include "database/configuration.h"
#include "printing/given_rows.h"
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

void NotePrinted(const Paper& paper, const QStringList& keys) {
    static const QHash<QString, QString> columns{{"frmPrepareMeritEvaluation", "RAVL_Merit_Printed"},
                                                 {"frmPrepareEmployeeSatisfaction", "RAVL_Satisfaction_Printed"}};
    if (const QString column = columns.value(paper.name); !column.isEmpty())
        for (const QString& assignment : keys)
            db1.ExecuteCommand("UPDATE OrderAssignment SET " + column + " = CONVERT(varchar(10), GETDATE(), 101) " +
                               "WHERE Assignment_ID = " + QuotedStr(assignment.trimmed()));
}

void GiveCircumstances(PaperRun& run) {
    const auto yes = [](bool is) { return QString(is ? "1" : "0"); };
    run.give("PayrollView", yes(User.IsPayrollView));
    run.give("HideDOT", yes(db1.Config(Key::HideDOT)));
    run.give("LimitedToBranches", yes(db1.UsesBranchSecurity()));
    run.give("PrintedOn", QDateTime::currentDateTime().toString("MM-dd-yyyy 'at' HH:mm:ss"));
    run.give("PrintedBy", User.Name);
    run.give("Today", QLocale(QLocale::English).toString(QDate::currentDate(), "MMMM dd, yyyy"));
    const QString business =
        db1.ExecuteCommand("SELECT Business_Type FROM CFG_Domain WHERE Domain_ID = 'DOMAIN'").trimmed();
    run.give("PlacesTemporary", yes(business == "T" || business == "B"));
    run.give("PlacesCareer", yes(business == "P" || business == "B"));
    GiveRows(run);
    for (const char* unasked :
         {"Include_History", "Division_Details", "Contact_Details", "Order_Details", "Career_Details",
          "Assignment_Details", "Merit_Details", "Satisfaction_Details", "Merit_ID", "Satisfaction_ID"})
        run.give(unasked, {}); // what not every dossier offers
}
