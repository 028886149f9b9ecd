/*
 * Turns the rows that TABROLES holds for a role into tabs and fills each with a screen when it is
 * seen. Build reads the rows and addRow makes of each a known page, a page of the user's own or a
 * bare one. A RolePage keeps only what to open; being shown, or clicked while in front, makes it
 * open its screen docked inside itself. Build adds to the pages that are there, so a change of
 * role needs CloseScreens first, then, if that gives true, Clear and Build.
 */
#include "shell/main_window/role_tabs.h"

#include "controls/widgets/page_names.h"
#include "core/afterwards.h"
#include "core/messages.h"
#include "core/sql.h"
#include "core/text_parts.h"
#include "database/database.h"
#include "screens/forms/form.h"
#include "screens/forms/record_form.h"
#include "screens/session/desk_roles.h"
#include "screens/session/user.h"

#include <QApplication>
#include <QRegularExpression>
#include <QVBoxLayout>

namespace {

using Role = DeskRole;
constexpr auto& roles = deskRoles;

// What a page shows: a row that holds only a name.
struct Page {
    const char* row;
    const char* screen;
    // Empty: the text of the row serves as caption, too.
    const char* caption = "";
};
constexpr Page pages[] = {
    {"Employee Lookup", "EM02"},
    {"Reporter", "REPORTER"},
    {"Quick Lookup", "QUICKLOOKUP"},
    {"Hot List", "HOTLIST"},
    {"Calendar", "AA01"},
    {"Task List", "TASKLIST"},
    {"Sanctra", "SANCTRA"},
    {"Order Lookup", "OM02"},
    {"Customer Lookup", "CM01"},
    {"Division Lookup", "DV01"},
    {"Contact Lookup", "CT02"},
    {"Vendor Lookup", "AV02"},
    {"Performance Snapshot", "SNAPSHOT"},
    {"ZentraSOURCE", "SO01"},
    {"ZentraSEARCH", "ZS03"},
    {"Payroll and Accounting", "TC02"},
    {"External Programs", "PROGRAMS", "Programs"},
    {"Advanced Schedule", "AS01"},
    {"Background Tab", "", "Background"},
};

// A row of several fields is a page of the user's own: a web address or one record.
struct OwnPage {
    const char* kind;
    const char* screen;
    // With an empty table nothing is looked up, as for a web page.
    const char *table, *key, *notFound; // the record must exist
};
constexpr OwnPage ownPages[] = {
    {"IE", "WEB", "", "", ""},
    {"OM", "OM01", "OrderMaster", "Order_ID", "Order"},
    {"OC", "OM08", "OrderMaster", "Order_ID", "Order"},
    {"DV", "DV02", "DivisionMaster", "Division_ID", "Division"},
};

// A role owns the sequence keys from its first to its last, both included, and their order is that
// of the tabs. The keys of "Personal" are the same for all users, so there the user's ID must
// narrow the rows.
QStringList rowsOf(const Role& role) {
    QString sql = QString("SELECT linedata FROM TABROLES WHERE sequencekey BETWEEN %1 AND %2").arg(role.from).arg(role.to);
    if (QLatin1String(role.name) == "Personal") sql += QString(" AND USERKEY = ") + QuotedStr(User.ID);
    return db1.Query(sql + " ORDER BY sequencekey").texts();
}

// Only what stands between quotes counts, so the comma in the last field above splits nothing. A
// row without quotes gives an empty list, which addRow takes for a plain name.
QStringList fieldsOf(const QString& row) { // "OM","Big order","O0000012","Smith, Jones and Partners"
    static const QRegularExpression quoted("\"([^\"]*)\"");
    QStringList fields;
    for (const QRegularExpressionMatch& field : quoted.globalMatch(row)) fields.append(field.captured(1).trimmed());
    return fields;
}

} // namespace

class RolePage : public QWidget {
public:
    explicit RolePage(Opening opening) : opening_(std::move(opening)) { (new QVBoxLayout(this))->setContentsMargins(0, 0, 0, 0); }
    // Looked up each time instead of kept: once the screen is deleted this gives null, and the
    // page can open it again.
    TBForm* screen() const { return findChild<TBForm*>(QString(), Qt::FindDirectChildrenOnly); }
    void Open() {
        if (!screen()) afterwards(this, [this] { open(); });
    }

protected:
    void showEvent(QShowEvent*) override { Open(); }

private:
    void open() {
        // Asked again here because this runs later than Open: the user may have gone to another
        // tab by then, or an earlier call may have filled the page.
        if (!isVisible() || screen() || !CanOpen(opening_.screen)) return;
        {
            // The inner block ends the life of dock as soon as OpenScreen returns.
            DockNextScreen dock(this);
            OpenScreen(opening_);
        }
        if (!screen()) return;
        // Looks for the first field that Tab could reach. The chain runs on through the whole
        // window, so the search ends where it leaves this page. Focus that the screen has already
        // put inside the page stays where it is.
        QWidget* first = screen()->nextInFocusChain();
        while (isAncestorOf(first) && !(first->focusPolicy() & Qt::TabFocus && first->isEnabled() && first->isVisible()))
            first = first->nextInFocusChain();
        if (isAncestorOf(first) && !isAncestorOf(QApplication::focusWidget())) first->setFocus();
    }

