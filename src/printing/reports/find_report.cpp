/*
 * Lets the user search the catalogue for reports, read about them, add them to the favorites and
 * pick one to go to. Each row of the list keeps only the id of its report, and selected() turns
 * the current row back into catalogue data for the labels, the buttons and the result. What counts
 * as a favorite and how one is added is left to the caller's functions.
 */
#include "printing/reports/find_report.h"

#include "controls/fields/text_edit.h"
#include "controls/widgets/hover_label.h"
#include "core/handler.h"
#include "printing/reports/report_details.h"
#include "printing/reports/report_tree.h"
#include "screens/forms/form.h"

#include <QHeaderView>
#include <QLabel>
#include <QPushButton>
#include <QStatusBar>

namespace {

class TFindReportDlg : public TBForm {
public:
    explicit TFindReportDlg(const FindReport& find) : find_(find) {
        setWindowTitle("Find Report");
        resize(760, 520);
    }
    const TReportData* chosen() const { return chosen_; }

private:
    TQORxEdit& FindEdit = field<TQORxEdit>("FindEdit", "&Look For").wide().onEnterKey([this] { search(); });
    QPushButton& btnFind = button("btnFind", "&Find", [this] { search(); });
    QTreeWidget& ResultsListView = widget("ResultsListView", new QTreeWidget);
    QLabel& title = widget("TitleLabel", new QLabel);
    QLabel& description = widget("DescLabel", new QLabel);
    TQORHoverLabel& details = widget("DetailLinkLabel", new TQORHoverLabel("(details...)"));
    QPushButton& btnAdd = button("btnAdd", "&Add to Favorites", [this] { add(); });
    QPushButton& btnGo = button("btnGo", "&Go To Report", [this] { go(); });
    QPushButton& btnClose = button("btnClose", "&Close", [this] { close(); });
    // A copy of the struct, but its catalogue and text are still the caller's own, so both must
    // outlive the dialog.
    const FindReport find_;
    const TReportData* chosen_ = nullptr;

    void FormCreate() override {
        ResultsListView.setHeaderLabels({"Name", "Number", "Description"});
        ResultsListView.setRootIsDecorated(false);
        ResultsListView.setUniformRowHeights(true);
        ResultsListView.header()->resizeSection(0, 220);
        ResultsListView.header()->resizeSection(1, 70);
        title.setProperty("heading", true);
        description.setWordWrap(true);
        connect(&ResultsListView, &QTreeWidget::currentItemChanged, this, handler([this] { showSelected(); }));
        connect(&ResultsListView, &QTreeWidget::itemActivated, this, handler([this] { go(); }));
        // The link is hidden while no report is selected, so selected() isn't null here. The panel
        // opens just below the title.
        connect(&details, &TQORHoverLabel::clicked, this,
                handler([this] { ShowReportDetails(*selected(), title.mapToGlobal(title.rect().bottomLeft())); }));
    }
    // An earlier search is repeated at once. showSelected() is also needed without one, to disable
    // the buttons and hide the link. The focus is set last because a search with results moves it
    // to the list.
    void FormShow() override {
        FindEdit.SetEditText(find_.text);
        if (!find_.text.isEmpty()) search();
        showSelected();
        FindEdit.FocusEdit();
    }

    // Null when the list has no current row. Otherwise the pointer leads into the catalogue, so it
    // remains good when the list is cleared or the dialog closes.
    const TReportData* selected() const {
        const QTreeWidgetItem* item = ResultsListView.currentItem();
        return item ? find_.catalogue.Find(item->data(0, Qt::UserRole).toInt()) : nullptr;
    }

    void search() {
        // Writes through the reference to the caller's string, which is how the text is still
        // there the next time. That works although find_ is const.
        find_.text = FindEdit.GetEditText();
        ResultsListView.clear();
        for (const TReportData& report : find_.catalogue.reports()) {
            if (!report.ContainsText(find_.text)) continue;
            auto* item = new QTreeWidgetItem(&ResultsListView, {report.title, report.number, report.description});
            item->setData(0, Qt::UserRole, report.id);
            showMark(*item, report);
        }
        const int count = ResultsListView.topLevelItemCount();
        // With no results topLevelItem(0) is null, and so no row is current.
        ResultsListView.setCurrentItem(ResultsListView.topLevelItem(0));
        // Has to come before the message below, since it empties the description when nothing is
        // selected.
        showSelected();
        if (count)
            ResultsListView.setFocus();
        else
            description.setText(QString("Search complete.  No reports found matching '%1'.").arg(find_.text));
        status().showMessage(QString("%1 Reports Found").arg(count));
    }

    void showMark(QTreeWidgetItem& item, const TReportData& report) const {
        item.setIcon(0, reportIcon(find_.isFavorite(report) ? "favorite" : "report"));
    }

    void showSelected() {
        const TReportData* report = selected();
        title.setText(report ? QString("%1  (%2)").arg(report->title, report->number) : QString());
        description.setText(report ? report->description : QString());
        details.setVisible(report);
        btnAdd.setEnabled(report);
        btnGo.setEnabled(report);
    }

    // The button is enabled only with a report selected. The mark is worked out again afterwards
    // by asking isFavorite, so it shows what the caller really did.
    void add() {
        find_.addToFavorites(*selected());
        showMark(*ResultsListView.currentItem(), *selected());
    }

    void go() {
        chosen_ = selected();
        done(Accepted);
    }
};

} // namespace

// The result points into the catalogue and doesn't depend on the dialog. Null when the user closes
// it without going to a report.
const TReportData* FindAReport(const FindReport& find) {
    TFindReportDlg dialog(find);
    return dialog.ShowModal() == QDialog::Accepted ? dialog.chosen() : nullptr;
}
