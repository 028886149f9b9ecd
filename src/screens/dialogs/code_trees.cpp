/*
 * Lets the user pick a code from a tree read from a file, or from a flat list handed in. One
 * dialog serves all cases: the Explore tab shows the tree, the Find tab searches for text, and
 * choose takes the current row of the tab in front. The PickFrom functions return that one code,
 * while PickSkills keeps the dialog open and writes into the caller's grid. A file-based tree is
 * checked with hasFile before the dialog is made.
 */
#include "screens/dialogs/code_trees.h"

#include "controls/fields/text_edit.h"
#include "controls/grid/grid.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/ini_file.h"
#include "core/messages.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "database/database.h"
#include "screens/forms/dialog_form.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QFile>
#include <QHeaderView>
#include <QKeyEvent>
#include <QStatusBar>
#include <QTabWidget>
#include <QTreeWidget>
#include <QTreeWidgetItemIterator>

namespace {

struct Tree {
    const char *caption, *file, *missing;
};

#define SYNCHRONIZE                                                                                                                        \
    "If you haven't done so recently, please login to Calvane again\rand check the \"Synchronize Workstation\" box "                       \
    "on the login screen."
const Tree trees[] = {
    // as CodeTree has them
    {"Dictionary of Occupational Titles (DOT) Lookup", "DOTCODE.INI", "DOT code file does not exist.\r" SYNCHRONIZE},
    {"Skill Code Lookup", "SKILLS.INI", "The skill code file was not found.  Please resynchronize the workstation\rat the login screen."},
    {"Industry Code Lookup", "SIC.INI", "SIC code file does not exist.\r" SYNCHRONIZE},
    {"SOC Code Lookup", "SOC.INI", "SOC code file does not exist.\r" SYNCHRONIZE},
    {"Credential Code Lookup", "CREDENTIALS.INI",
     "The credential code file was not found.\rPlease resynchronize the workstation at the login screen."},
    {"Assignment Requirements Lookup", "ASSIGNMENTREQUIREMENTS.INI",
     "The assignment requirement code file was not found.\rPlease resynchronize the workstation at the login "
     "screen."},
};
#undef SYNCHRONIZE

// The position in trees is the value of CodeTree, so the two must stay in the same order.
const Tree& treeOf(CodeTree type) { return trees[int(type)]; }

QString codeFile(const QString& name) { return FindFile(GetReadWritePathConfigUserDSN(db1) + name); }

// A file that cannot be opened gives no lines, like an empty one. Leading tabs are kept, because
// load reads the depth from them.
QStringList linesOf(const QString& fileName) {
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly)) return {};
    return QString::fromUtf8(file.readAll()).remove(u'\r').split(u'\n', Qt::SkipEmptyParts);
}

// "12 - Welding". A line without " - " is no code.
Code picked(const QString& text) {
    // The first dash counts: "12 - Welding - Arc" gives the code "12" and the description "Welding
    // - Arc".
    const qsizetype dash = text.indexOf(" - ");
    return dash < 0 ? Code{} : Code{text.left(dash), text.mid(dash + 3)};
}

// A node at the top has level 0.
int levelOf(const QTreeWidgetItem* item) {
    int level = 0;
    while ((item = item->parent())) ++level;
    return level;
}

class TDialogLookupOccupationalTitle : public TBaseOKCancelForm {
    QWidget& tabExplore = page("Explore");
    QTreeWidget& tree = widget("TreeView1", new QTreeWidget);
    QWidget& tabFind = page("Find");
    // Enter and the lookup button move on to the results; leaving the field searches too but lets
    // the focus go where the user sent it.
    TQORxEdit& dfFind =
        field<TQORxEdit>("dfFind", "Containing Text").wide().lookup([this] { find(); }).onEnterKey([this] { find(); }).onLeave([this] {
            search();
        });
    QTreeWidget& found = widget("lvFindResult", new QTreeWidget);

public:
    // The dialog borrows skills and list, which must outlive it. With list the type plays no part
    // in what is shown; with skills each pick goes into that grid.
    TDialogLookupOccupationalTitle(CodeTree type, const QString& initial, TQORGridSQL* skills = nullptr, const FlatCodes* list = nullptr)
        : TBaseOKCancelForm("UT01"), type_(type), initial_(initial.trimmed()), skills_(skills), list_(list) {
        addSaveItem("Select");
    }

