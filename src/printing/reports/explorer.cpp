/*
 * Shows the reports in two trees, the favorites and all of them, and runs the chosen one with what
 * was entered for it. The tree on the open tab counts: its current node decides what is displayed,
 * run, added or removed. A change of tab or node leads to UpdateReportDisplay(), which builds the
 * parameter fields anew. The catalogue is loaded before the trees, which are filled from it, and
 * the favorites come last, since their reports are then marked in the other tree. Changes to the
 * favorites are saved at once.
 */
#include "controls/widgets/hover_label.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "database/configuration.h"
#include "printing/reports/favorites.h"
#include "printing/reports/find_report.h"
#include "printing/reports/parameters.h"
#include "printing/reports/report_details.h"
#include "printing/reports/report_list.h"
#include "printing/reports/run_report.h"
#include "printing/screens.h"
#include "screens/forms/dialog_form.h"
#include "screens/openers.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QMenu>
#include <QSplitter>
#include <QTabWidget>
#include <QVBoxLayout>

namespace {

// The catalogue of reports, as the office has arranged it and as the user has. The chosen one is asked for its
// parameters and runs.
class TCalvaneReporterMain : public TBaseOKCancelForm {
public:
    TCalvaneReporterMain() : TBaseOKCancelForm("RP01") {
        setWindowTitle("Calvane Reporter");
        addSaveItem("Preview");
        resize(1000, 640);
    }

private:
    QLabel& ReportTitleLabel = widget("ReportTitleLabel", new QLabel);
    TQORHoverLabel& DetailLinkLabel = widget("DetailLinkLabel", new TQORHoverLabel("Details..."));
    QLabel& ReportDescLabel = widget("ReportDescLabel", new QLabel);
    QGroupBox& options = group("Options");
    QWidget& ControlScroller = widget("ControlScroller", new QWidget);

    // Both trees are made without a parent; addTab() hands them to the tab widget in FormCreate().
    ReportTree& MyFavoritesTree = *new ReportTree("MyFavoritesTree");
    ReportTree& ReportTreeView = *new ReportTree("ReportTreeView");
    QTabWidget& ReportPageControl = *new QTabWidget;
    QAction *find_ = nullptr, *preview_ = nullptr, *print_ = nullptr;

    inline static const QList<int> usualWidths{280, 600};
    QSplitter* both_ = nullptr; // the trees and the chosen report
    ReportCatalogue catalogue_;
    // Null while no report is shown or the shown one asks nothing. UpdateReportDisplay() deletes
    // the old fields before it makes others.
    ReportParameters* parameters_ = nullptr; // of the shown report
    QTreeWidgetItem* renamed_ = nullptr;     // the folder whose name is being typed
    QString nameBefore_;
    QString lookedFor_;

    // --- What is shown

    void FormCreate() override {
        // The caption must be the one given to addSaveItem() in the constructor.
        preview_ = menu().MenuItemByCaption("Preview");
        find_ = menu().insertAfter("Close", "Find", [this] { find(); });
        print_ = menu().insertAfter("Preview", "Print", [this] { run(true); });
        menu().addItem("Check Reports", [this] { checkReports(true); });
        if (User.IsAdministrator) menu().addItem("Report List", [] { ShowReportList(); });
        // The layout belongs to the widget it is made for and is reached through layout() later,
        // so no pointer is kept.
        new QVBoxLayout(&ControlScroller);
        ControlScroller.layout()->setContentsMargins(0, 0, 0, 0);
        ReportTitleLabel.setProperty("heading", true);
        ReportTitleLabel.setWordWrap(true);
        ReportDescLabel.setWordWrap(true);
        // Keeps characters such as "<" in a description from being read as markup.
        ReportDescLabel.setTextFormat(Qt::PlainText);
        connect(&DetailLinkLabel, &TQORHoverLabel::clicked, this,
                handler([this] { ShowReportDetails(report(), DetailLinkLabel.mapToGlobal(DetailLinkLabel.rect().bottomLeft())); }));

        ReportPageControl.addTab(&MyFavoritesTree, "Favorites");
        ReportPageControl.addTab(&ReportTreeView, "All Reports");
        ReportPageControl.setMinimumWidth(200); // at 150 percent a small screen has no more
        placeBeside(ReportPageControl);
        // The splitter is the parent of the tabs only once placeBeside() has put them there, so
        // this cannot come earlier.
        both_ = qobject_cast<QSplitter*>(ReportPageControl.parentWidget());
        both_->setStretchFactor(0, 0); // what a report asks needs the room
        both_->setStretchFactor(1, 1);
        both_->setSizes(usualWidths);
        // Handle 1 lies between the two panes. eventFilter() waits there for the double click that
        // restores the usual widths.
        both_->handle(1)->installEventFilter(this);
        connect(&ReportPageControl, &QTabWidget::currentChanged, this, handler([this] { UpdateReportDisplay(); }));
        for (ReportTree* tree : {&MyFavoritesTree, &ReportTreeView}) {
            connect(tree, &QTreeWidget::currentItemChanged, this, handler([this] { UpdateReportDisplay(); }));
            tree->setContextMenuPolicy(Qt::CustomContextMenu);
            connect(tree, &QWidget::customContextMenuRequested, this, [this](const QPoint& at) { runHandler([&] { showMenu(at); }); });
        }
        // This signal comes for other changes in the tree as well, so renamed() must sort out the
        // one that ends a renaming.
        connect(&MyFavoritesTree, &QTreeWidget::itemChanged, this, [this](QTreeWidgetItem* item) { runHandler([&] { renamed(item); }); });
        runHandler([this] { LoadAllReportData(); });
    }

