#include "screens/session/settings.h"

#include "core/messages.h"
#include "database/configuration.h"

SessionSettings Settings;
const QString SessionSettings::productQuestion = "SELECT BuildMarketing FROM CFG_Configuration";

void SessionSettings::Read() {
    db1.ForgetSettings();
    if (const QString name = db1.ExecuteCommand(productQuestion); !name.isEmpty()) productName = name;
    rateBasisOT = qMax(0.0, db1.Config(Key::RateBasisOT).toDouble());
    rateBasisDT = qMax(0.0, db1.Config(Key::RateBasisDT).toDouble());
    if ((rateBasisOT == 0) != (rateBasisDT == 0))
        showError("Your system administrator has misconfigured the rate basis \r"
                  "settings for overtime and doubletime.\r\r"
                  "See System Configuration key: Calvane\\RateBasisOT\r"
                  "and System Configuration key: Calvane\\RateBasisDT\r\r"
                  "Failure to correct these settings may cause problems \r"
                  "calculating bill and pay rates for orders, assignments, \r"
                  "and assignment offers.");
    markup = db1.Config(Key::RateBasis).compare(u"markup", Qt::CaseInsensitive) == 0;
    usingQUELS = db1.Config(Key::PayrollType).compare(u"DYN-QUEL", Qt::CaseInsensitive) == 0;
}