    Code chosen;

private:
    void FormCreate() override {
        // The list's caption is asked for first, since PickFromList has to pass some type along
        // with it.
        setWindowTitle(list_ ? list_->caption : skills_ ? "MultiSkill Code Selection" : QString::fromLatin1(treeOf(type_).caption));
        menu().SaveMenu()->setVisible(!skills_);
        synchronize_ = menu().addItem("Synchronize<br>with the<br>Explore Tab", [this] { synchronize(); });
        tree.setHeaderHidden(!list_);
        tree.setRootIsDecorated(!list_);
        if (list_) tree.setHeaderLabels(list_->headings);
        tree.setUniformRowHeights(true);
        found.setHeaderLabels(list_ ? list_->headings : QStringList{"Code", "Description"});
        found.setRootIsDecorated(false);
        found.setUniformRowHeights(true);
        found.header()->resizeSection(0, 110);
        for (QTreeWidget* list : {&tree, &found}) connect(list, &QTreeWidget::itemDoubleClicked, this, handler([this] { pick(); }));
        // An occupation group is filled when it is opened, by mouse, by key or from code.
        connect(&tree, &QTreeWidget::itemExpanded, this, [this](QTreeWidgetItem* item) { loadOccupations(item); });
        resize(list_ ? 860 : 620, 560);
    }

    void FormShow() override {
        const WaitCursor wait;
        load();
        tree.setCurrentItem(tree.topLevelItem(0));
        auto& pages = *content().findChild<QTabWidget*>("pages");
        connect(&pages, &QTabWidget::currentChanged, this, handler([this] { tabChanged(); }));
        // The tab that is in front at the start sends no change, so its focus and menu are set by
        // hand.
        tabChanged();
        if (skills_) status().showMessage("A double-click or Enter adds a skill");
        // show compares with codes in capitals, so the text for a flat list is raised first. When
        // it finds the code, the search below is not needed.
        if (initial_.isEmpty() || show(list_ ? initial_.toUpper() : initial_)) return;
        dfFind.SetEditText(initial_); // no code: a word
        find();
    }

    // A widget on a tab that is not in front is not visible, so this tells which tab is in use.
    bool finding() const { return found.isVisible(); }

    void tabChanged() {
        synchronize_->setEnabled(finding());
        if (finding())
            dfFind.FocusEdit();
        else
            tree.setFocus();
    }

    // One node a line; the tabs in front of it tell how deep it lies.
    void load() {
        // path holds the branch down to the last node, one entry a level; roots are added to the
        // widget together at the end.
        QList<QTreeWidgetItem*> roots, path;
        if (list_) {
            for (const QStringList& row : list_->rows) roots.append(new QTreeWidgetItem(row));
            tree.addTopLevelItems(roots);
            for (int column = 0; column < list_->headings.size(); ++column) {
                tree.resizeColumnToContents(column);
                // The results have the same columns as the list, so they take over its measured
                // widths.
                found.header()->resizeSection(column, tree.header()->sectionSize(column));
            }
            return;
        }
        for (const QString& line : linesOf(codeFile(QLatin1String(treeOf(type_).file)))) {
            qsizetype depth = 0;
            while (depth < line.size() && line[depth] == u'\t') ++depth;
            // Cuts the branch back to the parent of the new node. After a line with two tabs path
            // has 3 entries; a line with one tab cuts it to 1, and the node hangs below the root.
            // A line that is indented too deep goes under the last node.
            path.resize(std::min(depth, path.size()));
            auto* item = path.isEmpty() ? new QTreeWidgetItem : new QTreeWidgetItem(path.last());
            item->setText(0, line.mid(depth));
            if (path.isEmpty()) roots.append(item);
            // The arrow is shown before there are children, otherwise the group could not be
            // opened and would not be read.
            if (isGroup(item)) item->setChildIndicatorPolicy(QTreeWidgetItem::ShowIndicator);
            path.append(item);
        }
        tree.addTopLevelItems(roots);
    }

    Code codeOf(const QTreeWidgetItem& item) const { return list_ ? Code{item.text(0), item.text(1)} : picked(item.text(0)); }

