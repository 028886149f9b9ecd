#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/local_settings.h"
#include "letters/resumes/import_source.h"
#include "platform/mail_account.h"
#include "platform/mail_folders.h"
#include "screens/forms/scroll_form.h"
#include "screens/openers.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QComboBox>
#include <QHeaderView>
#include <QLabel>
#include <QPlainTextEdit>
#include <QScopeGuard>
#include <QSplitter>
#include <QTreeWidget>
#include <QVBoxLayout>

namespace {

// Takes a résumé out of the user's mail: an attachment, or the text of a message. Whoever has asked gets the file.
class TOutlookLookupForm : public TBaseScrollForm {
public:
    TOutlookLookupForm(const MailAccount& account, std::function<void(const QString& file)> taken)
        : mail_(mailOnServer(account)), taken_(std::move(taken)) {
        setWindowTitle("Select Resume From Email");
    }

private:
    QTreeWidget& tvFolders = *named(new QTreeWidget, "tvFolders");
    QComboBox& NumberOfItemsToShow = *named(new QComboBox, "NumberOfItemsToShow");
    QTreeWidget& lvEmails = *named(new QTreeWidget, "lvEmails");
    QPlainTextEdit& memoItem = *named(new QPlainTextEdit, "memoItem");
    QTreeWidget& lvAttachments = *named(new QTreeWidget, "lvAttachments");

    template <class W>
    static W* named(W* widget, const char* name) {
        widget->setObjectName(name);
        return widget;
    }

    void FormCreate() override {
        import_ = menu().addItem("Import as Resume", [this] { lvAttachments.currentItem() ? takeAttachment() : takeBody(); });
        place();
        NumberOfItemsToShow.addItems({"All", "25", "50", "100", "250"});
        NumberOfItemsToShow.setCurrentIndex(1);

        connect(&tvFolders, &QTreeWidget::currentItemChanged, this, handler([this] { readFolder(); }));
        connect(&NumberOfItemsToShow, &QComboBox::activated, this, handler([this] { readFolder(); }));
        connect(&lvEmails, &QTreeWidget::currentItemChanged, this, handler([this] { readMessage(); }));
        connect(&lvAttachments, &QTreeWidget::itemActivated, this, handler([this] { takeAttachment(); }));
        const auto offer = [this](QWidget& on, const QKeySequence& keys, void (TOutlookLookupForm::*take)()) {
            auto* action = new QAction("Import as Resume", &on);
            action->setShortcut(keys);
            action->setShortcutContext(Qt::WindowShortcut);
            connect(action, &QAction::triggered, this, handler([this, take] { (this->*take)(); }));
            on.addAction(action);
            on.setContextMenuPolicy(Qt::ActionsContextMenu);
        };
        offer(lvAttachments, Qt::CTRL | Qt::Key_A, &TOutlookLookupForm::takeAttachment);
        offer(memoItem, Qt::CTRL | Qt::Key_M, &TOutlookLookupForm::takeBody);
        memoItem.viewport()->installEventFilter(this);
        resize(1000, 640);
    }

    bool eventFilter(QObject* object, QEvent* event) override {
        if (object != memoItem.viewport() || event->type() != QEvent::MouseButtonDblClick)
            return TBaseScrollForm::eventFilter(object, event);
        runHandler([this] { takeBody(); });
        return true;
    }

    void place() {
        tvFolders.setHeaderHidden(true);
        lvEmails.setHeaderLabels({"From", "Subject", "Received"});
        memoItem.setToolTip("Double-click to take the text as the resume");
        lvAttachments.setHeaderLabel("Email Attachments (double-click to select)");
        for (QTreeWidget* list : {&lvEmails, &lvAttachments}) {
            list->setRootIsDecorated(false);
            list->setUniformRowHeights(true);
        }
        lvEmails.setSortingEnabled(true);
        for (int column = 0; const int width : {150, 330, 140}) lvEmails.header()->resizeSection(column++, width);
        memoItem.setReadOnly(true);
        memoItem.setProperty("reading", true);

        const auto below = [](const char* caption, QWidget& widget) {
            auto* both = new QWidget;
            auto* column = new QVBoxLayout(both);
            column->setContentsMargins(0, 0, 0, 0);
            auto* label = new QLabel(caption);
            label->setBuddy(&widget);
            column->addWidget(label);
            column->addWidget(&widget);
            return both;
        };
        auto* count = below("Number of most recent emails to display", NumberOfItemsToShow);
        count->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
        auto* left = new QWidget;
        auto* folders = new QVBoxLayout(left);
        folders->setContentsMargins(0, 0, 0, 0);
        folders->addWidget(&tvFolders);
        folders->addWidget(count);
        auto* right = new QSplitter(Qt::Vertical);
        right->addWidget(&lvEmails);
        right->addWidget(below("Email Body", memoItem));
        right->addWidget(&lvAttachments);
        right->setSizes({260, 220, 90});
        auto* all = new QSplitter;
        all->addWidget(left);
        all->addWidget(right);
        all->setSizes({240, 640});
        widget("pnlMail", all);
    }

