/*
 * Shows the screen that publishes orders as a folder of static web pages. FormCreate fills in the
 * paths kept on the workstation and the counts; saving runs publish, which reads the templates,
 * fetches the orders, clears the folder and then writes a page for each order and the indexes by
 * place and by title, with a start page and a picture if there are any. Values shared by all
 * orders of a type go into the templates once, an order's own values row by row. A template or
 * page that fails ends the run with EAbort.
 */
#include "controls/fields/check_box.h"
#include "controls/fields/text_edit.h"
#include "core/errors.h"
#include "core/files.h"
#include "core/house_locale.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/money.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "orders/screens.h"
#include "orders/web_pages/page_text.h"
#include "orders/web_pages/web_folder.h"
#include "platform/run_program.h"
#include "platform/text_file.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/records/record_changes.h"
#include "screens/wait_cursor.h"

#include <QFile>
#include <QFileDialog>
#include <QFileInfo>
#include <QGroupBox>
#include <QLabel>
#include <QStatusBar>

namespace {

// The first columns of the rows that the database gives to be published, by position.
constexpr const char* orderColumns[] = {"OrderKey",
                                        "CustomerName",
                                        "DivisionName",
                                        "StateCode",
                                        "City",
                                        "PostalCode",
                                        "Location",
                                        "ProfitCenter",
                                        "StartDate",
                                        "Schedule",
                                        "EndEstimateDate",
                                        "EndEstimateComment",
                                        "BillingCode",
                                        "BillingCodeDescription",
                                        "ClientJobTitle",
                                        "BestJobTitle",
                                        "EssentialFunctions",
                                        "ReplyEmail",
                                        "OrderStatus",
                                        "",
                                        "OrderPayRate",
                                        "OrderLowerSalary",
                                        "OrderUpperSalary",
                                        "CareerOrderAdditional",
                                        "OrderScheduleHours",
                                        "PositionTitle"};
// Positions in the same rows, so they must move together with orderColumns. The names cover 0 to
// 25; leftOutColumn, 26, lies just past them and is no placeholder.
constexpr int typeColumn = 19, firstMoney = 20, lastMoney = 23, hoursColumn = 24, leftOutColumn = 26;

// Builds the values for one order: its columns under their placeholder names, then two long texts.
// The type column has an empty name and is skipped, as it only chooses between temporary and
// career.
Placeholders valuesOf(const ResultSet& orders, int row) {
    Placeholders values;
    for (int column = 0; column < int(std::size(orderColumns)); ++column) {
        QString value = orders.value(row, column);
        if (column >= firstMoney && column <= lastMoney) value = CurrencyFormat(value, {});
        // Going through a number drops trailing zeros: "40.00" becomes "40" and "37.50" becomes
        // "37.5". A blank becomes "0".
        if (column == hoursColumn) value = QString::number(value.toDouble());
        if (column != typeColumn) values.emplace_back(orderColumns[column], value);
    }
    // The descriptions are fetched with one more query for each order. They are added last, so a
    // column's placeholder written inside a description, such as $$City$$, is no longer replaced.
    const ResultSet texts =
        db1.Query("SELECT job_description, WebPublishDescription FROM OrderMaster WHERE ORDER_ID = " + QuotedStr(orders.value(row, 0)));
    values.emplace_back("JobDescription", texts.value(0, 0));
    values.emplace_back("AdditionalWebPosting", texts.value(0, 1));
    return values;
}

// One index for each type of order, from the same template.
struct Indexes {
    // Both arrays are indexed by isCareer, false being 0 and true 1, so temporary must stay first.
    IndexPage page[2]; // temporary, career
    QString rows[2];

