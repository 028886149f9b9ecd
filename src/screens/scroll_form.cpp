/*
 * Gives screens their common frame: the screen's ID in the status bar, help by menu and F1, a
 * title from the screen table, and the lock on the record shown. FormCreated adds label and menu
 * item, and FormShow settles the title. SetIDVariablesAndLockRow takes the keys and the lock, for
 * which LockRow uses FLockTableName; FormShow fills that name in if it is still empty. ChangesMade
 * and InitializeSaveVariables first make the focused field hand over what was typed.
 */
#include "screens/scroll_form.h"

#include "controls/colours.h"
#include "controls/label_groups.h"
#include "controls/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/screen_table.h"
#include "screens/help.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLabel>
#include <QStatusBar>

// The first two letters tell the kind of record: EM11 gives EM, which picks the colour and the
// table of the creation data.
TBaseScrollForm::TBaseScrollForm(const char* screenID) : TBForm(screenID), FScreenContext(GetScreenID().left(2)) {}

// The colour that the office has given to the screens of a kind.
static QColor contextColour(const QString& letters) {
    // The map holds pointers to members, not colours, so each call reads what Visual has at that
    // moment although the map is built only once.
    static const QHash<QString, QColor TQORVisual::*> colours{
        {QStringLiteral("EM"), &TQORVisual::employee},   {QStringLiteral("TC"), &TQORVisual::employee},
        {QStringLiteral("CM"), &TQORVisual::customer},   {QStringLiteral("BP"), &TQORVisual::customer},
        {QStringLiteral("DV"), &TQORVisual::division},   {QStringLiteral("CT"), &TQORVisual::contact},
        {QStringLiteral("CR"), &TQORVisual::contact},    {QStringLiteral("OM"), &TQORVisual::order},
        {QStringLiteral("ZM"), &TQORVisual::order},      {QStringLiteral("OA"), &TQORVisual::assignment},
        {QStringLiteral("PM"), &TQORVisual::assignment}, {QStringLiteral("PS"), &TQORVisual::assignment},
        {QStringLiteral("AV"), &TQORVisual::vendor},     {QStringLiteral("AP"), &TQORVisual::vendor}};
    const auto colour = colours.constFind(letters);
    // Letters without an entry give an invalid colour, and FormCreated then leaves the stripe out.
    return colour == colours.constEnd() ? QColor() : Visual.*colour.value();
}

namespace {
// What support asks for. A double click shows the captions as they were designed.
class ScreenID : public QLabel {
public:
    explicit ScreenID(TBForm& form) : QLabel(form.GetScreenID()), form_(form) {}

protected:
    void mouseDoubleClickEvent(QMouseEvent*) override {
        runHandler([this] { ResetChangedLabelsWithPassword(form_); });
    }

private:
    TBForm& form_;
};
} // namespace

void TBaseScrollForm::FormCreated() {
    // UT01 gets no label here, and FormShow doesn't look it up in the screen table either.
    if (GetScreenID() != QLatin1String("UT01")) {
        auto* id = new ScreenID(*this);
        id->setObjectName(QStringLiteral("lblScreenID"));
        id->setProperty("quiet", true);
        if (const QColor colour = contextColour(FScreenContext); colour.isValid())
            id->setStyleSheet(QStringLiteral("border-left: 12px solid %1; padding-left: 4px").arg(colour.name()));
        status().addPermanentWidget(id);
    }
    menu().addGap();
    menu().addItem(
        QStringLiteral("Help"), [this] { bHelpClick(); }, 10);
}

void TBaseScrollForm::FormShow() {
    TBForm::FormShow();
    // A filled header marks that the title has been settled, so showing the window again doesn't
    // overwrite a title set since then.
    if (!FCaptionHeader.isEmpty()) return;
    const bool hasOwnId = GetScreenID() != QLatin1String("UT01");
    if (const ScreenRow* screen = hasOwnId ? ScreenInfo.Find(GetScreenID()) : nullptr) {
        if (!screen->Description.isEmpty()) setWindowTitle(screen->Description);
        // A table name that the screen has set itself takes precedence.
        if (FLockTableName.isEmpty()) FLockTableName = screen->FormName;
    }
    FCaptionHeader = windowTitle();
}

bool TBaseScrollForm::FormKeyDown(QKeyEvent& key) {
    // Only the bare key opens the manual; F1 with Shift or Ctrl goes on to the base class.
    if (key.key() == Qt::Key_F1 && key.modifiers() == Qt::NoModifier) {
        bHelpClick();
        return true;
    }
    return TBForm::FormKeyDown(key);
}

void TBaseScrollForm::bHelpClick() { ShowManual(Manual::User); }

void TBaseScrollForm::SetIDVariablesAndLockRow(const QString& primaryID, const QString& contextID) {
    FPrimaryID = primaryID;
    FContextID = contextID;
    if (!FContextID.isEmpty()) creation = ReadCreationData(FScreenContext, FContextID);
    // Without a primary ID there is no row that somebody else could hold, so the screen counts as
    // having its lock.
    if (FPrimaryID.isEmpty())
        FbLocked = true;
    else
        LockRow();
}

void TBaseScrollForm::LockRow() {
    // FbLocked true means that this window holds the row. If somebody else does, it stays false
    // and the user reads who.
    FbLocked = lock_.Take(FLockTableName, FPrimaryID);
    if (FbLocked) return;
    QString text = QStringLiteral("Row %1 is in use by %2").arg(FPrimaryID, lock_.HolderName());
    if (!FLockTableName.isEmpty()) text += QStringLiteral(" in table ") + FLockTableName;
    inform(text);
}

// The field with the focus keeps what is typed until it is left.
static void commitFocus() {
    QWidget* focus = QApplication::focusWidget();
    if (!focus) return;
    // Losing the focus makes the field take the text over; it gets the focus back at once, so the
    // user can go on typing there.
    focus->clearFocus();
    focus->setFocus(Qt::OtherFocusReason);
}

bool TBaseScrollForm::ChangesMade() {
    commitFocus();
    // A new record counts as changed even if nothing has been typed. Without the step above,
    // AnyChanges could miss the field being edited.
    return FWasNew || AnyChanges();
}

bool TBaseScrollForm::InitializeSaveVariables() {
    commitFocus();
    // The check comes after the focus step, so that it sees the last entry as well.
    return !InvalidField();
}