    // The nine-digit occupations are many; each group's are read when somebody wants to see them.
    bool isGroup(const QTreeWidgetItem* item) const { return type_ == CodeTree::DOT && levelOf(item) == 2; }

    // A group not yet read counts as well, so that Enter opens it instead of picking it.
    static bool hasInside(const QTreeWidgetItem* item) {
        return item->childCount() > 0 || item->childIndicatorPolicy() == QTreeWidgetItem::ShowIndicator;
    }

    void loadOccupations(QTreeWidgetItem* group) {
        // The forced arrow also marks a group as unread. It is taken back before reading, so a
        // group is read once, and one without entries loses its arrow.
        if (!isGroup(group) || group->childIndicatorPolicy() != QTreeWidgetItem::ShowIndicator) return;
        group->setChildIndicatorPolicy(QTreeWidgetItem::DontShowIndicatorWhenChildless);
        const QString code = group->text(0).left(3);
        // The first digit of the group chooses the file and all three the section: group 012 is
        // section 012 of DOTCODE0.INI.
        const TIniFile file(codeFile(QString("DOTCODE") + code.left(1) + ".INI"));
        for (const QString& entry : file.ReadSectionValues(code))
            (new QTreeWidgetItem(group))->setText(0, entry.left(9) + " - " + entry.mid(10));
    }

    bool show(const QString& code) {
        for (QTreeWidgetItemIterator item(&tree); *item; ++item) {
            const QString own = codeOf(**item).code.toUpper();
            // A group whose code begins the wanted one is read on the way. The iterator goes on
            // into the new children, so 012345678 can be found though group 012 was still closed.
            if (!own.isEmpty() && code.startsWith(own)) loadOccupations(*item);
            // Nodes without a code are passed over; an empty text would count as the beginning of
            // any code.
            if (own.isEmpty() || own != code) continue;
            SetControlFocus(&tree);
            tree.setCurrentItem(*item);
            tree.scrollToItem(*item, QAbstractItemView::PositionAtCenter);
            return true;
        }
        return false;
    }

    void synchronize() {
        // The first column of a result is its code. Without a current row nothing happens.
        if (const auto* row = found.currentItem()) show(row->text(0));
    }

    // With no hits the focus stays where it is. If the text has not changed, search does nothing
    // and the earlier results get the focus.
    void find() {
        search();
        if (found.topLevelItemCount() == 0) return;
        SetControlFocus(&found);
        synchronize_->setEnabled(true);
    }

    void search() {
        const QString text = dfFind.GetEditText();
        // Leaving the field after Enter would otherwise search again and throw the user's current
        // row back to the first.
        if (text.isEmpty() || text == searched_) return;
        searched_ = text;
        const WaitCursor wait;
        found.clear();
        QList<QTreeWidgetItem*> rows;
        const auto add = [&](const QString& line, const Code& code) {
            if (line.contains(text, Qt::CaseInsensitive)) rows.append(new QTreeWidgetItem(QStringList{code.code, code.description}));
        };
        // A list is searched over all its columns joined by blanks. For DOT a file of its own is
        // read, with a tab between code and description, because groups not yet opened have no
        // occupations in the tree. The other trees are complete and are searched themselves.
        if (list_) {
            for (const QStringList& row : list_->rows)
                if (row.join(u' ').contains(text, Qt::CaseInsensitive)) rows.append(new QTreeWidgetItem(row));
        } else if (type_ == CodeTree::DOT)
            for (const QString& line : linesOf(codeFile("DOTCODEA.INI"))) add(line, {line.section(u'\t', 0, 0), line.section(u'\t', 1)});
        else
            for (QTreeWidgetItemIterator item(&tree); *item; ++item) add((*item)->text(0), picked((*item)->text(0)));
        found.addTopLevelItems(rows);
        status().showMessage(rows.isEmpty() ? QString("No code contains \"%1\"").arg(text) : QString());
        if (rows.isEmpty()) return;
        // A current row lets Select or Enter take the first hit straight away.
        found.setCurrentItem(rows.first());
    }

    // False means that no row is current, and chosen is left as it was.
    bool choose() {
        const QTreeWidgetItem* item = finding() ? found.currentItem() : tree.currentItem();
        if (!item) return false;
        chosen = finding() ? Code{item->text(0), item->text(1)} : codeOf(*item);
        return true;
    }

