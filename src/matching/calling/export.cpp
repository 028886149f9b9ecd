/*
 * Walks the user through an export of people, one group box at a time, and ends with a file in his
 * folder or a list sent to Call-Em-All. step_ says where he is, and bSaveClick, behind Next and
 * Enter, moves him on. The chosen row of formats picks the row of definitions_ from which code,
 * vendor, longest description and file extension follow. exportThem stores the export, writes the
 * file and commits, and for Call-Em-All then hands the file to AskCallService. An export made
 * earlier opens straight at its result.
 */
#include "matching/calling/export.h"

#include "controls/fields/check_box.h"
#include "controls/fields/text_edit.h"
#include "controls/house_style.h"
#include "controls/widgets/side_menu.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/local_settings.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/database.h"
#include "matching/calling/call_service.h"
#include "platform/rich_text/rich_text_output.h"
#include "screens/forms/dialog_form.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QFileDialog>
#include <QGroupBox>
#include <QLabel>
#include <QListWidget>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QStatusBar>
#include <QTemporaryDir>
#include <QTextDocument>

namespace {

// Step by step: the format, whose answers count, the name of the file, and what came of it.
class TExportForm : public TBaseOKCancelForm {
public:
    explicit TExportForm(const ExportedPeople& people) : TBaseOKCancelForm("SY05"), people_(people) { addSaveItem("Next"); }
    // With earlier_ set, FormShow goes to the last step, so the empty people_ are not exported.
    explicit TExportForm(const QString& exported) : TExportForm(ExportedPeople()) { earlier_ = exported; }

private:
    QGroupBox& formatStep = group("Select Export Format");
    QListWidget& formats = widget("lbxFormat", new QListWidget);
    QLabel& aboutFormat = widget("lblDescription", new QLabel);

    QGroupBox& responseStep = group(" Last Responses to Include ");
    // The text is the beginning of a response as isMeant compares it, in upper or lower case.
    const struct {
        TQORCheckbox& box;
        const char* response;
    } responses_[4] = {{field<TQORCheckbox>("ckAccepted", "Accepted").left(), "ACCEPTED"},
                       {field<TQORCheckbox>("ckDeclined", "Declined").left(), "DECLINED"},
                       {field<TQORCheckbox>("ckConsidering", "Considering").left(), "CONSIDERING"},
                       {field<TQORCheckbox>("ckOther", "Other").left(), "OTHER"}};

    QGroupBox& fileStep = group("Enter Description and Output Folder");
    TQORxEdit& pdeDescription = field<TQORxEdit>("pdeDescription", "Description").length(128).wide().onEnterKey([this] { bSaveClick(); });
    TQORxEdit& pdeFolder = field<TQORxEdit>("pdeFolder", "Output Folder").wide().lookup([this] {
        const QString chosen = QFileDialog::getExistingDirectory(this, "Look Up Folder", pdeFolder.GetEditText());
        if (!chosen.isEmpty()) pdeFolder.SetEditText(chosen);
    });
    QLabel& fault = widget("lblFault", new QLabel);

    QGroupBox& lastStep = group("Export Completed");
    QLabel& result = widget("result", new QLabel);

    const ExportedPeople people_;
    QString earlier_; // an export that is only looked at
    // Its rows must stand in the same order as the entries of formats, since format() uses the
    // current row for both. Column 1 holds the code, 2 the longest description, 3 the explanation
    // and 4 the file extension.
    ResultSet definitions_;
    QAction* print_ = nullptr;
    QGroupBox* step_ = nullptr;

    QString format(int column) const { return definitions_.value(formats.currentRow(), column).trimmed(); }
    QString code() const { return format(1); }
    // A text that is empty, not a number or not above zero falls back to 128, which is also the
    // length given to the description field.
    int longest() const { return format(2).toInt() > 0 ? format(2).toInt() : 128; }
    CallVendor vendor() const {
        return code() == "C05" ? CallVendor::CallEmAll : code() == "I01" ? CallVendor::ProntaStaff : CallVendor::None;
    }
    bool isSent() const { return vendor() == CallVendor::CallEmAll; }

