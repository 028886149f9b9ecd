/*
 * Runs one dialog for three kinds of export, chosen by the type code it is opened with. The code
 * decides the service, the visible fields, the section of the settings file and parameters of the
 * queries. Saving checks the input, stores the choices and runs the matching export, which queries
 * the database and writes the rows with tabs between columns. The Greenshades export then starts
 * that program with the file; the health plan export can write several files and counts them.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/combo.h"
#include "controls/fields/date_range.h"
#include "controls/fields/text_edit.h"
#include "controls/widgets/side_menu.h"
#include "core/dates.h"
#include "core/files.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "database/exports.h"
#include "database/stored_procedure.h"
#include "platform/desktop.h"
#include "platform/run_program.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/wait_cursor.h"

#include <QFileDialog>
#include <QFileInfo>
#include <QGroupBox>

namespace {

// A year's pay of a large office takes the server its time.
class LongQueries {
public:
    // Raises the time limit of the shared connection and keeps the old one. Nesting works: an
    // inner object finds 36000 and puts 36000 back.
    LongQueries() : before_(std::exchange(db1.FQueryTimeout, 36000)) {}
    ~LongQueries() { db1.FQueryTimeout = before_; }
    // A copy would put the old limit back while the original still needs the long one.
    LongQueries(const LongQueries&) = delete;
    LongQueries& operator=(const LongQueries&) = delete;

private:
    const int before_;
};

// Files about people and their pay, which outside services for taxes, claims and health plans read.
class TfrmLintorGreenshades : public TBaseOKCancelForm {
public:
    // TALXUC and TALXTCI both lead to TALX, ESSENTSC to EssentialStaffCare, and any other code to
    // Greenshades. The section holds the code itself, so TALXUC and TALXTCI remember their choices
    // apart.
    explicit TfrmLintorGreenshades(const QString& type)
        : TBaseOKCancelForm("EX16"), type_(type), section_("TAXREPORTING-" + type), service_(type == "TALXUC" || type == "TALXTCI" ? TALX
                                                                                             : type == "ESSENTSC" ? EssentialStaffCare
                                                                                                                  : Greenshades) {}

private:
    const QString type_, section_;
    const enum { Greenshades, TALX, EssentialStaffCare } service_;

    QGroupBox& range = group(" Date Range ");
    TDateRange& DateRange1 = widget("DateRange1", new TDateRange);
    QGroupBox& output = group("");
    // Holds a complete file name for TALX but a folder for the other two services, and each export
    // reads it that way.
    TQORxEdit& pdedtFolder = field<TQORxEdit>("pdedtFolder", "Output File").wide().lookup([this] { lookUpOutput(); });

    QGroupBox& tsGreenshadesExp = group("");
    TQORxEdit& pdedtExecutable = field<TQORxEdit>("pdedtExecutable", "Greenshades Program").wide().lookup([this] { lookUpProgram(); });
    TQORCheckbox& ckNoGenerate = field<TQORCheckbox>("ckNoGenerate", "Do not generate a new Greeshades file").wide();

    QGroupBox& tbEssentialStaffCare = group("");
    TQORCombo& pdcmbESCLocationType = field<TQORCombo>("pdcmbESCLocationType", "Location Type")
                                          .codes("ESSENTIALSTAFFCARE_LOCATION_TYPES")
                                          .required()
                                          .wide()
                                          .onChange([this] { locationTypeChosen(); });
    TQORCheckbox& pdcbFilePerTaxGroup = field<TQORCheckbox>("pdcbFilePerTaxGroup", "Create File per Tax Group").wide();

    void FormCreate() override {
        // Puts the stored settings back over what has been typed since.
        menu().addItem("Refresh", [this] { readSettings(); });
        // The fields exist for each service and are merely hidden, so other methods can read them
        // without asking which service it is.
        tsGreenshadesExp.setVisible(service_ == Greenshades);
        tbEssentialStaffCare.setVisible(service_ == EssentialStaffCare);
        setMinimumWidth(640); // for paths
    }

    void FormShow() override {
        // The procedure looks up the type code and gives back the description for the title.
        TStoredProcedure option("PR_GREENSHADES_OPTIONS_SELECT");
        option["code"].SetAsString(type_);
        option.Execute();
        setWindowTitle("Tax and Payroll Reporting (" + option["description"].GetAsString() + ')');
        readSettings();
        DateRange1.setFocus();
    }

    // --- What was chosen last

    static QString settingsFile() { return GetReadWritePathUser() + "GREENSHADES.INI"; }

    void readSettings() {
        const TIniFile file(settingsFile());
        const QDate today = QDate::currentDate();
        // A date that is absent or can't be read gives the fallback, so the first use starts with
        // today and tomorrow.
        const auto day = [&](const char* key, const QDate& otherwise) {
            const QDate stored = QORStrToDate(file.ReadString(section_, key));
            return stored.isValid() ? stored : otherwise;
        };
        // This type covers a whole year: it starts with the current one, and the dates stored for
        // it are not read.
        if (type_ == "TALXTCI")
            DateRange1.SetYear(today.year());
        else
            DateRange1.SetRange(day("BeginDate", today), day("EndDate", today.addDays(1)));
        pdedtExecutable.Load(file.ReadString(section_, "EXECUTABLE"));
        pdedtFolder.Load(file.ReadString(section_, "FOLDER"));
    }

    // Writes the keys that readSettings reads, in the section of this type. The text of the dates
    // must be one that QORStrToDate can read back.
    void writeSettings() {
        TIniFile file(settingsFile());
        file.WriteString(section_, "BeginDate", DateText(DateRange1.GetStartDate()));
        file.WriteString(section_, "EndDate", DateText(DateRange1.GetEndDate()));
        file.WriteString(section_, "EXECUTABLE", pdedtExecutable.GetEditText());
        file.WriteString(section_, "FOLDER", pdedtFolder.GetEditText());
    }

    void lookUpOutput() {
        const QString remembered = GetScreenID() + "_A";
        // TALX needs a file name, which may be new; the others need a folder that exists.
        const QString chosen = service_ == TALX ? chooseSaveFile(this, "Output File", OpenDialogFolder(remembered), "Text Files (*.txt)")
                                                : QFileDialog::getExistingDirectory(this, "Output File", pdedtFolder.GetEditText());
        // Nothing was chosen, so the field keeps its text.
        if (chosen.isEmpty()) return;
        if (service_ == TALX) RememberFileOpenDlgFolder(remembered, chosen);
        pdedtFolder.SetEditText(chosen);
    }

    void lookUpProgram() {
        const QString chosen = QFileDialog::getOpenFileName(this, "Greenshades Program", pdedtExecutable.GetEditText());
        if (!chosen.isEmpty()) pdedtExecutable.SetEditText(chosen);
    }

    // The box is unticked before it is hidden, because exportHealthPlan reads it whether it shows
    // or not. Changing back to another location type shows it again, still unticked.
    void locationTypeChosen() {
        const bool byBranch = pdcmbESCLocationType.GetCDCode() == "B";
        if (byBranch) pdcbFilePerTaxGroup.SetChecked(false);
        pdcbFilePerTaxGroup.setVisible(!byBranch);
    }

    // --- The files

    QString dates() const { return DateRange1.GetStartDateSQLText() + ", " + DateRange1.GetEndDateSQLText(); }

    // What fails within telling is reported there, and the base's bSaveClick still runs. An
    // exception from exportHealthPlan leaves this method before that.
    void bSaveClick() override {
        if (!InitializeSaveVariables()) return;
        if (pdedtFolder.GetEditText().isEmpty()) return inform("Required export information missing: \r\n* Export File");
        if (service_ == EssentialStaffCare && pdcmbESCLocationType.GetCDCode().isEmpty())
            return pdcmbESCLocationType.Reject("Please choose a location type.");
        // Stored before the export, so that the choices are kept even when it fails.
        writeSettings();
        switch (service_) {
        case Greenshades: telling("The tax reporting file was not prepared correctly\r\n\r\n", [this] { exportTaxes(); }); break;
        case TALX: telling("TALX reporting file creation failed\r\n\r\n", [this] { exportClaims(); }); break;
        case EssentialStaffCare:
            exportHealthPlan(type_, false, "Essential Staff Care File(s) successfully made.");
            // Makes a second set of files, named by the ESSENTMEC option. An exception in the
            // first set keeps this one from starting.
            if (!db1.Config(Key::MECDeductionCodes).isEmpty())
                exportHealthPlan("ESSENTMEC", true, "Essential Staff Care MEC File(s) successfully made.");
        }
        TBaseOKCancelForm::bSaveClick();
    }

    // Turns exceptions of the work into a warning that starts with the given problem. Cursor,
    // quiet errors and long time limit end with the try block, before the warning appears.
    static void telling(const QString& problem, const std::function<void()>& work) {
        const auto tell = [&](const QString& reason) { ask({.text = problem + reason, .type = MessageType::Warning}); };
        try {
            const WaitCursor wait;
            const QuietErrors quiet;
            const LongQueries patience;
            work();
        } catch (const EAbort& error) {
            tell(error.text);
        } catch (const std::exception& error) {
            tell(QString::fromUtf8(error.what()));
        }
    }

    // A failed write becomes an exception, so that callers stop before they report success.
    static void write(const ResultSet& rows, const QString& file) {
        if (!WriteRows(rows, file, '\t')) throw EAbort("The file \"" + file + "\" could not be written.");
    }

    void exportTaxes() {
        const QString file = AddBackSlash(pdedtFolder.GetEditText()) + "greenshades.xml";
        // With the box ticked the query is skipped, and the program below gets the path of the
        // file that an earlier run left in the folder.
        if (!ckNoGenerate.GetChecked()) write(db1.Query("EXECUTE PR_GREENSHADES " + dates() + ", " + QuotedStr(type_)), file);

        // Several tax groups may be flagged; MIN settles on the lowest key. It is quoted once here
        // and used as it stands in the queries below.
        const QString submitter = QuotedStr(db1.ExecuteCommand("SELECT MIN(PRTaxGroupKey) FROM PR_GREENSHADES_TAX_GROUP WHERE ELEMENTTAG = "
                                                               "'IsSubmitter' AND VALUE = '1'"));
        const auto element = [&](const char* tag) {
            return db1.ExecuteCommand("SELECT VALUE FROM PR_GREENSHADES_TAX_GROUP WHERE PRTAXGROUPKEY = " + submitter +
                                      " AND ELEMENTTAG = " + QuotedStr(tag));
        };
        const QString postalCode = element("cZip");
        const QString company = db1.ExecuteCommand("SELECT CompanyName1 FROM PR_TAX_GROUP WHERE PRTaxGroupKey = " + submitter);
        const QString folder = QFileInfo(pdedtExecutable.GetEditText()).absolutePath();
        // Only the folder of the chosen program counts; the name of the program itself is fixed.
        const QString program = FindFile(AddBackSlash(folder) + "GreenshadesCenter.exe");
        // Tested after the export, so a newly written file stays even when the program is missing.
        if (!QFileInfo(program).isFile())
            return inform("The Mag.NET file 'GreenshadesCenter.exe' could not be located in the folder " + folder + '.');
        // An empty postal code goes as 0, so that the arguments after it keep their places.
        RunProgram(program, {"Calvane", "False", element("CompanyID"), company, postalCode.isEmpty() ? "0" : postalCode, file}, folder);
    }

    void exportClaims() {
        const QString file = pdedtFolder.GetEditText();
        // Both TALX types use this procedure, and the type code tells them apart. write throws
        // when it fails, so the message below means that the file was written.
        write(db1.Query("EXECUTE TALX_PREPARE_UC_FILE " + dates() + ", " + QuotedStr(type_) + ", 1"), file);
        inform("TALX output file generated successfully\r\n\r\n" + file);
    }

    static QString fileName(const QString& type) {
        const ResultSet parts = db1.Query("SELECT file_name_prefix, file_name_suffix, file_extension FROM "
                                          "PR_GREENSHADES_OPTION WHERE code = " +
                                          QuotedStr(type));
        // Nothing is put between the parts, so a dot before the extension has to come from the
        // stored values. Two runs on the same day give the same name.
        return parts.value(0, 0) + QDate::currentDate().toString("yyyyMMdd") + parts.value(0, 1) + parts.value(0, 2);
    }

    // Says what was made even when a later file fails; the error follows.
    void exportHealthPlan(const QString& type, bool isMEC, const QString& success) {
        // Needed here because this export doesn't run within telling, which sets the limit for the
        // others.
        const LongQueries patience;
        const QString all = "(ALL)", name = fileName(type);
        // Hides the ask that telling uses. dates() fills %1 with two values, so the procedure gets
        // six parameters from five placeholders.
        const auto ask = [&](bool onlyGroups, const QString& group) {
            return db1.Query(
                QString("EXECUTE QORDYN_EssentialStaffCare %1, %2, %3, %4, %5")
                    .arg(dates(), QuotedStr(pdcmbESCLocationType.GetCDCode()), SQLBit(onlyGroups), QuotedStr(group), SQLBit(isMEC)));
        };
        int made = 0;
        try {
            const WaitCursor wait;
            // With the box ticked, a first query lists the tax groups. Otherwise (ALL) is the only
            // entry, and at most one file is made.
            const QStringList groups = pdcbFilePerTaxGroup.GetChecked() ? ask(true, all).texts() : QStringList(all);
            for (const QString& group : groups) {
                const ResultSet people = ask(false, group);
                // A group without people gets no file and isn't counted.
                if (people.isEmpty()) continue;
                // Group A1 puts A1_ before the name, which keeps the files of the groups apart;
                // (ALL) adds nothing.
                write(people, AddBackSlash(pdedtFolder.GetEditText()) + (group == all ? "" : SafeFileName(group) + '_') + name);
                ++made;
            }
        } catch (...) {
            if (made > 0) inform(success);
            // Passed on unchanged, so that bSaveClick doesn't go on as if the export had
            // succeeded.
            throw;
        }
        inform(made > 0 ? success : "No employees were paid within the given date range. No file was generated.");
    }
};

} // namespace

void RegisterPayrollReporting() {
    RegisterOpener("EX16", [](const Opening& opening) { // detail: which service; else the first
        // MIN takes the lowest code among the visible options.
        const QString type = !opening.detail.isEmpty()
                                 ? opening.detail
                                 : db1.ExecuteCommand("SELECT MIN(Code) FROM PR_GREENSHADES_OPTION WHERE IsVisible = 1");
        TfrmLintorGreenshades(type).ShowModal();
    });
}
