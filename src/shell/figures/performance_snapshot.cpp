/*
 * Lists the performance figures of one user, or of all users, in a grid and draws up to six of
 * them as gauges. Which figures the gauges show is kept in an ini file in the user's own folder:
 * TFormSnapshotSettings writes it, ReadGaugeINI() reads it. A change of user, a refresh and saved
 * settings all lead to ReadGaugeINI(), so grid and gauges stay in step. It loads the grid first,
 * because the gauges take their numbers from the grid's cells and not from the database.
 */
#include "controls/fields/combo.h"
#include "controls/widgets/side_menu.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "core/sql.h"
#include "core/text.h"
#include "database/database.h"
#include "screens/forms/dialog_form.h"
#include "screens/forms/list_form.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"
#include "shell/figures/gauges.h"

#include <QAction>
#include <QBoxLayout>
#include <QLabel>

namespace {

constexpr int Gauges = 6; // four columns and two dials
// Offered first in the settings and stored like a figure's name; ReadGaugeINI() takes it for a
// gauge that is switched off.
const QString none = "(None)";

QString gaugeFile() { return GetReadWritePathUser() + "elinks.ini"; }
// Counts from one: gauge 0 is kept under "01", gauge 5 under "06".
QString gaugeKey(int gauge) { return u'0' + QString::number(gauge + 1); }

class TFormSnapshotSettings : public TBaseOKCancelForm {
public:
    explicit TFormSnapshotSettings(const QStringList& figures) {
        static constexpr const char* captions[Gauges] = {"Line Gauge 1", "Line Gauge 2",   "Line Gauge 3",
                                                         "Line Gauge 4", "Circle Gauge 1", "Circle Gauge 2"};
        for (int i = 0; i < Gauges; ++i) {
            const std::string name = "Gauge" + std::to_string(i + 1) + "Combo";
            combos_[i] = &static_cast<TQORCombo&>(field<TQORCombo>(name.c_str(), captions[i]).items(figures).wide());
        }
    }

private:
    void FormCreate() override {
        setWindowTitle("Snapshot Settings");
        resize(560, 300);
    }
    void FormShow() override {
        const TIniFile file(gaugeFile());
        for (int i = 0; i < Gauges; ++i) combos_[i]->SetEditText(file.ReadString("GAUGES", gaugeKey(i)));
    }
    void bSaveClick() override {
        TIniFile file(gaugeFile());
        for (int i = 0; i < Gauges; ++i) file.WriteString("GAUGES", gaugeKey(i), combos_[i]->GetEditText());
        // The base class's handler runs only once the file is saved; after a failure just the
        // error is shown.
        if (!file.Save()) return showError("The settings file can't be saved.");
        TBaseOKCancelForm::bSaveClick();
    }

    TQORCombo* combos_[Gauges];
};

class TfrmPerformanceSnapShot : public TBaseViewGridForm {
    TQORCombo& pdcbUser = field<TQORCombo>("pdcbUser", "User").codes("CFG_UserProfile").onChange([this] { ReadGaugeINI(); });

public:
    TfrmPerformanceSnapShot() : TBaseViewGridForm("UT01") {}

private:
    void FormCreating() override {
        auto& row = widget("Gauges", new QWidget);
        auto* layout = new QHBoxLayout(&row);
        layout->setContentsMargins(0, 6, 0, 10);
        layout->setSpacing(14);
        for (int i = 0; i < Gauges; ++i) {
            // The cast gives both branches one pointer type, as the two gauge classes are related
            // only through their base.
            gauges_[i] = i < 4 ? static_cast<TFigureGauge*>(new TLineGauge) : new TCircleGauge;
            gauges_[i]->setObjectName(QString("Gauge%1").arg(i + 1));
            // A column may shrink from 96 to 72 and a dial from 190 to 142, so the six need 572
            // pixels at least instead of 764, gaps not counted.
            const QSize whole = gauges_[i]->sizeHint();
            gauges_[i]->setMaximumSize(whole);
            gauges_[i]->setMinimumSize(whole.width() * 3 / 4, whole.height()); // all of them are seen in a narrow window, too
            layout->addWidget(gauges_[i]);
        }
        lblNoGauges = new QLabel("No data items have been selected for display from the Settings screen");
        lblNoGauges->setStyleSheet("color: #4a77a8;");
        layout->addWidget(lblNoGauges);
        layout->addStretch();

        widget("Available", new QLabel("Available Data Items")).setProperty("heading", true);

        pdcbUser.setMaximumWidth(360);
        TBaseViewGridForm::FormCreating();
        menu().insertAfter("Refresh", "Settings", [this] { settings(); });
        setWindowTitle("Performance Snapshot");
        viewGridSQL().SetQORSQLProcedure("GRID_PERFORMANCE_SNAPSHOT");
        menu().MenuItemByCaption("Select")->setVisible(false);
        resize(980, 640);
    }

