/*
 * Shows a modal box with facts about the program, its database connection, the user and the
 * folders in use, and buttons that lead to two of the folders and the manual. FormCreate() gathers
 * the facts once and lays them out as a grid of captions and values. What changes while the box is
 * open isn't shown.
 */
#include "controls/house_style.h"
#include "core/constants.h"
#include "core/files.h"
#include "core/handler.h"
#include "core/paths.h"
#include "database/configuration.h"
#include "screens/forms/form.h"
#include "screens/help.h"
#include "screens/session/settings.h"
#include "screens/session/user.h"
#include "shell/help/folders.h"

#include <QCoreApplication>
#include <QGridLayout>
#include <QLabel>
#include <QPushButton>
#include <QStatusBar>

namespace {

// Any setting but "0" and "1", an empty one included, is reported as (2).
QString fullTextSearch() {
    const QString mode = db1.Config(Key::RebuildFullTextIndexes);
    if (mode == u"0") return "Manual index updates by System Admin only (0)";
    if (mode == u"1") return "Index automatically updated after each insert (1)";
    return "Index updated only just before running ZentraSEARCH (2)";
}

class TfrmAbout : public TBForm {
public:
    TfrmAbout() : TBForm("HE03") {}

private:
    void FormCreate() override {
        setWindowTitle(QString("About ") + Settings.productName);
        // An empty caption makes a gap between groups. Of the server's version, which runs over
        // several lines, only the first line is kept.
        const std::pair<const char*, QString> facts[] = {
            {"Calvane Version", Settings.productName},
            {"Build", gCalvaneBuild},
            {"Database Version", User.DataBaseVersion},
            {"", {}},
            {"Data Source", QString("%1 (%2/%3)").arg(User.DataSourceName, User.ServerName, User.DatabaseName)},
            {"Sql Server Version", db1.ExecuteCommand("SELECT @@VERSION").section(u'\n', 0, 0)},
            {"Full Text Search Key", fullTextSearch()},
            {"", {}},
            {"User", User.ID},
            {"Branch", User.branch_id},
            {"", {}},
            {"Executable", QCoreApplication::applicationFilePath()},
            {"User Config Path", GetReadWritePathUser()},
            {"Database Info Path", GetReadWritePathConfigUserDSN(db1)},
        };
        auto& product = widget("Product", new QLabel(Settings.productName));
        product.setStyleSheet(QString("font-size: 22px; color: %1;").arg(house::blue.name()));
        auto& notice = widget("Copyright", new QLabel(QString("© %1 Calvane").arg(ApplicationDate().year())));
        notice.setStyleSheet(QString("color: %1;").arg(house::quiet.name()));

        auto& table = widget("Facts", new QWidget);
        auto* grid = new QGridLayout(&table);
        grid->setContentsMargins(0, 14, 0, 14);
        grid->setHorizontalSpacing(24);
        grid->setColumnStretch(1, 1);
        int row = 0;
        for (const auto& [caption, value] : facts) {
            // Looks at the first character, which for "" is the closing zero. The gap takes a grid
            // row of its own, so row moves on here as well.
            if (!*caption) {
                grid->setRowMinimumHeight(row++, 10);
                continue;
            }
            auto* name = new QLabel(QLatin1String(caption));
            name->setStyleSheet(notice.styleSheet());
            auto* text = new QLabel(value);
            // Lets the user copy a path or a version out of the box.
            text->setTextInteractionFlags(Qt::TextSelectableByMouse);
            grid->addWidget(name, row, 0);
            // The row moves on only here, after caption and value have gone into the same one.
            grid->addWidget(text, row++, 1);
        }

        auto& row2 = widget("Buttons", new QWidget);
        auto* buttons = new QHBoxLayout(&row2);
        buttons->setContentsMargins(0, 4, 0, 6);
        const auto button = [this, buttons](const char* caption, std::function<void()> click) {
            auto* added = new QPushButton(QLatin1String(caption));
            // In a dialog Qt would otherwise let Enter press such a button.
            added->setAutoDefault(false);
            connect(added, &QPushButton::clicked, this, handler(std::move(click)));
            buttons->addWidget(added);
            // Handed back for Close, which FormShow() needs again.
            return added;
        };
        button("Explore &User Folder", ExploreUserFolder);
        button("Explore &Database Folder", ExploreDatabaseFolder);
        buttons->addStretch();
        button("&Help", ShowManual);
        close_ = button("&Close", [this] { close(); });
        status().hide();
    }
    // Close takes the focus in place of the first folder button; FormCreate() has to have set
    // close_ before.
    void FormShow() override { close_->setFocus(); }

    QPushButton* close_ = nullptr;
};

} // namespace

// The temporary form lives until ShowModal() returns.
void ShowAboutForm() { TfrmAbout().ShowModal(); }
