#include "printing/dossiers.h"

#include "core/house_locale.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "printing/given_rows.h"
#include "screens/session/user.h"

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

void GiveCircumstances(PaperRun& run) {
    run.give("PayrollView", SQLBit(User.IsPayrollView));
    run.give("HideDOT", SQLBit(db1.Config(Key::HideDOT)));
    run.give("LimitedToBranches", SQLBit(db1.UsesBranchSecurity()));
    run.give("PrintedOn", QDateTime::currentDateTime().toString("MM-dd-yyyy 'at' HH:mm:ss"));
    run.give("PrintedBy", User.Name);
    run.give("Today", houseLocale.toString(QDate::currentDate(), "MMMM dd, yyyy"));
    const QString business = db1.ExecuteCommand("SELECT Business_Type FROM CFG_Domain WHERE Domain_ID = 'DOMAIN'").trimmed();
    run.give("PlacesTemporary", SQLBit(business == "T" || business == "B"));
    run.give("PlacesCareer", SQLBit(business == "P" || business == "B"));
    GiveRows(run);
    for (const char* unasked : {"Include_History", "Division_Details", "Contact_Details", "Order_Details", "Career_Details",
                                "Assignment_Details", "Merit_Details", "Satisfaction_Details", "Merit_ID", "Satisfaction_ID", "AsListed"})
        run.give(unasked, {}); // what not every dossier offers
}