    void FormShow() override {
        pdcbUser.AddItem("* - All Users", 0);
        User.SelectUser(pdcbUser);
        if (pdcbUser.GetEditText().isEmpty()) pdcbUser.SelectCode("*");
        ReadGaugeINI();
    }

    void EnableDisable() override { menu().Enable("Refresh", User.IsAdministrator); }

    void mnuSelectClick() override {} // a figure has no record behind it
    // The procedure runs before the grid is read again, or the old figures would be shown. It is
    // given no user, whoever is chosen in the box.
    void mnuRefreshClick() override {
        const WaitCursor wait;
        db1.Execute("EXECUTE PERFORMANCE_SNAPSHOT_ALL");
        ReadGaugeINI();
    }

    void settings() {
        QStringList figures = db1.Query("SELECT Description512 FROM PERFORMANCE_SNAPSHOT_CONFIGURATION ORDER BY 1").texts();
        figures.prepend(none);
        TFormSnapshotSettings form(figures);
        if (form.ShowModal() == Accepted) ReadGaugeINI();
    }

    void ReadGaugeINI() {
        const QString user = pdcbUser.GetCDCode().trimmed().toUpper();
        viewGridSQL().RefreshSQL(QuotedStr(user.isEmpty() ? "*" : user));

        const TIniFile file(gaugeFile());
        bool any = false;
        for (int i = 0; i < Gauges; ++i) {
            const QString name = file.ReadString("GAUGES", gaugeKey(i));
            // Grid rows count from 1, so 0 can stand for a gauge without a figure: no name,
            // "(None)", or a name the grid doesn't hold. Such a gauge is hidden. A figure found in
            // row 3 gets its value, upper end and average from that row.
            const int row = name.isEmpty() || name.compare(none, Qt::CaseInsensitive) == 0 ? 0 : rowOf(name);
            gauges_[i]->setVisible(row > 0);
            any |= row > 0;
            const auto amount = [this, row](const char* column) {
                return QORStrToFloat(viewGridSQL().CellText(QString::fromLatin1(column), row));
            };
            if (row > 0) gauges_[i]->SetFigure({name, amount("Value"), amount("RangeHigh"), amount("RangeMarker1")});
        }
        lblNoGauges->setVisible(!any);
    }

    // Compares names exactly, upper and lower case included; of two rows alike the first counts.
    int rowOf(const QString& figure) const {
        for (int row = 1; row <= viewGridSQL().GetRowCount(); ++row)
            if (viewGridSQL().CellText("Description", row) == figure) return row;
        return 0;
    }

    // Filled in FormCreating(), which has to run before ReadGaugeINI(); the row widget owns them
    // through its layout.
    TFigureGauge* gauges_[Gauges];
    QLabel* lblNoGauges = nullptr;
};

} // namespace

void ShowPerformanceSnapshot() { ShowScreen<TfrmPerformanceSnapShot>({}); }
