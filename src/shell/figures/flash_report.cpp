#include "controls/fields/date_edit.h"
#include "controls/widgets/log_status.h"
#include "core/dates.h"
#include "core/files.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/database.h"
#include "platform/desktop.h"
#include "platform/run_program.h"
#include "screens/forms/dialog_form.h"
#include "screens/wait_cursor.h"

#include <QGroupBox>
#include <QLabel>
#include <QRadioButton>
#include <QRegularExpression>

namespace {

constexpr char explanation[] = "All invoice line items must be entered in the standard QOR format.\n"
                               "Items not matching this format are moved into the extra code\n"
                               "called ZZ-Other.  This is where manual invoices, credit memos,\n"
                               "and debit memos appear.\n\n"
                               "This report hard-codes the rows based on the Harrowell\n"
                               "Franchise Weekly Sales and Gross Profit Report, with the additional\n"
                               "ZZ code as indicated.  Any changes to these descriptions or the\n"
                               "division code will require custom programming.\n\n";

class TFlash : public TBaseOKCancelForm {
    TQORxDate& begindate = field<TQORxDate>("begindate", "Begin Date").required();
    TQORxDate& enddate = field<TQORxDate>("enddate", "End Date").required();
    QWidget& target = group(" Send Report To ");
    QRadioButton& bxcel = widget("bxcel", new QRadioButton("Excel"));
    QRadioButton& bnotepad = widget("bnotepad", new QRadioButton("Notepad"));

public:
    TFlash() { addSaveItem("OK"); }
    QDate from() const { return QORStrToDate(begindate.GetEditText()); }
    QDate to() const { return QORStrToDate(enddate.GetEditText()); }
    bool toSpreadsheet() const { return bxcel.isChecked(); }

private:
    void FormCreate() override {
        setWindowTitle("Harrowell Flash Report");
        widget("Hint", new QLabel("The Begin and End dates are usually the week after\n"
                                  "the weekending date that you want the report run.\n\n"
                                  "For example, for Harrowell weekending 11-26-2015,\n"
                                  "the Begin Date is 11-27-2015 and the End Date is 12-03-2015."));
    }
    void FormShow() override {
        begindate.Load(DateText(QDate::currentDate().addDays(-7)));
        enddate.Load(DateText(QDate::currentDate()));
        bxcel.setEnabled(!spreadsheetProgram().isEmpty());
        (bxcel.isEnabled() ? bxcel : bnotepad).setChecked(true);
        begindate.FocusEdit();
    }
    void bSaveClick() override {
        if (!MissingRequired()) TBaseOKCancelForm::bSaveClick();
    }
};

QString shown(QString value) { // money comes with four decimals
    static const QRegularExpression money("^(-?\\d+\\.\\d\\d)00$");
    return value.replace(money, "\\1");
}

QString textOf(const ResultSet& set) {
    QString text;
    std::vector<int> widths(set.columnCount());
    for (int column = 0; column < set.columnCount(); ++column) {
        qsizetype width = set.column(column).name.size();
        for (const QString& value : set.texts(column)) width = qMax(width, shown(value).size());
        widths[column] = int(width) + 1;
    }
    const auto line = [&](const std::function<QString(int)>& cell) {
        for (int column = 0; column < set.columnCount(); ++column) text += u'\t' + cell(column).rightJustified(widths[column]);
        text += u'\n';
    };
    line([&](int column) { return set.column(column).name; });
    for (int row = 0; row < set.rowCount(); ++row) line([&](int column) { return shown(set.value(row, column)); });
    return text;
}

} // namespace

void FlashReport() {
    TFlash dialog;
    if (dialog.ShowModal() != QDialog::Accepted) return;

    const WaitCursor wait;
    Tfrmlogstatus progress;
    progress.show();
    progress.SetStatus("Gathering Information");
    const auto sets = db1.QueryAll(QString("EXECUTE DYN_FLASH_REPORT_ALL %1, %2").arg(SQLDate(dialog.from()), SQLDate(dialog.to())));
    progress.SetStatus("Outputting Results");
    QString text = QString("Flash Report - %1\n\n").arg(DateTimeText(QDateTime::currentDateTime()));
    text += QLatin1String(explanation);
    for (const ResultSet& set : sets) text += textOf(set) + u'\n';

    const QString file = GetReadWritePathConfigUserDSN(db1) + "Flash Report.txt";
    if (const QString reason = ReplaceFile(file, text.toUtf8()); !reason.isEmpty())
        return showError(QString("The report cannot be written.\r\r%1").arg(reason));
    if (dialog.toSpreadsheet())
        RunProgram(spreadsheetProgram(), {file});
    else if (!openFile(file))
        inform(file);
}