    // The template is split twice because the standard values differ by type. Filling the row here
    // too leaves just the order's own placeholders for Add.
    Indexes(const QString& text, IndexPage::Kind kind, const std::function<Placeholders(const char*)>& standard)
        : page{IndexPage::From(text, kind), IndexPage::From(text, kind)} {
        page[0].Fill(standard("Temporary"));
        page[1].Fill(standard("Career"));
    }
    // Rows pile up in the order of the calls, so the index is sorted as the query's rows are.
    void Add(bool isCareer, const Placeholders& values) { rows[isCareer] += Filled(page[isCareer].row, values); }
    // Name "City" gives CareerIndexCity.htm and TempIndexCity.htm. Both are written even when a
    // type has no orders; the page then has its header and trailer alone.
    void Write(WebFolder& folder, const QString& name) const {
        for (const bool isCareer : {true, false})
            folder.Write((isCareer ? "CareerIndex" : "TempIndex") + name + ".htm",
                         page[isCareer].header + rows[isCareer] + page[isCareer].trailer);
    }
};

class TfrmOrderPublish : public TBaseOKCancelForm {
public:
    TfrmOrderPublish() : TBaseOKCancelForm("OM09") { setWindowTitle("Publish Orders to the Web"); }

private:
    QGroupBox& countGroup = group("Orders");
    QLabel& counts = widget("lblCounts", new QLabel);
    QLabel& policy = widget("lblPolicy", new QLabel);
    QGroupBox& fileGroup = group("Publishing Information");
    TQORxEdit& pdepubdir =
        field<TQORxEdit>("pdepubdir", "Publishing Work Directory").length(250).required().wide().lookup([this] { chooseFolder(); });
    TQORxEdit& pdeMasterTemplate = file("pdeMasterTemplate", "Master Site Template");
    TQORxEdit& pdeGeoIndexTemplate = file("pdeGeoIndexTemplate", "Geographic Index Template");
    TQORxEdit& pdeTitleIndexTemplate = file("pdeTitleIndexTemplate", "Job Title Index Template");
    TQORxEdit& pdeTempOrderTemplate = file("pdeTempOrderTemplate", "Temp Order Template");
    TQORxEdit& pdeCareerOrderTemplate = file("pdeCareerOrderTemplate", "Career Order Template");
    TQORCheckbox& pdckPublishingWizard = field<TQORCheckbox>("pdckPublishingWizard", "Use MS Web Publishing Wizard").notSaved();

    struct Kept { // for the next time, on this workstation
        const char* key;
        TQORxEdit& edit;
    };
    // FormCreate loads from this table and keepPaths writes from it, so a path added here is both
    // restored and kept. Changing a key loses the paths that workstations have under the old one.
    const std::array<Kept, 6> kept_{{{"OrderOutputDir", pdepubdir},
                                     {"OrderSiteTemplate", pdeMasterTemplate},
                                     {"OrderGeoIndexTemplate", pdeGeoIndexTemplate},
                                     {"OrderTitleIndexTemplate", pdeTitleIndexTemplate},
                                     {"OrderTempTemplate", pdeTempOrderTemplate},
                                     {"OrderCareerTemplate", pdeCareerOrderTemplate}}};
    static constexpr const char* section = "OrderPublishingConfiguration";

    // Makes a template box with its file lookup and its rule. The edit is captured by reference,
    // which holds because the lambdas belong to the field itself.
    TQORxEdit& file(const char* name, const char* caption) {
        TQORxEdit& edit = field<TQORxEdit>(name, caption).length(250).wide();
        edit.SetLookup([this, &edit] { chooseTemplate(edit); });
        // The rule gives an empty string when the path is fine, otherwise the message. A blank
        // path passes, since whether a box may be blank is set separately by SetRequired. The
        // caption "Temp Order Template" makes the message begin "The Temp Order template file was
        // not found".
        edit.SetRule([&edit, caption] {
            const QString path = edit.GetEditText();
            if (path.isEmpty() || QFileInfo(path).isFile()) return QString();
            return "The " + QString(caption).remove(" Template") +
                   " template file was not found at this location.\r\nPlease correct this before proceeding.";
        });
        return edit;
    }

    void FormCreate() override {
        fileGroup.setMinimumWidth(640); // paths are long
        // The master site template is left out: without it, publishing goes ahead but writes no
        // start page.
        for (TQORxEdit* edit : {&pdeGeoIndexTemplate, &pdeTitleIndexTemplate, &pdeTempOrderTemplate, &pdeCareerOrderTemplate})
            edit->SetRequired(true);
        const TIniFile settings(WorkIniFile());
        for (const auto& [key, edit] : kept_) {
            // keepPaths writes "NONE" for a blank box, so that word is turned back into an empty
            // one here. compare gives 0 for a match, hence the order of the two results.
            const QString value = settings.ReadString(section, key);
            edit.Load(value.compare("NONE", Qt::CaseInsensitive) ? value : QString());
        }
        // Without the program on this workstation the choice isn't offered, so bSaveClick has a
        // program to start when the box is ticked.
        pdckPublishingWizard.setVisible(!wizard().isEmpty());
        showOrders();
    }

