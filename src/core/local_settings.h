#pragma once

#include <QString>

// What somebody sets for himself on this workstation, kept in WORK.ini:
//
//     if (LocalConfig(Local::ShowFirstAppointment)) ...
//     StoreLocalConfig(Local::ExportFolder, folder);
//
// A file that somebody has changed by hand may hold anything: what doesn't fit counts as empty.

// One key: its kind, and what holds while it is empty.
template <class T>
struct LocalSetting {
    const char *section, *key;
    T otherwise = {};
};

bool LocalConfig(const LocalSetting<bool>& setting);
int LocalConfig(const LocalSetting<int>& setting);
QString LocalConfig(const LocalSetting<const char*>& setting); // "NONE" is empty, too

bool StoreLocalConfig(const LocalSetting<const char*>& setting, const QString& value); // false: the file can't be written

// All keys but those whose name is put together (the external programs, a folder for each screen, a mail account for each
// login), and the sections in which one screen keeps all that it asks for.
namespace Local {

using YesNo = LocalSetting<bool>;
using Number = LocalSetting<int>;
using Text = LocalSetting<const char*>;

constexpr Text LastUser{"Login", "LastUser"};
constexpr Text LastDataSource{"Login", "DSN"};

constexpr Text AlarmSound{"SystemConfiguration", "AlarmSound"};
constexpr Number AppointmentLength{"SystemConfiguration", "DefaultAppointmentLength", 15};
constexpr Number StartOfDay{"SystemConfiguration", "StartOfDay", 8};
constexpr Number EndOfDay{"SystemConfiguration", "EndOfDay", 17};
constexpr YesNo ShowFirstAppointment{"SystemConfiguration", "ShowFirstAppointment"};
constexpr YesNo RemoveCompletedAppointments{"SystemConfiguration", "RemoveCompletedAppointments", true};
constexpr YesNo RemoveOldAppointments{"SystemConfiguration", "RemoveOldAppointments", true};
constexpr YesNo SynchAtLogin{"SystemConfiguration", "AutoSynchAtLogin"};
constexpr YesNo SynchAtExit{"SystemConfiguration", "AutoSynchAtExit"};
constexpr YesNo SynchNewAppointments{"SystemConfiguration", "AutoSynchNewAppointments"};
constexpr YesNo DeleteAppointments{"SystemConfiguration", "AutoDeleteAppointments"};
constexpr Text MailTemplate{"SystemConfiguration", "EmailHTMLTemplate"};
constexpr Text MailImage1{"SystemConfiguration", "EmailHTMLImage1"};
constexpr Text MailImage2{"SystemConfiguration", "EmailHTMLImage2"};
constexpr Text MailSignature{"SystemConfiguration", "EmailSignature"};

constexpr Text CalendarFile{"Calendar", "File"};
constexpr Text ContactsFolder{"Calendar", "Contacts"};

constexpr Text DefaultSaveFolder{"Export", "DefaultSaveFolder"};
constexpr Text ExportFolder{"Export", "ExportFolder"};
constexpr Text ExportFormat{"Export", "ExportFormat"};

constexpr Text BackOffice{"Programs", "BackOffice"};
constexpr Text CreateDiskette{"Programs", "CreateDiskette"};
constexpr Text DynamicsGP{"Programs", "DynamicsGP"};
constexpr Text OnboardingCipher{"Programs", "OnboardingCipher"};
constexpr Text OnboardingDecryptor{"Programs", "OnboardingDecryptor"};

constexpr Text FavoriteMailFolder{"DaxtraImp", "outlook_favorite_folder"};

} // namespace Local
