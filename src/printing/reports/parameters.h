#pragma once

#include "controls/form/form_fields.h"
#include "printing/reports/catalogue.h"

class TDateRange;
class TQORCheckbox;
class TQORxEditKey;

// What a report asks before it runs: a control for each of its parameters.
class ReportParameters : public QWidget, public FormFields {
public:
    ReportParameters(const TReportData& report, const ReportCatalogue& catalogue); // throws when they can't be shown
    QString FormName() const override { return {}; }

    QStringList values() const; // in the order of the parameters
    QString asked() const;      // "Weeks 12/28/2026 - 01/03/2027, Branch Main": what is left open isn't named
    bool suppressesDetails() const;
    const QString& heading() const { return heading_; } // above all of them

private:
    using Reader = std::function<QString()>;
    template <class T>
    T& ask(const TReportParameterData& parameter) {
        return field<T>(("pd" + parameter.name).toLatin1().constData(), parameter.prompt.toUtf8().constData());
    }
    Reader control(const TReportParameterData& parameter, const ReportCatalogue& catalogue);
    Reader dateRange(const TReportParameterData& parameter);
    Reader dropDown(const TReportParameterData& parameter, const ReportCatalogue& catalogue);
    Reader lookUp(const TReportParameterData& parameter);

    QString heading_ = "Options"; // or the first period's own
    TQORCheckbox* suppress_ = nullptr;
    TDateRange* range_ = nullptr; // of the parameter before, which waits for its end
    std::vector<Reader> readers_;
    QHash<QString, Reader> inWords_; // by the parameter's name, where its value isn't what people read
    std::vector<TReportParameterData> parameters_;
};