    void LoadAllReportData() {
        const WaitCursor wait;
        catalogue_.Load();
        ReportTreeView.LoadGroups("SELECT Group_ID, Parent_Group_ID, Description, Is_Expanded FROM CFG_REPORT_GROUP "
                                  "ORDER BY Parent_Group_ID, Display_Order");
        ReportTreeView.PopulateGroups("SELECT MEMBER.Group_ID, MEMBER.Report_ID FROM CFG_Report_Group_Members MEMBER, "
                                      "CFG_Reports REPORT WHERE REPORT.Report_ID = MEMBER.Report_ID AND "
                                      "REPORT.Product_Code IN (" +
                                          ReportCatalogue::Editions() + ") ORDER BY MEMBER.Group_ID, MEMBER.Report_ID",
                                      catalogue_);
        // Which groups are empty shows only after the reports have been put in, so this has to
        // follow PopulateGroups().
        ReportTreeView.RemoveEmptyGroups();
        LoadFavorites(MyFavoritesTree, catalogue_);
        // Sets the marks for the start. Adding, removing and deleting a folder each keep them up
        // to date afterwards.
        for (const QTreeWidgetItem* favorite : MyFavoritesTree.all(ReportTree::ReportItem))
            ReportTreeView.mark(ReportTree::idOf(favorite).toInt(), true);
    }

    void FormShow() override {
        const bool hasFavorites = !MyFavoritesTree.all(ReportTree::ReportItem).isEmpty();
        // Without favorites the second tab is opened, as the first would have nothing to choose.
        ReportPageControl.setCurrentIndex(hasFavorites ? 0 : 1);
        tree().setFocus();
        if (!GetTrainingDatabase(db1)) checkReports(false);
    }

    void SecurityChanged() override { UpdateReportDisplay(); }

    // Relies on the order of the addTab() calls: the favorites are at index 0.
    ReportTree& tree() const { return ReportPageControl.currentIndex() == 0 ? MyFavoritesTree : ReportTreeView; }
    bool isFavorites() const { return &tree() == &MyFavoritesTree; }
    QTreeWidgetItem* node() const { return tree().currentItem(); }

    // Throws when no report is current or the catalogue does not have it, so callers use the
    // result without a check. The reference leads into catalogue_, which is loaded once, in
    // FormCreate().
    const TReportData& report() const {
        const TReportData* one = ReportTree::IsAReport(node()) ? catalogue_.Find(ReportTree::idOf(node()).toInt()) : nullptr;
        if (!one) throw std::runtime_error("No Report Selected");
        return *one;
    }

    void UpdateReportDisplay() {
        const bool isReport = ReportTree::IsAReport(node());
        // Runs are barred first and allowed in the last line only. If building the fields throws,
        // Preview and Print stay disabled and the report cannot run with half of its fields.
        allowRuns(false);
        for (QWidget* widget : std::initializer_list<QWidget*>{&ReportTitleLabel, &DetailLinkLabel}) widget->setVisible(isReport);
        renamed_ = nullptr; // its name was left as it was, and it may be deleted
        options.hide();
        // The member is null before the old fields are destroyed, and it stays null for a report
        // that asks nothing, which run() takes into account.
        delete std::exchange(parameters_, nullptr);
        if (!isReport) return ReportDescLabel.setText("Choose a report at the left");
        const TReportData& shown = report();
        ReportTitleLabel.setText(shown.title + "  (" + shown.number + ')');
        ReportDescLabel.setText(shown.description);
        // Leaving out the details is an option of its own, so a report without parameters gets the
        // panel too if it allows that.
        if (!shown.parameters.empty() || shown.canSuppressDetails) {
            parameters_ = new ReportParameters(shown, catalogue_);
            ControlScroller.layout()->addWidget(parameters_);
            options.setTitle(parameters_->heading());
            options.show();
        }
        allowRuns(true); // it can be asked for all that it needs
    }

