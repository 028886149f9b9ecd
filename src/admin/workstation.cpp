/*
 * Lets a user edit settings that are kept in an ini file rather than in the database. The member
 * initialisers create the fields and note each setting's section and default; FormShowing() then
 * fills the fields from the file, and bSaveClick() checks them and writes back those that changed.
 * The menu entries act at once and don't wait for the save. Personal tabs are the exception to the
 * file: they are read from a table, so the opener compares them before and after the dialog.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/number_edit.h"
#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/planner/planner_days.h"
#include "controls/widgets/side_menu.h"
#include "core/deferred_command.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/ini_file.h"
#include "core/local_settings.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "platform/mail_account.h"
#include "platform/run_program.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/session/user.h"

#include <QAction>
#include <QFileDialog>
#include <QFileIconProvider>
#include <QFileInfo>
#include <QGroupBox>
#include <QPushButton>
#include <QStandardPaths>

namespace {

const QString none = "NONE";

// What a user sets for himself on this workstation. A field's table and column are a section and a key of WORK.ini.
class TWorkStationSetup : public TBaseOKCancelForm {
public:
    TWorkStationSetup() : TBaseOKCancelForm("RE01") { FCheckForChanges = true; }

private:
    // These have to be declared before the fields, because the field() overload for local settings
    // writes to them while the later members are being initialised.
    QHash<QString, QString> usual_, sections_; // what holds without an entry, and where it stands, by the key
    // The program fields note no section of their own, so they fall back to this one.
    QString sectionOf(const TQORPanel& edit) const { return sections_.value(edit.A_QORTColumn, "SystemConfiguration"); }

    QGroupBox& programsGroup = group("External Programs");
    struct Program {
        TQORxEdit &path, &label, &parameters;
        std::function<void()> showIcon; // of the button that starts it; without the file there is none
    };
    // Creates the controls of one program; number 2 gives the key "ExternalProgram2" and the
    // button "btnProgram2". The lambdas outlive this call, which works because path, label and the
    // others are references to the controls. A local object such as nameIt has to be captured by
    // copy.
    Program program(int number) {
        const QByteArray digit = QByteArray::number(number), caption = "Program " + digit;
        TQORxEdit& path = field<TQORxEdit>("pdedProgram" + digit, caption, "ExternalProgram" + digit).wide();
        TQORxEdit& label = field<TQORxEdit>("pdedProgramLabel" + digit, "Label", "ExternalProgramDescription" + digit);
        TQORxEdit& parameters = field<TQORxEdit>("pdedProgramParams" + digit, "Parameters", "ExternalProgramParameter" + digit);
        // Suggests a label without overwriting one that is already there: "/usr/bin/gimp" gives
        // "gimp".
        const auto nameIt = [&path, &label] {
            if (label.GetEditText().isEmpty()) label.SetEditText(QFileInfo(path.GetEditText()).completeBaseName());
        };
        path.OnLeave(nameIt);
        path.SetLookup([this, &path, &label, nameIt] {
            if (!pick(path, "/usr/bin", "All Files (*)")) return;
            nameIt();
            label.FocusEdit();
        });
        parameters.SetLookup(
            [this, &parameters] { pick(parameters, DocumentsFolder(), "Documents (*.doc *.docx *.odt *.pdf);;All Files (*)"); });
        auto& clear = widget("btnClearProgram" + digit, new QPushButton("Clear"));
        auto& start = widget("btnProgram" + digit, new QPushButton);
        for (QPushButton* button : {&clear, &start}) button->setAutoDefault(false); // Enter in a field starts nothing
        // A folder or a missing file hides the button. A bare name such as "gimp" is looked for in
        // the current directory, unlike in bSaveClick(), which searches for the executable. The
        // icon comes from the theme if it has one under the file's base name, otherwise from the
        // file itself.
        const auto showIcon = [&path, &start] {
            const QFileInfo file(path.GetEditText().trimmed());
            start.setVisible(file.isFile());
            if (!file.isFile()) return;
            start.setIcon(QIcon::fromTheme(file.completeBaseName(), QFileIconProvider().icon(file)));
            start.setToolTip(file.filePath());
            start.setAccessibleName(QString("Start ") + file.fileName());
        };
        path.OnChange(showIcon);
        connect(&start, &QPushButton::clicked, this, handler([&path, &parameters] {
            // The whole text is passed as a single argument, so "-a -b" isn't split at the blank.
            // An empty text passes no argument at all, not an empty one.
            const QString parameter = parameters.GetEditText().trimmed();
            RunProgram(path.GetEditText().trimmed(), parameter.isEmpty() ? QStringList() : QStringList(parameter));
        }));
        connect(&clear, &QPushButton::clicked, this, handler([&path, &label, &parameters] {
            for (TQORxEdit* edit : {&path, &label, &parameters}) edit->Clear();
            path.FocusEdit();
        }));
        return {path, label, parameters, showIcon};
    }
    template <class W>
    W& widget(const QByteArray& name, W* own) {
        return FormFields::widget(name.constData(), own);
    }
    template <class T>
    Field<T> field(const QByteArray& name, const QByteArray& caption, const QByteArray& key) {
        return FormFields::field<T>(name.constData(), caption.constData(), key.constData());
    }
    template <class T, class Value>
    Field<T> field(const char* name, const char* caption, const LocalSetting<Value>& setting) {
        // Defaults are kept as text, a bool as "true" or "false", which is the form that
        // FormShowing() tests for. Both hashes go by the key alone, so two settings with the same
        // key in different sections would overwrite each other.
        usual_[setting.key] = QVariant(setting.otherwise).toString();
        sections_[setting.key] = setting.section;
        return FormFields::field<T>(name, caption, setting.key);
    }
    const Program programs[5] = {program(1), program(2), program(3), program(4), program(5)};

    QGroupBox& calendarGroup = group("Calendar Options");
    TQORNumEdit& length = field<TQORNumEdit>("length", "Default Appointment Length", Local::AppointmentLength).whole().range(1, 1440);
    TQORCheckbox& showFirst = field<TQORCheckbox>("showFirst", "Show First Appointment on Day", Local::ShowFirstAppointment).wide();
    // An empty string accepts the value, any other is the reason for refusing it. Hour 22 is the
    // latest start because the end must be later and can't pass 23.
    TQORNumEdit& start = field<TQORNumEdit>("start", "Start of Workday (0-23)", Local::StartOfDay).whole().refuses([this] {
        return start.GetValue() >= 0 && start.GetValue() < 23 ? QString() : "The workday must begin between hour 0 and hour 22.";
    });
    TQORNumEdit& end =
        field<TQORNumEdit>("end", "End of Workday (0-23)", Local::EndOfDay).whole().refuses([this] { return refusedWorkday(); });
    TQORxEdit& alarm = field<TQORxEdit>("alarm", "Play Sound at Alarm", Local::AlarmSound).wide().lookup([this] {
        pick(alarm, QStandardPaths::writableLocation(QStandardPaths::MusicLocation), "Wav Files (*.wav);;All Files (*)");
    });

    QGroupBox& outlookGroup = group("Outlook Integration Options");
    TQORCheckbox& removeCompleted =
        field<TQORCheckbox>("removeCompleted", "Remove Completed Appointments", Local::RemoveCompletedAppointments);
    TQORCheckbox& removeOld = field<TQORCheckbox>("removeOld", "Remove Old Appointments", Local::RemoveOldAppointments);
    TQORCheckbox& atLogin = field<TQORCheckbox>("atLogin", "Auto Synch At Login", Local::SynchAtLogin);
    TQORCheckbox& atExit = field<TQORCheckbox>("atExit", "Auto Synch At Exit", Local::SynchAtExit);
    TQORCheckbox& synchNew = field<TQORCheckbox>("synchNew", "Auto Synch New Appointments", Local::SynchNewAppointments);
    TQORCheckbox& autoDelete = field<TQORCheckbox>("autoDelete", "Auto Delete Appointments", Local::DeleteAppointments);

    QGroupBox& folderGroup = group("Default File Save Location");
    TQORxEdit& folder = field<TQORxEdit>("folder", "Folder", Local::DefaultSaveFolder).wide().lookup([this] {
        const QString chosen = QFileDialog::getExistingDirectory(this, "Select a folder", folder.GetEditText());
        if (!chosen.isEmpty()) folder.SetEditText(chosen);
    });

    // With a start of 8, an end of 17 is accepted, 8 is refused as not later and 24 as too late.
    QString refusedWorkday() const {
        return end.GetValue() > 23                 ? "The workday must end by hour 23."
               : end.GetValue() > start.GetValue() ? QString()
                                                   : "The workday must end after it has started.";
    }

    // The dialog opens at the field's present text, or at the usual place if that is empty.
    // Cancelling leaves the field alone and returns false, so that the caller can stop there.
    bool pick(TQORxEdit& edit, const QString& usual, const char* filter) {
        const QString now = edit.GetEditText();
        const QString file = QFileDialog::getOpenFileName(this, edit.GetLabel(), now.isEmpty() ? usual : now, QLatin1String(filter));
        if (!file.isEmpty()) edit.SetEditText(file);
        return !file.isEmpty();
    }

    void FormCreate() override {
        programsGroup.setEnabled(User.MSWordAccessOK);
        menu().addGap();
        menu()
            .addItem("Personal Tabs...", [] { OpenScreen({.screen = "ROLETABS", .detail = "PERSONAL"}); })
            ->setEnabled(User.IsPersonalRole);
        menu().addItem("Mail Account...", [this] { editMailAccount(this); });
        menu().addItem("Reset Grid Settings", [] {
            if (!confirm("Reset the column widths, sort orders,\rand 'AutoFit Columns' settings for your\rgrids back to "
                         "their original values ?"))
                return;
            ResetGridSettings();
            inform("Your grid settings have been reset.");
        });
    }

    // The kind of control decides how an entry is read. Checkboxes and numbers fall back to the
    // noted default; text fields don't use it, and the folder gets its own fallback after the
    // loop. The stored word for no sound is shown as an empty field.
    void FormShowing() override {
        const TIniFile file(WorkIniFile());
        for (TQORPanel* edit : fields()) {
            const QString usual = usual_.value(edit->A_QORTColumn);
            if (qobject_cast<TQORCheckbox*>(edit)) {
                edit->Load(file.ReadBool(sectionOf(*edit), edit->A_QORTColumn, usual == "true") ? "1" : "0");
            } else if (qobject_cast<TQORNumEdit*>(edit)) {
                edit->Load(QString::number(file.ReadInteger(sectionOf(*edit), edit->A_QORTColumn, usual.toInt())));
            } else {
                const QString text = file.ReadString(sectionOf(*edit), edit->A_QORTColumn);
                edit->Load(text == none ? QString() : text);
            }
        }
        for (const Program& one : programs) one.showIcon();
        if (folder.GetEditText().isEmpty()) folder.Load(GetReadWritePathUser());
        TBaseOKCancelForm::FormShowing();
    }

    // The order matters: all checks and corrections come before the loop that writes, so a refused
    // workday leaves the file untouched. The base class's save comes last and isn't reached if the
    // file can't be written.
    void bSaveClick() override {
        if (!InitializeSaveVariables()) return;
        // Moving the start from 8 to 18 makes an unchanged end of 17 wrong, so the pair is checked
        // again here.
        if (start.GetDataValueChanged() && !refusedWorkday().isEmpty()) // its end may not have been touched
            return end.Reject(refusedWorkday());
        for (const Program& one : programs) {
            const QString path = one.path.GetEditText().trimmed();
            if (path.isEmpty()) {
                one.label.Clear();
                one.parameters.Clear();
            } else if (one.path.GetDataValueChanged()) {
                // Turns a command name into its full path, for example "gimp" into
                // "/usr/bin/gimp", if an executable is found.
                const QString found = QStandardPaths::findExecutable(path);
                if (!found.isEmpty()) one.path.SetEditText(found); // else it stays as typed
            }
        }
        TIniFile file(WorkIniFile());
        for (TQORPanel* edit : fields()) {
            // An untouched field is not written, so a setting without an entry goes on following
            // its default.
            if (!edit->GetDataValueChanged()) continue;
            QString text = edit->GetEditText();
            if (auto* box = qobject_cast<TQORCheckbox*>(edit)) text = box->GetChecked() ? "1" : "0";
            if (edit == &alarm && text.isEmpty()) text = none;
            file.WriteString(sectionOf(*edit), edit->A_QORTColumn, text);
        }
        if (!file.Save()) return showError("The settings file can't be saved.");
        PlannerDays::followWorkday();
        TBaseOKCancelForm::bSaveClick();
    }
};

// The rows come in sequence order, so moving a tab makes the lists differ just as adding one does.
QStringList personalTabs() {
    return db1.Query(QString("SELECT LineData FROM TABROLES WHERE UserKey = %1 ORDER BY SequenceKey").arg(QuotedStr(User.ID))).texts();
}

} // namespace

void RegisterWorkstation() {
    RegisterOpener("SETUP", [](const Opening&) {
        // The tabs have a screen of their own, opened from the dialog's menu, so how the dialog
        // was closed doesn't tell whether they changed. The follow-up command is issued only if
        // the two readings differ.
        const QStringList before = personalTabs();
        TWorkStationSetup().ShowModal();
        if (personalTabs() != before) FormDestroyCommandWithFlag({}, DeferredCommand::PersonalTabsChanged);
    });
}