    void FormCreate() override {
        print_ = menu().addItem("Print", [this] {
            QTextDocument page;
            page.setHtml(result.text());
            printRichText(page, "Call-Em-All");
        });
        print_->setVisible(false);
        // Connected before the list is filled, so that choosing the first row shows its
        // explanation; definitions_ must be there by then, since format() reads it.
        connect(&formats, &QListWidget::currentRowChanged, this, [this] { aboutFormat.setText(format(3)); });
        connect(&formats, &QListWidget::itemActivated, this, handler([this] { bSaveClick(); }));
        for (QLabel* text : {&aboutFormat, &fault, &result}) text->setWordWrap(true);
        result.setTextFormat(Qt::RichText);
        setHouseMark(&fault, "warning", true);
        fault.setAlignment(Qt::AlignTop);
        fault.setMinimumHeight(3 * fault.fontMetrics().lineSpacing());
        resize(620, 380);

        definitions_ = db1.Query("EXECUTE GRID_EXPORT_DEFINITION");
        formats.addItems(definitions_.texts());
        formats.setCurrentRow(0);
        const QString last = LocalConfig(Local::ExportFormat);
        for (int row = 0; row < definitions_.rowCount(); ++row)
            if (definitions_.value(row, 1).trimmed() == last) formats.setCurrentRow(row);
        for (const auto& each : responses_) {
            each.box.SetOnEnterKey([this] { bSaveClick(); });
            each.box.SetChecked(each.response == QLatin1String("CONSIDERING") || each.response == QLatin1String("OTHER"));
        }
        // For match 1234 and a user named office this proposes "ZentraMATCH [1234] office"; square
        // brackets are allowed in a description.
        pdeDescription.SetEditText((people_.match.isEmpty() ? QString() : "ZentraMATCH [" + people_.match + "] ") + db1.UserName());
        const QString kept = LocalConfig(Local::ExportFolder), desktop = QStandardPaths::writableLocation(QStandardPaths::DesktopLocation);
        // The folder of the last export comes first, then the desktop if it exists, then the home
        // folder.
        pdeFolder.SetEditText(!kept.isEmpty() ? kept : QDir(desktop).exists() ? desktop : QDir::homePath());
    }
    void FormShow() override {
        setWindowTitle("Export");
        formats.doItemsLayout(); // it was measured before it had the look of the house
        if (earlier_.isEmpty())
            show(formatStep);
        else
            showBroadcast(earlier_);
    }

    // The one place that changes step_, so that the visible group and the step that bSaveClick
    // acts on can't differ.
    void show(QGroupBox& step) {
        step_ = &step;
        for (QGroupBox* each : {&formatStep, &responseStep, &fileStep, &lastStep}) each->setVisible(each == step_);
        menu().SaveMenu()->setVisible(step_ != &lastStep);
        status().clearMessage(); // about a field of another step
        if (step_ == &formatStep) formats.setFocus();
        if (step_ == &responseStep) responses_[0].box.FocusEdit();
        if (step_ != &fileStep) return;
        fileStep.setTitle(isSent() ? "Enter Description" : "Enter Description and Output Folder");
        pdeFolder.setVisible(!isSent());
        fault.clear();
        pdeDescription.FocusEdit();
    }
    void finish(const QString& title, const QString& text) {
        lastStep.setTitle(title);
        result.setText(text);
        show(lastStep);
    }
    void showBroadcast(const QString& exported) {
        finish("Export Completed - Sending to Call-Em-All", db1.ExecuteCommand("EXECUTE CALLEMALL_UPLOAD_RESULT " + exported));
        print_->setVisible(true);
    }

    // The format leads to the responses if it has a vendor and the people belong to an order,
    // otherwise straight to the description; the responses lead there too. Code 000 exports
    // nothing and goes to the last step at once. From the last step there is nothing left to do
    // but close.
    void bSaveClick() override {
        if (step_ == &lastStep) return bExitClick();
        if (step_ == &formatStep && code() == "000")
            return finish("Professional Services - Additional Export Formats",
                          "Other formats can be made to your order. Please ask your system administrator.");
        if (step_ == &formatStep && vendor() != CallVendor::None && !people_.order.isEmpty()) {
            responseStep.setTitle(NameOf(vendor()) + " Options: Last Responses to Include");
            return show(responseStep);
        }
        if (step_ != &fileStep) return show(fileStep);
        fault.setText(faultOf(pdeDescription.GetEditText()));
        if (fault.text().isEmpty()) exportThem();
    }