    void allowRuns(bool may) {
        preview_->setEnabled(may);
        print_->setEnabled(may);
    }

    // With false, as at opening, only missing files are reported. The menu item passes true, so
    // the user gets an answer in either case.
    void checkReports(bool alsoWhenCorrect) {
        const QStringList missing = ReportCatalogue::Missing();
        if (!missing.isEmpty())
            ask({.text = "Warning:  Some reports are not configured correctly in this database.\r\n\r\nReport files are "
                         "missing for the following report(s): \r\n\r\n" +
                         missing.join("\r\n"),
                 .type = MessageType::Warning});
        else if (alsoWhenCorrect)
            inform("All reports are configured correctly in this database");
    }

    // --- Running

    void bSaveClick() override { run(false); } // it stays open

    void run(bool printsAtOnce) {
        if (!InitializeSaveVariables()) return; // what is being typed counts
        const TReportData& chosen = report();
        // An invalid field ends the run before anything is sent, and the form stays as it is.
        if (parameters_ && parameters_->InvalidField()) return;
        // Without a parameter panel the report gets an empty list, an empty text and its full
        // details.
        RunReport(chosen, {.values = parameters_ ? parameters_->values() : QStringList(),
                           .asked = parameters_ ? parameters_->asked() : QString(),
                           .suppressesDetails = parameters_ && parameters_->suppressesDetails(),
                           .printsAtOnce = printsAtOnce});
    }

    // --- Favourites

    void addToFavorites(const TReportData& added) {
        QTreeWidgetItem* folder = AskForFavoriteFolder(MyFavoritesTree, added);
        // Null means that no folder was chosen, and the favorites stay as they were.
        if (!folder) return;
        MyFavoritesTree.setCurrentItem(MyFavoritesTree.AddReport(folder, added));
        // Climbs from the folder to the top, since a folder is seen only if all those above it are
        // open. This has to come before SaveFavorites().
        for (; folder; folder = folder->parent()) folder->setExpanded(true); // it is seen, also the next time
        SaveFavorites(MyFavoritesTree);
        ReportTreeView.mark(added.id, true);
    }

    void removeFromFavorites() {
        // Taken before the node is deleted, because report() goes by the current node and would
        // then find another one or none.
        const int id = report().id;
        delete node();
        // A report may lie in several folders. If one of two copies is removed, nodesOf() still
        // finds the other and the mark stays.
        ReportTreeView.mark(id, !MyFavoritesTree.nodesOf(id).isEmpty());
        SaveFavorites(MyFavoritesTree);
    }

    void rename() {
        QTreeWidgetItem* folder = node();
        folder->setFlags(folder->flags() | Qt::ItemIsEditable);
        nameBefore_ = folder->text(0);
        // Set only after setFlags(), which itself sends itemChanged. Were it set earlier,
        // renamed() would take that signal for the end of the typing.
        renamed_ = folder;
        MyFavoritesTree.editItem(folder);
    }

    void renamed(const QTreeWidgetItem* item) {
        // Changes to other nodes, and those made while nothing is being renamed, end here.
        if (item != renamed_) return;
        // Cleared before the old name is put back, because setText() sends itemChanged again and
        // would otherwise lead in here a second time.
        QTreeWidgetItem* folder = std::exchange(renamed_, nullptr);
        if (folder->text(0).trimmed().isEmpty()) return folder->setText(0, nameBefore_);
        SaveFavorites(MyFavoritesTree);
    }

    void deleteFolder() {
        if (!confirm(QString("Delete the folder '%1' and all of its contents?").arg(node()->text(0)))) return;
        delete node();
        // The folder took its reports and subfolders with it. Which reports lost their last copy
        // is not recorded, so the marks of the whole catalogue are set anew.
        for (const TReportData& one : catalogue_.reports()) ReportTreeView.mark(one.id, !MyFavoritesTree.nodesOf(one.id).isEmpty());
        SaveFavorites(MyFavoritesTree);
    }