    // A double-click or Enter adds a skill and leaves the dialog open for the next one; without a
    // grid it accepts the dialog.
    void pick() {
        if (!choose()) return;
        if (skills_)
            addSkill();
        else
            TBaseOKCancelForm::bSaveClick();
    }

    void bSaveClick() override {
        // Without a row this counts as cancelled, so the caller gets no code instead of an empty
        // one.
        if (!choose()) return reject();
        if (skills_) addSkill();
        TBaseOKCancelForm::bSaveClick();
    }

    void addSkill() {
        const QString id = "Skill ID";
        if (chosen.code.isEmpty()) return;
        status().showMessage(QString("%1 - %2 is in the list").arg(chosen.code, chosen.description)); // which lies behind
        // A skill already in the grid is selected there and not added twice. The message above
        // holds in both cases.
        if (skills_->SelectRow({id}, {chosen.code})) return;
        const int last = skills_->GetRowCount();
        // A last row with an empty ID is used before a new one is added. Rows count from 1: in a
        // grid of 3 rows with row 3 blank, the skill goes into row 3.
        const int row = last > 0 && skills_->CellText(id, last).isEmpty() ? last : skills_->AddBlankRow();
        skills_->SetRow(row);
        skills_->SetCellText(id, chosen.code);
        skills_->SetCellText("Skill Description", chosen.description);
    }

    bool FormKeyDown(QKeyEvent& key) override {
        switch (key.key()) {
        // tabChanged is called here too, since no signal comes when that tab is already in front.
        case Qt::Key_F2: SetControlFocus(&found), tabChanged(); return true;
        case Qt::Key_F5: SetControlFocus(&tree), tabChanged(); return true;
        case Qt::Key_F3: synchronize(); return true;
        case Qt::Key_F4: reject(); return true;
        case Qt::Key_Return:
        case Qt::Key_Enter:
            // In the tree, Enter opens or closes a node that has something inside and picks one
            // that has not. In the results it picks.
            if (QTreeWidgetItem* item = tree.hasFocus() ? tree.currentItem() : nullptr; item && hasInside(item))
                item->setExpanded(!item->isExpanded());
            else if (item || found.hasFocus())
                pick();
            return true;
        default: return TBaseOKCancelForm::FormKeyDown(key);
        }
    }

    CodeTree type_;
    // searched_ is the text whose results are shown now, compared by search.
    QString initial_, searched_;
    TQORGridSQL* skills_;
    const FlatCodes* list_; // instead of a tree
    QAction* synchronize_ = nullptr;
};

// Looks for the main file of the tree; the further DOT files are not checked here.
bool hasFile(CodeTree type) {
    const Tree& tree = treeOf(type);
    if (QFile::exists(codeFile(QLatin1String(tree.file)))) return true;
    showError(QString::fromLatin1(tree.missing));
    return false;
}

} // namespace

// Nothing is returned when the file is missing, when the dialog is cancelled or when no row was
// current on Select.
std::optional<Code> PickFromTree(CodeTree type, const QString& initial) {
    if (!hasFile(type)) return {};
    TDialogLookupOccupationalTitle dialog(type, initial);
    if (dialog.ShowModal() != QDialog::Accepted) return {};
    return dialog.chosen;
}

std::optional<Code> PickFromList(const FlatCodes& list, const QString& initial) {
    // No file is read for a flat list; the type merely fills the parameter.
    TDialogLookupOccupationalTitle dialog(CodeTree::Skill, initial, nullptr, &list);
    if (dialog.ShowModal() != QDialog::Accepted) return {};
    return dialog.chosen;
}

// Skills are written into the grid as they are picked, so closing the dialog by cancelling does
// not take them back.
void PickSkills(TQORGridSQL& grid) {
    if (hasFile(CodeTree::Skill)) TDialogLookupOccupationalTitle(CodeTree::Skill, {}, &grid).ShowModal();
}

void LookUpCode(CodeTree tree, TQORPanel& code) {
    // For these two kinds the dialog opens without a start value; the others open at the code in
    // the field. The field changes only when a choice was made.
    const bool beginsAtCode = tree != CodeTree::Credential && tree != CodeTree::AssignmentRequirement;
    if (const auto chosen = PickFromTree(tree, beginsAtCode ? code.GetEditText() : QString())) code.SetEditText(chosen->code);
}