    // The counts are orders marked for the Web, whatever their status. They are called possible
    // because the rows to be published come from a separate query in publish and may be fewer.
    void showOrders() {
        const auto candidates = [](const char* type) {
            return db1.ExecuteCommand(QString("SELECT COUNT(*) FROM OrderMaster WHERE WebIsPublished = 1 and ordertype = '%1'").arg(type))
                .toInt();
        };
        // For "Temp Order", 0 gives "(No Temp Orders to Publish)", 1 gives "1 Possible Temp Order
        // to Publish" and 2 gives "2 Possible Temp Orders to Publish".
        const auto told = [](int count, const QString& what) {
            if (!count) return "(No " + what + "s to Publish)";
            return QString("%1 Possible %2%3 to Publish").arg(count).arg(what, count == 1 ? "" : "s");
        };
        const int career = candidates("C"), temporary = candidates("T");
        counts.setText(told(career, "Career Order") + '\n' + told(temporary, "Temp Order") + '\n' +
                       (career + temporary ? QString("(%1 Total Possible Orders to Publish)").arg(career + temporary)
                                           : QString("(No Orders to Publish)")));
        const auto allowed = [](const char* what, const Setting<bool>& key) {
            return QString("Publish %1 Orders: %2").arg(what, db1.Config(key) ? "Yes" : "No");
        };
        policy.setText(QStringList{
            allowed("Active Temporary", Key::PublishTemporaryActive), allowed("Unfilled Temporary", Key::PublishTemporaryUnfilled),
            allowed("Inquiry Temporary", Key::PublishTemporaryInquiry), allowed("Open Career", Key::PublishCareerOpen)}
                           .join('\n'));
    }

    // --- Paths

    void chooseFolder() {
        const QString path = QFileDialog::getExistingDirectory(this, "Select a folder and click OK", pdepubdir.GetEditText());
        // Cancelling the dialog gives an empty path, and the box then keeps what it had.
        if (!path.isEmpty()) pdepubdir.SetEditText(path);
    }

    void chooseTemplate(TQORxEdit& edit) {
        // The name is built from the screen and not from the box, so the template boxes share one
        // remembered folder.
        const QString folder = GetScreenID() + "_A";
        const QString path = QFileDialog::getOpenFileName(this, edit.GetLabel(), OpenDialogFolder(folder), "HTML Document (*.htm *.html)");
        if (path.isEmpty()) return;
        RememberFileOpenDlgFolder(folder, path);
        edit.SetEditText(path);
    }

    // Called after a successful run and when the user answers Yes on closing, so a failed run
    // leaves the stored paths alone.
    void keepPaths() {
        TIniFile settings(WorkIniFile());
        for (const auto& [key, edit] : kept_)
            settings.WriteString(section, key, edit.GetEditText().isEmpty() ? "NONE" : edit.GetEditText());
    }

    // The program that uploads the folder, if this workstation has one.
    static QString wizard() {
        // The setting may name the program itself or the folder that holds it; both are tried, in
        // that order. An empty result means there is none, which FormCreate uses to hide the check
        // box.
        const QString place = TIniFile(WorkIniFile()).ReadString(section, "WebWizard").trimmed();
        for (const QString& path : {place, AddBackSlash(place) + "WPWIZ.EXE"})
            if (QFileInfo(FindFile(path)).isFile()) return FindFile(path);
        return {};
    }

    // Yes keeps the paths for the next time but publishes nothing. Cancel is the one answer that
    // leaves the screen open.
    bool FormCloseQuery() override {
        if (isHidden() || !ChangesMade()) return true;
        const SaveAnswer answer = Message5185();
        if (answer == SaveAnswer::Yes) keepPaths();
        return answer != SaveAnswer::Cancel;
    }

    // --- Publishing

    void bSaveClick() override {
        if (!InitializeSaveVariables() || MissingRequired()) return;
        try {
            // False means that the user declined to replace the earlier pages. Nothing has been
            // written by then, so the screen stays open at the folder.
            if (!publish()) return pdepubdir.FocusEdit();
        } catch (const EAbort&) {
            // The error has already been shown where it arose. This just tidies the screen and
            // passes the exception on, so neither the paths are kept nor success reported.
            status().clearMessage();
            pdepubdir.FocusEdit();
            throw;
        }
        status().showMessage("Updating Workstation Configuration...");
        keepPaths();
        if (pdckPublishingWizard.GetChecked()) {
            status().showMessage("Starting MS Web Publishing Wizard...");
            RunProgram(wizard(), {pdepubdir.GetEditText()});
        }
        inform("The selected orders have been created in the specified \r\nPublishing Work Directory\r\n");
        TBaseOKCancelForm::bSaveClick();
    }

    // Gives the text of a template. A needed one that can't be read shows an error and aborts;
    // otherwise the result is empty, which makes IndexPage::From fall back to its built-in page.
    static QString textIn(const QString& path, bool isNeeded = true) {
        QFile file(FindFile(path));
        if (!QFileInfo(file).isFile() || !file.open(QIODevice::ReadOnly)) {
            if (!isNeeded) return {};
            showError("Error Loading: " + path + "\r\n\r\nWeb Publishing Aborted");
            throw EAbort();
        }
        return textOf(file.readAll());
    }

