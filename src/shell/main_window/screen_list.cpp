/*
 * Shows the open screens in a small tool window and works on those selected. The queue g_wq owns
 * the truth: each time it reports a change, fill builds the list anew, and showing, minimizing and
 * closing go back through it. Each item carries a pointer to its form, which selected() reads
 * back. Commands of the submenu run through each(), which leaves out docked screens, while goTo
 * takes these as well. ShowScreenList keeps a single list and makes another once the old one has
 * been closed.
 */
#include "core/handler.h"
#include "screens/forms/form.h"

#include <QKeyEvent>
#include <QListWidget>
#include <QMenu>
#include <QPointer>
#include <QScreen>
#include <QVBoxLayout>

namespace {

class TWindowList : public QWidget {
public:
    explicit TWindowList(QWidget* parent) : QWidget(parent, Qt::Tool) {
        // Closing deletes the window, which sets the QPointer in ShowScreenList to null.
        setAttribute(Qt::WA_DeleteOnClose);
        lbxWindows = new QListWidget;
        lbxWindows->setAccessibleName("Open Screens");
        lbxWindows->setFrameShape(QFrame::NoFrame);
        lbxWindows->setSelectionMode(QAbstractItemView::ExtendedSelection);
        // Sorted by caption, so a row number says nothing about the place in g_wq; go by the
        // pointer in the item.
        lbxWindows->setSortingEnabled(true);
        lbxWindows->setContextMenuPolicy(Qt::CustomContextMenu);
        setFocusProxy(lbxWindows);
        auto* layout = new QVBoxLayout(this);
        layout->setContentsMargins(6, 6, 6, 6);
        layout->addWidget(lbxWindows);
        connect(lbxWindows, &QListWidget::itemDoubleClicked, this, handler([this] { goTo(); }));
        connect(lbxWindows, &QWidget::customContextMenuRequested, this, [this](const QPoint& at) { runHandler([&] { popup(at); }); });
        connect(&g_wq, &TWindowQueue::changed, this, [this] { fill(); });
        fill();
        // After fill, because the corner is reckoned from the width set there.
        moveToCorner();
    }

    void moveToCorner() {
        const QRect screen = this->screen()->availableGeometry();
        move(screen.right() - width() - 8, screen.top() + 60);
    }

protected:
    void keyPressEvent(QKeyEvent* event) override {
        if (event->key() == Qt::Key_Escape) close();
        if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter) goTo();
    }

private:
    void fill() {
        // Selection and current item are remembered by form, as rows shift. These old pointers are
        // only compared here, not followed, since a form that has left the queue may be gone.
        const QList<TBForm*> before = selected();
        const QVariant current = lbxWindows->currentIndex().data(Qt::UserRole);
        lbxWindows->clear();
        for (TBForm* form : g_wq.forms()) {
            auto* item = new QListWidgetItem(form->windowTitle(), lbxWindows);
            // Stored as QObject* because selected() asks for just that type before it casts;
            // change both together.
            item->setData(Qt::UserRole, QVariant::fromValue<QObject*>(form));
            item->setSelected(before.contains(form));
            // NoUpdate moves only the current item; otherwise this would replace the selection
            // just restored.
            if (item->data(Qt::UserRole) == current) lbxWindows->setCurrentItem(item, QItemSelectionModel::NoUpdate);
        }
        setWindowTitle(QString("Screen List     [%1]").arg(lbxWindows->count()));
        const int width = qBound(250, lbxWindows->sizeHintForColumn(0) + 30, 500); // for whole captions
        if (!automaticHeight_) return;
        // Growing from 250 to 330 at x = 1000 moves the window to 920, so its right edge stays at
        // 1250.
        move(x() + this->width() - width, y()); // its right edge stays
        // Ten screens ask for 270; two would ask for 78 and get 160. At most it is 730, or 100
        // less than the screen offers.
        resize(width, qBound(160, lbxWindows->count() * 24 + 30, std::min(730, screen()->availableGeometry().height() - 100)));
    }

    // With floating set, forms docked in a page are left out, as they have no window of their own
    // to move.
    QList<TBForm*> selected(bool floating = false) const {
        QList<TBForm*> forms;
        for (int i = 0; i < lbxWindows->count(); ++i) {
            if (!lbxWindows->item(i)->isSelected()) continue;
            auto* form = static_cast<TBForm*>(lbxWindows->item(i)->data(Qt::UserRole).value<QObject*>());
            if (!floating || !form->IsDocked()) forms.append(form);
        }
        return forms;
    }

