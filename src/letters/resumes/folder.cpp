#include "controls/fields/check_box.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/long_work.h"
#include "controls/widgets/side_menu.h"
#include "core/errors.h"
#include "core/files.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "platform/office/office.h"
#include "screens/forms/modal_screen.h"
#include "screens/forms/scroll_form.h"
#include "screens/history/resume.h"
#include "screens/records/record_changes.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QDir>
#include <QFileDialog>
#include <QFileIconProvider>
#include <QGroupBox>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QSet>

namespace {

// Resumes of employees, read from a folder or written into it. A file is named by the employee's ID or by another
// value that only he has.
class TfrmResIO : public TBaseScrollForm {
public:
    TfrmResIO() : TBaseScrollForm("UT01") { setWindowTitle("Populate/Export Resumes or Biographies"); }

private:
    QGroupBox& typeGroup = group(" Process Type ");
    TQORRadioButton& rbResumes = field<TQORRadioButton>("rbResumes", "Resumes").left().onChange([this] { chooseType(); });
    TQORRadioButton& rbBiographies = field<TQORRadioButton>("rbBiographies", "Biographies").beside().onChange([this] { chooseType(); });

    QGroupBox& matchingGroup = group(" Employee Record Matching ");
    TQORRadioButton& rbEmployeeID =
        field<TQORRadioButton>("rbEmployeeID", "Match Records on Employee ID").left().onChange([this] { chooseMatching(); });
    TQORRadioButton& rbUserDefined =
        field<TQORRadioButton>("rbUserDefined", "Match Records on User-Defined Field").left().onChange([this] { chooseMatching(); });
    TQORNumEdit& FieldNumber = field<TQORNumEdit>("FieldNumber", "Field Number").right().whole().range(1, 5);

    QGroupBox& folderGroup = group(" Folder ");
    TQORxEdit& Folder = field<TQORxEdit>("Folder", "Folder").wide().onLeave([this] { showFiles(); }).lookup([this] {
        const QString chosen = QFileDialog::getExistingDirectory(this, "Resume Folder", Folder.GetEditText());
        if (!chosen.isEmpty()) openFolder(chosen);
    });
    QListWidget& files = widget("FileList", new QListWidget);
    QPushButton& btnPopulate = button("btnPopulate", "&Populate Resumes", [this] { populate(); });
    QPushButton& btnExport = button("btnExport", "&Export Resumes", [this] { exportThem(); });

    QGroupBox& messageGroup = group("Messages");
    QPlainTextEdit& memMessages = widget("memMessages", new QPlainTextEdit);

    void FormCreate() override {
        memMessages.setReadOnly(true);
        memMessages.setProperty("reading", true);
        memMessages.setPlaceholderText("File naming convention:  ID.RTF\nAn export names files by the Calvane employee ID, unless records "
                                       "are matched on another field.");
        memMessages.setMinimumHeight(150);
        files.setMinimumHeight(150);
        rbResumes.SetChecked(true);
        rbEmployeeID.SetChecked(true);
        FieldNumber.SetValue(1);
        btnPopulate.setText("&Populate Resumes");
        chooseMatching();
        openFolder(OpenDialogFolder(screen_, DocumentsFolder()));
    }

    void chooseType() {
        const bool isResumes = !rbBiographies.GetChecked();
        btnPopulate.setText(isResumes ? "&Import Resumes" : "&Import Biographies");
        btnExport.setText(isResumes ? "&Export Resumes" : "&Export Biographies");
    }

    void chooseMatching() { FieldNumber.SetEn(rbUserDefined.GetChecked()); }
    QString matchingField() const {
        return rbUserDefined.GetChecked() ? "UserDefined" + FieldNumber.GetEditText() : QString("Employee_ID");
    }

    void openFolder(const QString& folder) {
        Folder.SetEditText(folder);
        RememberFileOpenDlgFolder(screen_, AddBackSlash(folder) + "resume.rtf");
        showFiles();
    }

    QFileInfoList resumeFiles() const {
        QFileInfoList found;
        if (Folder.GetEditText().trimmed().isEmpty()) return found; // not those of wherever the program was started
        for (const char* pattern : {"*.RTF", "*.DOC", "*.DOCX", "*.TXT"})
            for (const QFileInfo& file : QDir(Folder.GetEditText()).entryInfoList({pattern}, QDir::Files, QDir::Name))
                if (!QString(".$~").contains(file.fileName().at(0))) found.append(file); // what a word processor has open
        return found;
    }

    void showFiles() {
        files.clear();
        const QFileIconProvider icons;
        for (const QFileInfo& file : resumeFiles()) new QListWidgetItem(icons.icon(file), file.fileName(), &files);
    }

    void tell(const QString& message) { memMessages.appendPlainText(QString(message).replace('\r', '\n')); }
    void tellCount(int count) {
        const QString line(50, '-');
        tell('\n' + line + QString("\n%1 files processed\n").arg(count) + line);
    }

    // --- Into the database

