#pragma once

#include <QString>
#include <QStringList>

#include <functional>

class TQORDatabase;

// New builds reach an office as packages on the maker's update server: a list of files with their digests, scripts
// for the database and the installer for the workstations. Nothing is stored or run whose digest is not the listed
// one.
class UpdatePackages {
public:
    using Tell = std::function<void(const QString& status)>;
    UpdatePackages(TQORDatabase& database, Tell tell); // the administrator's connection

    bool MorvantIsClientUpdateAvailable(bool earlyRelease, QString& versionFound);
    bool GetThisBuild(bool earlyRelease);         // fetches the newest package and stores it; false: nothing was stored
    bool UploadFiles(const QString& packageList); // of a package that lies here already
    bool DoScriptApplies();                       // brings the database to the newest stored build

    const QString& Reason() const { return reason_; } // why the last one of these was false

    QString StoredBuild() const; // the newest that the database can be brought to; empty without any
    void DeleteBuild(const QString& build, const QString& except = {});

private:
    struct PackageFile {
        QString name, digest;
        QString storedName(const QString& build) const;
        bool isPreCheck() const;
    };
    struct Package {
        QString build;
        QList<PackageFile> files;
    };
    Package readPackage(const QString& packageList) const;
    bool fetch(bool earlyRelease, const QStringList& files);
    bool upload(const Package& package, const QString& folder);
    bool refuse(const QString& reason); // false
    void store(const QString& name, const QString& file, const QString& digest);
    bool runScript(const QString& fileName, const QString& name);

    TQORDatabase& database_;
    Tell tell_;
    QString folder_; // where downloads and results lie
    QString reason_;
};

QString Md5ForFile(const QString& fileName); // 32 upper-case digits; empty when it can't be read
