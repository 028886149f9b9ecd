#include "platform/office/office_profile.h"

#include "core/paths.h"

#include <QDir>
#include <QFile>
#include <QStandardPaths>
#include <QUrl>

#include <utility>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

QString officeProgram() { return QStandardPaths::findExecutable("soffice"); }

// No greeting, no question whether RTF should stay RTF. No macros, and no picture is fetched from where a document says:
// it comes from strangers, who would learn when it is read. The style sheet of a web page is fetched
// all the same, so the way out leads nowhere. Without a last version it would look for an older one's
// settings at each start, which takes longer than most conversions.
static const char settings[] = R"(<?xml version="1.0" encoding="UTF-8"?>
<oor:items xmlns:oor="http://openoffice.org/2001/registry" xmlns:xs="http://www.w3.org/2001/XMLSchema">
<item oor:path="/org.openoffice.Setup/Product"><prop oor:name="ooSetupLastVersion" oor:op="fuse"><value>99.0</value></prop></item>
<item oor:path="/org.openoffice.Office.Common/Misc"><prop oor:name="ShowTipOfTheDay" oor:op="fuse"><value>false</value></prop></item>
<item oor:path="/org.openoffice.Office.Common/Misc"><prop oor:name="FirstRun" oor:op="fuse"><value>false</value></prop></item>
<item oor:path="/org.openoffice.Office.Common/Save/Document"><prop oor:name="WarnAlienFormat" oor:op="fuse"><value>false</value></prop></item>
<item oor:path="/org.openoffice.Office.Common/Security/Scripting"><prop oor:name="MacroSecurityLevel" oor:op="fuse"><value>3</value></prop></item>
<item oor:path="/org.openoffice.Office.Common/Security/Scripting"><prop oor:name="DisableMacrosExecution" oor:op="fuse"><value>true</value></prop></item>
<item oor:path="/org.openoffice.Office.Common/Security/Scripting"><prop oor:name="BlockUntrustedRefererLinks" oor:op="fuse"><value>true</value></prop></item>
<item oor:path="/org.openoffice.Inet/Settings"><prop oor:name="ooInetProxyType" oor:op="fuse"><value>2</value></prop>
<prop oor:name="ooInetNoProxy" oor:op="fuse"><value></value></prop>
<prop oor:name="ooInetHTTPProxyName" oor:op="fuse"><value>127.0.0.1</value></prop>
<prop oor:name="ooInetHTTPProxyPort" oor:op="fuse"><value>9</value></prop>
<prop oor:name="ooInetHTTPSProxyName" oor:op="fuse"><value>127.0.0.1</value></prop>
<prop oor:name="ooInetHTTPSProxyPort" oor:op="fuse"><value>9</value></prop></item>
</oor:items>
)";

OfficeProfile::OfficeProfile() {
    const QString base = GetReadWritePathUser() + "office/";
    QDir().mkpath(base);
    for (int number = 1; number < 100; ++number) {
        folder_ = base + QString::number(number);
        lock_ = open(qPrintable(folder_ + ".used"), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
        if (lock_ < 0 || flock(lock_, LOCK_EX | LOCK_NB) == 0) break;
        close(std::exchange(lock_, -1));
    }
    QDir().mkpath(folder_ + "/user");
    QDir(folder_ + "/user/backup").removeRecursively(); // copies that it has made of documents, and left when it was ended
    QFile file(folder_ + "/user/registrymodifications.xcu");
    const bool isSafe = file.open(QIODevice::ReadOnly) && file.readAll().contains("ooInetProxyType"); // older ones lack it
    file.close();
    if (!isSafe && file.open(QIODevice::WriteOnly)) file.write(settings);
}

OfficeProfile::~OfficeProfile() {
    if (lock_ >= 0) close(lock_);
}

QStringList OfficeProfile::arguments() const {
    return {QString("-env:UserInstallation=") + QUrl::fromLocalFile(folder_).toString(QUrl::FullyEncoded), "--norestore", "--nologo"};
}