    void FormShow() override {
        const WaitCursor wait;
        tvFolders.clear();
        favorite_ = LocalConfig(Local::FavoriteMailFolder);
        QTreeWidgetItem* chosen = nullptr;
        for (const MailFolder& folder : mail_->folders()) tvFolders.addTopLevelItem(itemOf(folder, chosen));
        if (QTreeWidgetItem* first = tvFolders.topLevelItem(0)) first->setExpanded(true);
        tvFolders.setCurrentItem(chosen ? chosen : tvFolders.topLevelItem(0));
        readMessage();
        tvFolders.setFocus();
    }

    QTreeWidgetItem* itemOf(const MailFolder& folder, QTreeWidgetItem*& chosen) const {
        auto* item = new QTreeWidgetItem({folder.name + (folder.count > 0 ? QString(" [%1]").arg(folder.count) : "")});
        item->setData(0, Qt::UserRole, folder.id);
        item->setData(0, Qt::UserRole + 1, folder.name);
        if (folder.name.compare(favorite_, Qt::CaseInsensitive) == 0) chosen = item;
        for (const MailFolder& one : folder.folders) item->addChild(itemOf(one, chosen));
        return item;
    }

    static QString idOf(const QTreeWidgetItem* item) { return item ? item->data(0, Qt::UserRole).toString() : QString(); }

    void readFolder() {
        const WaitCursor wait;
        const auto missing = [](const QString& text, const char* otherwise) { return text.isEmpty() ? QString(otherwise) : text; };
        lvEmails.header()->setSortIndicator(-1, Qt::AscendingOrder); // the last one comes first
        lvEmails.clear();
        const QString folder = idOf(tvFolders.currentItem());
        if (folder.isEmpty()) return;
        for (const MailHeader& mail : mail_->messages(folder, NumberOfItemsToShow.currentText().toInt())) {
            auto* item = new QTreeWidgetItem({missing(mail.from, "[from missing]"), missing(mail.subject, "[subject missing]"),
                                              missing(mail.received.toString("yyyy/MM/dd HH:mm:ss"), "[date missing]")});
            item->setData(0, Qt::UserRole, mail.id);
            lvEmails.addTopLevelItem(item);
        }
    }

    void readMessage() {
        message_ = {};
        memoItem.clear();
        lvAttachments.clear();
        if (const QString id = idOf(lvEmails.currentItem()); !id.isEmpty()) {
            const WaitCursor wait;
            auto none = qScopeGuard([this] { lvEmails.setCurrentItem(nullptr); }); // the server may not give it; a click tries again
            message_ = mail_->message(idOf(tvFolders.currentItem()), id);
            none.dismiss();
        }
        memoItem.setPlainText(message_.body);
        for (const MailFile& file : message_.files) lvAttachments.addTopLevelItem(new QTreeWidgetItem({file.name}));
        import_->setEnabled(lvEmails.currentItem());
    }

    void takeAttachment() {
        const int index = lvAttachments.indexOfTopLevelItem(lvAttachments.currentItem());
        if (index < 0) return;
        StoreLocalConfig(Local::FavoriteMailFolder, tvFolders.currentItem()->data(0, Qt::UserRole + 1).toString());
        take(message_.files[std::size_t(index)].name, message_.files[std::size_t(index)].content);
    }

    void takeBody() {
        if (lvEmails.currentItem()) take(message_.subject, message_.body.toUtf8());
    }

    void take(const QString& name, const QByteArray& content) {
        const QString path = CopyOfMailed(name, content);
        if (path.isEmpty()) return;
        const auto taken = taken_;
        close();
        if (taken) taken(path);
    }

    std::unique_ptr<MailFolders> mail_;
    std::function<void(const QString& file)> taken_;
    QString favorite_;
    ReceivedMail message_;
    QAction* import_ = nullptr;
};

} // namespace

void RegisterMailBrowser() {
    RegisterOpener("RESUMEFROMMAIL", [](const Opening& opening) {
        if (storedMailAccount().incoming.name.isEmpty() && !editMailAccount()) return;
        ShowScreen<TOutlookLookupForm>({}, storedMailAccount(), opening.added);
    });
}
