#pragma once

#include "controls/form/form_fields.h"
#include "screens/forms/window_queue.h"
#include "screens/session/security.h"

#include <QDialog>
#include <QPointer>
#include <memory>
#include <utility>

class QHBoxLayout;
class QLabel;
class QScrollArea;
class QStatusBar;
class ReadTogether;
class TQORSmoothMenu;

// The root of every screen and dialog: its screen id, its rights, its place among the open screens, the side menu and
// the status line, and how it closes. A screen is opened in two steps, since its fields are declared as members:
// it is constructed, then Open() or ShowModal() creates what follows from them and shows it.
class TBForm : public QDialog, public FormFields {
    Q_OBJECT
    Q_PROPERTY(QString screenID READ GetScreenID)

public:
    explicit TBForm(const char* screenID = "UT01"); // UT01: without an id of its own
    ~TBForm() override;

    const QString& GetScreenID() const { return screenID_; }
    virtual QString Key() const { return {}; } // tells the open screens of one class apart

    bool Open();     // shows it as a window of its own; false when the user may not see it: it is gone then
    int ShowModal(); // QDialog::Accepted or Rejected; refused: Rejected
    void BringForward();
    void FitScreen();            // that has another size, or is another one now
    bool IsBehindDialog() const; // where nobody can use it
    bool IsDocked() const { return !isWindow(); }
    bool CloseDocked(); // what only the main window may do with its pages; false: it stays

    void reject() override { close(); }

protected:
    // The steps of a screen's life. What all screens of a kind do is in FormCreating and FormShowing, whose overrides call
    // the inherited one; a screen has FormCreate and FormShow to itself.
    virtual void FormCreating() {}                 // once, when all members exist
    virtual void FormCreate() {}                   // then
    virtual void FormCreated() {}                  // then: what stands below the screen's own menu items
    virtual void FormShowing() {}                  // each time it is shown, and again after a save: loads and secures
    virtual void FormShow() {}                     // then
    virtual void FormShown() {}                    // then, but not after a save: all fields hold what they begin with
    virtual bool FormCloseQuery() { return true; } // false: stays open
    virtual bool FormKeyDown(QKeyEvent& key);      // true: handled

    void ShowAgain(); // as after a save

    virtual void bExitClick(); // Close, Cancel, Esc
    virtual void bSaveClick() {}
    virtual void SecurityChanged(); // fits the menu to Security()

    // Says what is kept here, above the fields. A click shows the designed captions instead of the customer's own.
    QLabel& heading(const char* text);

    enum class SaveAnswer { Yes, No, Cancel };
    SaveAnswer Message5185(); // asks whether the changes shall be saved

    TQORSecurityType Security() const;
    bool MaySave() const;
    virtual bool MayDelete() const;
    void allowDelete(bool now); // greys "Delete..." also where there is no right to, and says so

    TQORSmoothMenu& menu();          // the side menu, made when first asked for
    void placeBeside(QWidget& list); // at the left of the fields; the line between them can be moved
    QStatusBar& status() { return *status_; }
    QWidget& content() { return *content_; }

    void closeEvent(QCloseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    bool event(QEvent* event) override;
    void changeEvent(QEvent* event) override;
    void showEvent(QShowEvent* event) override;

    std::unique_ptr<ReadTogether> opening_; // until it is on the screen: what it expects to ask

private:
    bool OpenIn(QWidget* page); // as a page of the main window
    TBForm(const char* screenID, QWidget* content);
    void place();
    bool fitInto(const QSize& room);
    void stayAbove();
    bool start(); // creates on the first call and checks the rights

    QString screenID_;
    QWidget* content_;
    QHBoxLayout* middle_;
    QScrollArea* scroll_;
    QStatusBar* status_;
    TQORSmoothMenu* menu_ = nullptr;
    QRect wanted_, fitted_; // its place before a smaller screen came, and on that
    bool unfitted_ = false; // it was minimised when the screen changed
    bool created_ = false;
    bool leavingPage_ = false;
};

// While it lives, the next screen that is opened becomes the content of a page instead of a window of its own.
class DockNextScreen {
public:
    explicit DockNextScreen(QWidget* page) { page_ = page; }
    ~DockNextScreen() { page_ = nullptr; }
    DockNextScreen(const DockNextScreen&) = delete;
    DockNextScreen& operator=(const DockNextScreen&) = delete;
    static bool HasPage() { return page_; } // it takes no slot when there is none
    static QWidget* TakePage() { return std::exchange(page_, nullptr); }

private:
    inline static QWidget* page_ = nullptr;
};

// Brings that screen forward or, if there is none that can be used now, opens a new one. Null when all slots are taken or
// the user may not see it.
template <class T, class... Arguments>
T* BringOrOpen(T* open, Arguments&&... arguments) {
    if (open && !open->IsBehindDialog()) {
        open->BringForward();
        return open;
    }
    if (g_wq.NewWindow() < 0 && !DockNextScreen::HasPage()) return nullptr;
    auto* form = new T(std::forward<Arguments>(arguments)...);
    return form->Open() ? form : nullptr;
}

// The open screen of that class and key, or a new one. A record has ShowRecord (../records/show_record.h).
template <class T, class... Arguments>
T* ShowScreen(const QString& key, Arguments&&... arguments) {
    return BringOrOpen<T>(g_wq.FindForm<T>(key), std::forward<Arguments>(arguments)...);
}
