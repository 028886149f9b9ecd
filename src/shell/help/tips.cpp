/*
 * Shows a randomly picked tip from Tips.ini and remembers for each user whether tips appear at
 * startup. The form reads the tips once, while it is constructed, and then moves through them by
 * index. Its checkbox starts with the answer of ShouldShowTipOfTheDay, and closing the form writes
 * the box back to the work file, where the next start finds it.
 */
#include "shell/help/tips.h"

#include "core/handler.h"
#include "core/ini_file.h"
#include "core/paths.h"
#include "screens/forms/form.h"
#include "screens/session/security.h"
#include "screens/session/settings.h"
#include "screens/session/user.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QLabel>
#include <QPushButton>
#include <QRandomGenerator>
#include <QStatusBar>

static const QString showTipAtStartup = "ShowTipAtStartup";

// The access right is asked first; without it the stored choice isn't even read. A user with no
// entry yet gets true, so tips appear until he turns them off.
bool ShouldShowTipOfTheDay() {
    return QORSecurityManager.GetFormIDSecurity("UT18") != TQORSecurityType::NoAccess &&
           TIniFile(WorkIniFile()).ReadBool(showTipAtStartup, User.ID, true);
}

namespace {

QStringList readTips() {
    const TIniFile file(FindFile(GetReadOnlyPathApplication() + "Tips.ini"));
    QStringList tips;
    // Keeps everything after the first equals sign, so "3=Type a=b" gives "Type a=b".
    for (const QString& line : file.ReadSectionValues("Tips")) tips.append(line.section(u'=', 1));
    return tips;
}

class TTipsForm : public TBForm {
public:
    // random() needs the size of tips_, so tips_ has to stay declared before current_. An empty
    // list takes 0 instead, as there is no range to draw from.
    TTipsForm() : TBForm("UT18"), tips_(readTips()), current_(tips_.isEmpty() ? 0 : random()) {}

private:
    void FormCreate() override {
        setWindowTitle(Settings.productName + " Tips and Tricks");
        auto& panel = widget("TipPanel", new QWidget);
        panel.setAttribute(Qt::WA_StyledBackground);
        panel.setStyleSheet("#TipPanel { background: #f2f8f4; border-left: 4px solid #7da27d; }"
                            "#TipTitleLbl { font-size: 17px; color: #3d6b45; }");
        auto* title = new QLabel("Did you know...");
        title->setObjectName("TipTitleLbl");
        text_ = new QLabel;
        text_->setObjectName("TipLbl");
        text_->setWordWrap(true);
        text_->setAlignment(Qt::AlignLeft | Qt::AlignTop);
        text_->setMinimumHeight(90);
        auto* column = new QVBoxLayout(&panel);
        column->setContentsMargins(22, 18, 22, 12);
        column->setSpacing(12);
        column->addWidget(title);
        column->addWidget(text_, 1);

        auto& row = widget("Buttons", new QWidget);
        auto* buttons = new QHBoxLayout(&row);
        buttons->setContentsMargins(0, 8, 0, 2);
        show_ = new QCheckBox("&Show tips at startup");
        show_->setChecked(ShouldShowTipOfTheDay());
        auto* next = new QPushButton("&Next Tip");
        // Also keeps nextTip() away from an empty list, where its remainder would divide by zero.
        next->setEnabled(tips_.size() > 1);
        ok_ = new QPushButton("&OK");
        next->setAutoDefault(false);
        buttons->addWidget(show_);
        buttons->addStretch();
        buttons->addWidget(next);
        buttons->addWidget(ok_);
        connect(next, &QPushButton::clicked, this, handler([this] { nextTip(); }));
        connect(ok_, &QPushButton::clicked, this, handler([this] { close(); }));
        status().hide();
        resize(470, 230);
    }

    void FormShow() override {
        // value() gives an empty text when there are no tips; an index would be out of range.
        text_->setText(tips_.value(current_));
        ok_->setFocus(); // Enter goes on to work
    }

    bool FormCloseQuery() override {
        TIniFile settings(WorkIniFile());
        settings.WriteBool(showTipAtStartup, User.ID, show_->isChecked());
        settings.Save();
        return true;
    }

    int random() const { return QRandomGenerator::global()->bounded(int(tips_.size())); }

    void nextTip() {
        const int before = current_;
        current_ = random();
        // The same tip drawn again gives way to its neighbour, so each click shows another entry.
        // With 5 tips, 4 drawn after 4 becomes (4 + 1) % 5 = 0.
        if (current_ == before) current_ = int((before + 1) % tips_.size());
        text_->setText(tips_[current_]);
    }

    QStringList tips_;
    int current_;
    QLabel* text_ = nullptr;
    QCheckBox* show_ = nullptr;
    QPushButton* ok_ = nullptr;
};

} // namespace

void ShowTipOfTheDay() { ShowScreen<TTipsForm>({}); }