    QString faultOf(const QString& description) const {
        // These can't stand in a Windows file name, and exportThem makes the file's name from the
        // description.
        static const QRegularExpression forbidden(R"(["*/:<>?\\|])");
        if (description.isEmpty()) return "Please enter a description.";
        QString text;
        if (description.contains(forbidden))
            text = "The description contains one or more invalid characters.  Invalid characters are <, >, |, \", "
                   "\\, and /.";
        // Both faults can be told together. With a limit of 40, a description of 40 characters
        // passes and one of 41 doesn't.
        if (description.size() > longest())
            text += QString("  The length of the description must be less than or equal to %1.").arg(longest());
        return text.trimmed();
    }

    // Who hasn't answered yet is always meant.
    bool isMeant(const QString& response) const {
        // Without an order or a vendor the step with the responses was passed over, so its boxes
        // don't count.
        if (response.isEmpty() || people_.order.isEmpty() || vendor() == CallVendor::None) return true;
        return std::ranges::any_of(responses_, [&](const auto& each) {
            // A beginning is enough: "Declined by phone" is meant when the Declined box is ticked.
            return each.box.GetChecked() && response.startsWith(QLatin1String(each.response), Qt::CaseInsensitive);
        });
    }

    // Writes the export and its people and gives back its key. The caller holds the transaction,
    // so that a failing INSERT leaves no half export.
    QString store() const {
        const QString key =
            db1.ExecuteCommand(QString("EXECUTE EXPORT_CREATE %1, %2, %3")
                                   .arg(QuotedStr(code()), QuotedStr(pdeDescription.GetEditText()), NULLorQuotedStr(people_.match)));
        for (const auto& person : people_.people)
            if (isMeant(person.response))
                db1.Execute(QString("INSERT INTO EXPORT_LIST_MEMBERSHIP (export_id, employee_id) VALUES (%1, %2)")
                                .arg(key, QuotedStr(person.employee)));
        return key;
    }

    // One line for each row; a value can't hold what separates them.
    QByteArray contentOf(const QString& key) const {
        // Reads back what store() has just written, so it must run in the same transaction or
        // after its commit.
        const ResultSet rows = db1.Query(QString("EXECUTE EXPORT_FORMAT_%1 %2").arg(code(), key));
        QString text;
        for (int row = 0; row < rows.rowCount(); ++row) {
            QStringList values;
            // simplified() turns tabs and line breaks into single spaces, so an address typed on
            // two lines stays one value in one line.
            for (int column = 0; column < rows.columnCount(); ++column) values += rows.value(row, column).simplified();
            text += values.join('\t') + "\r\n";
        }
        return text.toUtf8();
    }

    void exportThem() {
        if (!isSent()) StoreLocalConfig(Local::ExportFolder, pdeFolder.GetEditText());
        StoreLocalConfig(Local::ExportFormat, code());
        // Must last to the end of this function: the file in it has to be there while
        // AskCallService runs.
        const QTemporaryDir passing; // the telephone numbers of a broadcast stay nowhere
        // Folder C:\Out, description Nurses and extension txt give C:\Out\Nurses.txt.
        const QString name =
            isSent() ? passing.filePath("CEA.txt") : AddBackSlash(pdeFolder.GetEditText()) + pdeDescription.GetEditText() + '.' + format(4);
        QString key, failure;
        {
            const WaitCursor wait;
            Transaction transaction; // without its file there was no export
            key = store();
            failure = ReplaceFile(name, contentOf(key));
            if (failure.isEmpty()) transaction.commit();
        }
        // The form stays on this step, so the user can choose another folder or description and
        // try again.
        if (!failure.isEmpty()) return showError(QString("Unable to open the output file \"%1\":  %2").arg(name, failure));
        if (!isSent()) return finish("Export Completed", "Export complete<p>" + name.toHtmlEscaped());
        // The export is already committed here, so it stays in the database even if the call comes
        // to nothing.
        if (AskCallService(
                {.vendor = vendor(), .match = people_.match, .exported = key, .file = name, .description = pdeDescription.GetEditText()}))
            return showBroadcast(key);
        finish("Export Not Completed", "The list has not been sent to Call-Em-All.");
    }
};

} // namespace

void ExportPeople(const ExportedPeople& people) {
    if (g_wq.NewWindow() >= 0) TExportForm(people).ShowModal();
}

void ShowBroadcast(const QString& exported) {
    if (g_wq.NewWindow() >= 0) TExportForm(exported).ShowModal();
}
