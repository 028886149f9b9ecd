#pragma once

#include <QDateTime>
#include <QHash>
#include <QString>
#include <QStringList>

#include <vector>

struct TReportParameterData {
    QString name; // by which the paper asks for it
    QString prompt;
    QString control; // "DATE_RANGE", "DROP_DOWN", "LOOK_UP", ...
    QString type;    // "DATE_RANGE_START", "YESNO", "CUSTOMERKEY", ...
    QString codes;   // what a drop-down offers, and which key a lookup takes
    QString standard;
    bool isCriterion = false; // narrows the rows of the paper
    bool includesAll = false, showsCode = false;
};

struct TReportData {
    int id = 0;
    QString number, title, description, dataUsed, sortedBy; // "OM100", "People at Work"
    QDateTime fileDateTime;
    qint64 fileSize = 0;
    bool isExtract = false; // its rows come from a procedure of its own and are kept as a dBASE table
    bool canSuppressDetails = false;
    std::vector<TReportParameterData> parameters;

    bool ContainsText(const QString& text) const; // whatever its letter case; an empty one is in none
};

struct TCode {
    QString code, description;
};

// The reports that the user may see, of the edition that the database belongs to.
class ReportCatalogue {
public:
    void Load();
    const std::vector<TReportData>& reports() const { return reports_; }
    const TReportData* Find(int id) const;
    std::vector<TCode> codes(const QString& type) const; // throws without any

    static QString Editions();    // "'B', 'Q'"
    static QStringList Missing(); // those without a file, "People at Work (OM100) "

private:
    void loadParameters();

    std::vector<TReportData> reports_;
    QHash<QString, std::vector<TCode>> codes_; // by type, in capitals
};

// Its file on this workstation, fetched again when the office has another one.
QString VerifyGetReport(const TReportData& report);