    void goTo() {
        for (TBForm* form : selected()) g_wq.ShowForm(form);
    }

    void popup(const QPoint& at) {
        const qsizetype count = selected().size();
        QMenu menu(this);
        const auto add = [](QMenu& to, const char* caption, std::function<void()> click) {
            return to.addAction(QLatin1String(caption), handler(std::move(click)));
        };
        QMenu& screens = *menu.addMenu(count == 1 ? "&Selected Screen" : "&Selected Screens");
        screens.setEnabled(count > 0);
        add(screens, "&Minimize", [this] { each([](TBForm& form) { g_wq.MinimizeForm(&form); }); });
        add(screens, "&Restore", [this] { each([](TBForm& form) { g_wq.ShowForm(&form); }); });
        add(screens, "&Arrange", [this] { arrange(); });
        add(screens, "Ce&nter", [this] {
            each([](TBForm& form) {
                form.showNormal();
                QRect place = form.frameGeometry();
                place.moveCenter(form.screen()->availableGeometry().center());
                // A form higher than the screen would get a negative top when centered, and its
                // caption would be out of reach; it starts at 0 instead.
                form.move(qMax(0, place.left()), qMax(0, place.top()));
            });
        });
        add(screens, "&Close", [this] { each([](TBForm& form) { g_wq.CloseForm(&form); }); });
        QAction* open = add(menu, "&Go To Selected Screen", [this] { goTo(); });
        open->setEnabled(count == 1);
        menu.setDefaultAction(open);
        add(menu, "Select &All", [this] { lbxWindows->selectAll(); })->setEnabled(lbxWindows->count() > 0);
        menu.addSeparator();
        // value refers to the member itself, so a click changes the setting for as long as this
        // window lives, and fill applies it at once.
        const auto option = [&](const char* caption, bool& value) {
            QAction* action = add(menu, caption, [this, &value] {
                value = !value;
                fill();
            });
            action->setCheckable(true);
            action->setChecked(value);
        };
        option("Automatic Height Adjustment", automaticHeight_);
        option("Arrange Screens Vertically", vertically_);
        add(menu, "&Close This Screen List", [this] { close(); });
        menu.exec(lbxWindows->viewport()->mapToGlobal(at)); // the keyboard opens it, too
    }

    void each(const std::function<void(TBForm&)>& work) {
        // The selection is taken once, before the work starts, so a refill on the way doesn't
        // change which forms get their turn.
        for (TBForm* form : selected(true))
            if (g_wq.IndexOfObject(form) > 0) work(*form); // closing one may have closed another
        raise();
    }

    // One behind the other, so that every caption can be read.
    void arrange() {
        constexpr int name = 100; // of a caption
        const QRect area = screen()->availableGeometry();
        QPoint at = area.topLeft();
        each([&](TBForm& form) {
            form.showNormal();
            form.move(at);
            form.raise();
            // Measured after showNormal, from the frame's top to the content's; 26 is the least,
            // should the frame give less.
            const int caption = std::max(26, form.geometry().top() - form.frameGeometry().top());
            at += vertically_ ? QPoint(0, caption) : QPoint(name, 0);
            // Downwards with captions of 30 on an area 1000 high, tops run from 0 to 930; at 960
            // two captions no longer fit, so the next form starts a column 100 to the right.
            if (at.y() + 2 * caption > area.bottom()) at = {at.x() + name, area.top()};
            // With no room for two widths of 100 at the right, it goes on at the left edge, one
            // caption lower. In rows this is the usual step; in columns it comes only when the
            // screen is full.
            if (at.x() + 2 * name > area.right()) at = {area.left(), at.y() + caption};
        });
        activateWindow(); // as it lies on top
    }

    QListWidget* lbxWindows;
    bool automaticHeight_ = true, vertically_ = true;
};

} // namespace

void ShowScreenList() {
    static QPointer<TWindowList> list;
    if (!list) list = new TWindowList(g_wq.MainWindow);                                             // it outlives the screens that it lists
    if (!list->screen()->availableGeometry().contains(list->frameGeometry())) list->moveToCorner(); // a smaller screen has come
    list->show();
    list->raise();
}