    // Everything read from the template files, with the standard values filled in. The order pages
    // are indexed by isCareer, as in Indexes.
    struct Templates {
        QString start, order[2]; // temporary, career
        Indexes places, titles;
    };
    Templates readTemplates() const {
        // The name and the date are captured once, so all pages of a run carry the same date even
        // if it passes midnight.
        const auto standard = [name = db1.Config(Key::AuthorizedName),
                               today = houseLocale.toString(QDate::currentDate(), "MMMM d, yyyy")](const char* type) {
            return Placeholders{{"AuthorizedName", name}, {"OrderType", type}, {"PublishDate", today}};
        };
        const auto page = [&](const TQORxEdit& file, const char* type) { return Filled(textIn(file.GetEditText()), standard(type)); };
        // The index templates go in unfilled, because Indexes fills its two copies with different
        // order types. They may also be unreadable, while the order templates and a named master
        // template may not.
        return {hasStartPage() ? page(pdeMasterTemplate, "") : QString(),
                {page(pdeTempOrderTemplate, "Temporary"), page(pdeCareerOrderTemplate, "Career")},
                {textIn(pdeGeoIndexTemplate.GetEditText(), false), IndexPage::ByPlace, standard},
                {textIn(pdeTitleIndexTemplate.GetEditText(), false), IndexPage::ByTitle, standard}};
    }
    bool hasStartPage() const { return !pdeMasterTemplate.GetEditText().isEmpty(); }

    bool publish() {
        const QString path = pdepubdir.GetEditText();
        WebFolder folder(path);
        // Asked before anything is read or removed, so answering No leaves the folder and the
        // database as they were.
        if (folder.HasPages() && !confirm("You are about to replace the pages that were published in:\r\n\r\n" + path +
                                          "\r\n\r\nAre you sure that you want to do this?"))
            return false;

        const WaitCursor wait;
        status().showMessage("Creating Orders...");
        Templates templates = readTemplates(); // what can't be read is found before anything is taken away
        const ResultSet orders = db1.Query("EXECUTE QOR_OM_WEBTEMP 'GEO'");
        // The query reports left-out orders by a flag in its rows, and looking at the first row is
        // enough for the message. It informs only; publishing continues with the remaining orders.
        if (orders.value(0, leftOutColumn) == "1")
            inform("Some orders have been removed from the Web Publishing list.\r\n\r\nThese orders are missing "
                   "either Purchase Order or Invoice Field \r\ninformation that the billing profiles for these orders "
                   "require.");

        // From here on the earlier pages are gone, and an error leaves a partly written folder.
        // Clear must come before the first Write, which refuses a name that already exists.
        folder.Clear();
        writeOrders(folder, orders, templates);
        writeTitles(folder, templates.titles);
        // Web servers differ in which file they serve for a bare folder address, so the same start
        // page is written under three usual names.
        if (hasStartPage())
            for (const char* name : {"index.htm", "index.html", "default.htm"}) folder.Write(name, templates.start);
        // The picture is optional: without the file in the application's folder the pages are
        // published all the same.
        const QString picture = FindFile(GetReadOnlyPathApplication() + "WWWlogo.gif");
        if (QFileInfo(picture).isFile()) folder.Copy("WWWlogo.gif", picture);
        return true;
    }

    // Writes each order's page and collects its line for the place index, which is written once
    // all rows are in. The templates are not const because Add extends their index rows.
    static void writeOrders(WebFolder& folder, const ResultSet& orders, Templates& templates) {
        for (int row = 0; row < orders.rowCount(); ++row) {
            const bool isCareer = orders.value(row, typeColumn) == "C";
            const QString order = orders.value(row, 0);
            const Placeholders values = valuesOf(orders, row);
            templates.places.Add(isCareer, values);
            // The key is trimmed for the file name alone; the update and the notice below use it
            // as the database gave it.
            folder.Write("orders/om" + order.trimmed() + ".htm", Filled(templates.order[isCareer], values));
            // Stamped after the page is written, so if a write aborts the run, that order keeps
            // its earlier date while those before it already have the new one.
            db1.Execute("UPDATE OrderMaster SET WebPublishDate = " + SQLDateTime(QDateTime::currentDateTime()) +
                        " WHERE Order_ID = " + QuotedStr(order));
            recordChanges.Tell("OrderMaster", order);
        }
        templates.places.Write(folder, "City");
    }

    static void writeTitles(WebFolder& folder, Indexes& titles) {
        // The orders are queried again, this time with 'JOB', because the index takes its rows in
        // the order they arrive. Their pages already exist, so this adds index lines only.
        const ResultSet orders = db1.Query("EXECUTE QOR_OM_WEBTEMP 'JOB'");
        for (int row = 0; row < orders.rowCount(); ++row) titles.Add(orders.value(row, typeColumn) == "C", valuesOf(orders, row));
        titles.Write(folder, "Job");
    }
};

} // namespace

void RegisterOrderPublishing() {
    RegisterOpener("OM09", [](const Opening&) { ShowScreen<TfrmOrderPublish>({}); });
}