    void find() {
        const TReportData* found =
            FindAReport({.catalogue = catalogue_,
                         .isFavorite = [this](const TReportData& one) { return !MyFavoritesTree.nodesOf(one.id).isEmpty(); },
                         .addToFavorites = [this](const TReportData& one) { addToFavorites(one); },
                         .text = lookedFor_});
        if (!found) return;
        // The favorites come first: a report that is in both trees is shown there, at the first
        // place where it is found. The return below ends the search at that tree.
        for (ReportTree* where : {&MyFavoritesTree, &ReportTreeView}) {
            const QList<QTreeWidgetItem*> nodes = where->nodesOf(found->id);
            if (nodes.isEmpty()) continue;
            ReportPageControl.setCurrentWidget(where);
            where->setCurrentItem(nodes.first());
            return where->setFocus();
        }
    }

    // --- Menus and keys

    void showMenu(const QPoint& at) {
        QMenu menu;
        // The menu exists only while it is open, so its shortcuts mainly show the keys; otherwise
        // FormKeyDown() answers them.
        const auto add = [&](const char* caption, const QKeySequence& keys, auto run) {
            QAction* action = menu.addAction(caption, this, handler(run));
            action->setShortcut(keys);
            return action;
        };
        if (ReportTree::IsAReport(node())) {
            // Follows the state of the main menu's action, so the report cannot be run from here
            // while allowRuns() bars it.
            add("Print", Qt::CTRL | Qt::Key_P, [this] { run(true); })->setEnabled(print_->isEnabled());
            add("Preview", Qt::Key_F9, [this] { run(false); })->setEnabled(preview_->isEnabled());
            add("Add to Favorites...", Qt::Key_Insert, [this] { addToFavorites(report()); })->setEnabled(!isFavorites());
            add("Remove From Favorites", Qt::Key_Delete, [this] { removeFromFavorites(); })->setEnabled(isFavorites());
            add("Find Report", Qt::Key_F3, [this] { find(); });
        } else if (isFavorites() && node() && node()->parent()) {
            // Only a folder with a parent gets here, so those at the top of the favorites can be
            // neither renamed nor deleted.
            add("Rename", {}, [this] { rename(); });
            add("Delete", {}, [this] { deleteFolder(); });
        }
        // Nothing was added for a group among all reports or a top folder, and no empty menu is
        // opened. The position is relative to the viewport, not to the tree's frame.
        if (!menu.isEmpty()) menu.exec(tree().viewport()->mapToGlobal(at));
    }

    bool eventFilter(QObject* object, QEvent* event) override {
        // Whatever is not a double click on the handle goes on to the base class. The first test
        // covers events that come before the splitter is known.
        if (!both_ || object != both_->handle(1) || event->type() != QEvent::MouseButtonDblClick)
            return TBaseOKCancelForm::eventFilter(object, event);
        both_->setSizes(usualWidths);
        return true;
    }

    bool FormKeyDown(QKeyEvent& key) override {
        const bool prints = key.key() == Qt::Key_P || key.key() == Qt::Key_F1;
        // Insert and Delete count only while the tree has the focus, since in a parameter field
        // they edit the text.
        const bool isOnReport = tree().hasFocus() && ReportTree::IsAReport(node());
        // Ctrl+P and Ctrl+F1 print wherever the focus is, Alt+P and Alt+F1 only from the tree. The
        // modifiers must match exactly, so Ctrl+Shift+P is passed on. Triggering a disabled action
        // does nothing, which covers the case that no report is chosen.
        if (prints && (key.modifiers() == Qt::ControlModifier || (key.modifiers() == Qt::AltModifier && tree().hasFocus())))
            print_->trigger();
        else if (key.key() == Qt::Key_F9 && !key.modifiers())
            preview_->trigger();
        else if (key.key() == Qt::Key_F3 && !key.modifiers())
            find_->trigger();
        else if (key.key() == Qt::Key_Insert && isOnReport && !isFavorites())
            addToFavorites(report());
        else if (key.key() == Qt::Key_Delete && isOnReport && isFavorites())
            removeFromFavorites();
        else
            return TBaseOKCancelForm::FormKeyDown(key);
        // Tells the caller that the key has been used, also when the triggered action was
        // disabled.
        return true;
    }
};

} // namespace

void RegisterReporter() {
    RegisterOpener("REPORTER", [](const Opening&) { ShowScreen<TCalvaneReporterMain>({}); });
}