    QString employeeOf(const QFileInfo& file) { // empty: the messages say why
        const QString value = file.completeBaseName();
        const QStringList found =
            db1.Query(QString("SELECT Employee_ID FROM EmployeeMaster WHERE %1 = %2").arg(matchingField(), QuotedStr(value))).texts();
        if (found.size() == 1) return found[0].trimmed();
        if (rbUserDefined.GetChecked())
            tell(QString("%1 employees have a user-defined field value of \"%2\"\rso file \"%3\" cannot be imported.")
                     .arg(QString::number(found.size()), value, file.filePath()));
        else
            tell(QString("Employee ID %1 is not recognized as valid so file \"%2\" cannot be processed.").arg(value, file.fileName()));
        return {};
    }

    void populate() {
        QList<std::pair<QFileInfo, QString>> known;
        {
            const WaitCursor wait;
            for (const QFileInfo& file : resumeFiles())
                if (const QString employee = employeeOf(file); !employee.isEmpty()) known.append({file, employee});
        }
        int count = 0;
        {
            setEnabled(false);
            const auto enable = qScopeGuard([this] { setEnabled(true); });
            LongWork work(btnPopulate.text().remove('&'), int(known.size()));
            constexpr qsizetype atOnce = 50; // the word processor begins anew for each such lot, and Cancel is heard
            for (qsizetype first = 0; first < known.size(); first += atOnce) {
                const auto lot = known.mid(first, atOnce);
                if (!work.Step(lot[0].first.fileName())) break;
                QStringList names;
                for (const auto& [file, employee] : lot) names.append(file.filePath());
                const std::vector<Conversion> documents = readRichTextFiles(names, [&work] { return work.Wait(); });
                bool goesOn = true;
                for (qsizetype i = 0; i < lot.size() && goesOn; ++i) {
                    if (store(lot[i].second, lot[i].first, documents[size_t(i)])) ++count;
                    if (i + 1 < lot.size()) goesOn = work.Step(lot[i + 1].first.fileName());
                }
                if (!goesOn) break;
            }
        }
        (rbBiographies.GetChecked() ? BiographyStartJob : ResumeStartJob)("1");
        recordChanges.Tell("EmployeeMaster");
        tellCount(count);
        btnPopulate.setFocus();
    }

    // A file that can't be stored keeps nobody from the rest.
    bool store(const QString& employee, const QFileInfo& file, const Conversion& document) {
        if (!document) return tell(document.error), false;
        if (!HoldsWords(document.content)) return true;
        const QuietErrors quiet;
        try {
            if (rbBiographies.GetChecked()) {
                if (!ReadBiography(employee).isEmpty()) {
                    tell(QString("Employee %1 has a biography already, so file %2 was not imported").arg(employee, file.fileName()));
                    return false;
                }
                db1.ExecuteWith("IF NOT EXISTS (SELECT * FROM Biography WHERE Employee_ID = ?) INSERT INTO Biography (Employee_ID, "
                                "CreateUser) VALUES (?, dbo.LoginUser())",
                                {employee, employee});
                StoreBiography(employee, document.content);
            } else {
                ReplaceResume(employee, document.content, ResumeSource::Disk);
            }
        } catch (const EAbort& error) {
            tell(QString("Error inserting resume into database for employee ID %1 for file %2\r%3")
                     .arg(employee, file.fileName(), error.text));
            return false;
        }
        tell(QString("Saved file %1 for employee %2").arg(file.fileName(), employee));
        return true;
    }

    // --- Into the folder

    void exportThem() {
        const QString folder = Folder.GetEditText().trimmed();
        if (folder.isEmpty() || !QDir().mkpath(folder)) return showError("The folder \"" + folder + "\" can't be written to.");
        const bool isBiographies = rbBiographies.GetChecked();
        const ResultSet people = db1.Query(
            QString("SELECT EM.Employee_ID, EM.%1 FROM EmployeeMaster EM INNER JOIN %2 OWN ON OWN.Employee_ID = EM.Employee_ID ORDER BY 1")
                .arg(matchingField(), isBiographies ? "Biography" : "Resume"));
        int count = 0;
        QSet<QString> written; // two people may have the same value
        {
            LongWork work(btnExport.text().remove('&'), people.rowCount());
            for (int row = 0; row < people.rowCount(); ++row) {
                const QString employee = people.value(row, 0).trimmed();
                QString name = SafeFileName(people.value(row, 1).trimmed());
                if (!work.Step(name)) break;
                if (name.isEmpty()) continue;
                if (written.contains(name.toLower())) name += ' ' + employee;
                written.insert(name.toLower());
                const QByteArray document = isBiographies ? ReadBiography(employee) : ReadResume(employee);
                if (!document.isEmpty())
                    if (const QString failure = ReplaceFile(AddBackSlash(folder) + name + ".RTF", document); !failure.isEmpty()) {
                        tell(failure); // it would be the same for the rest
                        break;
                    }
                ++count;
            }
        }
        tellCount(count);
        showFiles();
        btnPopulate.setEnabled(false);
        btnExport.setEnabled(false);
    }

    const QString screen_ = "RESUMEFILES";
};

} // namespace

void RegisterResumeFolder() { RegisterModalScreen<TfrmResIO>("RESUMEFILES"); }
