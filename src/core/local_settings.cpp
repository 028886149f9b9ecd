/*
 * Opens WORK.ini anew for each call and keeps nothing between calls, so a value changed elsewhere
 * shows at the next read.
 */
#include "core/local_settings.h"

#include "core/ini_file.h"
#include "core/paths.h"

bool LocalConfig(const LocalSetting<bool>& setting) {
    return TIniFile(WorkIniFile()).ReadBool(setting.section, setting.key, setting.otherwise);
}

int LocalConfig(const LocalSetting<int>& setting) {
    return TIniFile(WorkIniFile()).ReadInteger(setting.section, setting.key, setting.otherwise);
}

QString LocalConfig(const LocalSetting<const char*>& setting) {
    const QString text = TIniFile(WorkIniFile()).ReadString(setting.section, setting.key).trimmed();
    return text.isEmpty() || text.compare("NONE", Qt::CaseInsensitive) == 0 ? QString::fromUtf8(setting.otherwise) : text;
}

bool StoreLocalConfig(const LocalSetting<const char*>& setting, const QString& value) {
    TIniFile file(WorkIniFile());
    file.WriteString(setting.section, setting.key, value);
    // Saved here because the destructor can't return a result; when this fails, the destructor
    // tries once more.
    return file.Save();
}