    Opening opening_;
};

RoleTabs::RoleTabs(QWidget* parent) : QTabWidget(parent) {
    setDocumentMode(true);
    // A click on the tab in front shows nothing new, so showEvent doesn't come and the click
    // itself must try again. A click beside the tabs gives -1. The cast relies on addPage putting
    // in nothing but RolePages.
    connect(this, &QTabWidget::tabBarClicked, this, [this](int page) { // the one in front is empty if the server was away
        if (page >= 0 && page == currentIndex()) static_cast<RolePage*>(widget(page))->Open();
    });
}

void RoleTabs::resizeEvent(QResizeEvent* event) {
    QTabWidget::resizeEvent(event);
    fitPageNames(*this, width());
}

void RoleTabs::addPage(const QString& caption, const Opening& opening) {
    const int page = addTab(new RolePage(opening), DoubleAmpersand(caption, caption));
    const bool may = opening.screen != "REPORTER" || User.IsPrintReporter;
    // A page without a screen stays enabled; one whose screen this user can't open is greyed.
    setTabEnabled(page, opening.screen.isEmpty() || (may && CanOpen(opening.screen)));
}

void RoleTabs::addRow(const QString& row) {
    for (const Page& page : pages)
        if (row.compare(QLatin1String(page.row), Qt::CaseInsensitive) == 0)
            return addPage(*page.caption ? QString::fromLatin1(page.caption) : row, {.screen = QLatin1String(page.screen)});

    const QStringList fields = fieldsOf(row);
    for (const OwnPage& page : ownPages) {
        // A row with too few fields or an unlisted kind matches nothing here and ends below as a
        // bare page with the whole row as its caption.
        if (fields.size() < 3 || fields[0].compare(QLatin1String(page.kind), Qt::CaseInsensitive) != 0) continue;
        const QString& record = fields[2];
        // For "OM","Big order","O0000012" this looks in OrderMaster for that Order_ID. If it is
        // missing, only this row is left out; Build goes on with the next.
        if (*page.table && !db1.DoesTableRowExist(QLatin1String(page.table), QLatin1String(page.key) + u'=' + QuotedStr(record))) {
            showError(QString("%1 %2 was not found").arg(QLatin1String(page.notFound), record));
            return;
        }
        const QString& detail = *page.table ? fields.value(4) : fields[1]; // a record's first page, or a caption
        return addPage(fields[1], {.screen = QLatin1String(page.screen), .record = record, .detail = detail});
    }
    addPage(row, {.screen = row.contains("frenzy", Qt::CaseInsensitive) ? "DATAFRENZY" : ""}); // a site or customer may be called so, too
}

QStringList RoleTabs::Roles() {
    QStringList names;
    for (const Role& role : roles)
        if (User.IsPersonalRole || QLatin1String(role.name) != "Personal") names.append(QString::fromLatin1(role.name));
    return names;
}

void RoleTabs::ShowFirst() {
    // If no tab is enabled, this stops at the last one.
    int first = 0;
    while (first < count() - 1 && !isTabEnabled(first)) ++first;
    setCurrentIndex(first);
}

// A role that isn't in the list counts as one without rows. The name given back is spelled as in
// the list: "service" gives "Service". If that role has no rows either, its name is still
// returned, but no page has been added.
QString RoleTabs::Build(const QString& wanted) {
    for (const QString& name : {wanted, QString("Service")}) {
        const auto* role = std::find_if(std::begin(roles), std::end(roles), [&name](const Role& each) {
            return name.compare(QLatin1String(each.name), Qt::CaseInsensitive) == 0;
        });
        const QStringList rows = role == std::end(roles) ? QStringList() : rowsOf(*role);
        for (const QString& row : rows) addRow(row);
        fitPageNames(*this, width());
        if (!rows.isEmpty()) return QString::fromLatin1(role->name);
        showError(QString("No tabs have been set up for your %1 role.\r"
                          "You will be redirected to the Service role instead.")
                      .arg(name));
    }
    return "Service";
}

// Records go first: only they may ask about changes and stay.
bool RoleTabs::CloseScreens() {
    for (const bool records : {true, false})
        for (int i = 0; i < count(); ++i) {
            TBForm* screen = static_cast<RolePage*>(widget(i))->screen();
            // A page that was never seen has no screen to close. When a record refuses in the
            // first round, the other screens are all still open, but records closed before it stay
            // closed.
            if (!screen || bool(qobject_cast<TBaseForm*>(screen)) != records) continue;
            if (!screen->CloseDocked()) return false; // it has come to the front to ask
        }
    return true;
}

void RoleTabs::Clear() {
    while (count() > 0) {
        // removeTab only takes the page out and doesn't delete it, so that is done here.
        QWidget* page = widget(count() - 1);
        removeTab(count() - 1);
        page->deleteLater();
    }
}
