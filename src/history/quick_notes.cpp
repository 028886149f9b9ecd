/*
 * Shows the recent history of one record above a field for a new note, and stores that note as a
 * history entry. The opener turns the request into a kind and a key and shows the window, which
 * reads its configuration once on creation and the history on each show or change of the number of
 * events. Saving runs through bSaveClick and AddHistoryItem to NewEntry::Insert. The configured
 * filter list serves both the query and the warning before a note that the list would hide.
 */
#include "controls/fields/combo.h"
#include "controls/fields/memo.h"
#include "controls/widgets/side_menu.h"
#include "core/handler.h"
#include "core/messages.h"
#include "core/sql.h"
#include "database/configuration.h"
#include "history/choice_row.h"
#include "history/record_titles.h"
#include "screens/forms/dialog_form.h"
#include "screens/history/new_entry.h"
#include "screens/openers.h"
#include "screens/session/user.h"
#include "screens/wait_cursor.h"

#include <QAction>
#include <QGroupBox>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QShortcut>

namespace {

// Writes a plain note into the history of one record, below what was noted last.
class TfrmHistoryAddQuickNote : public TBaseOKCancelForm {
public:
    // FContextID belongs to the base class, so it can't stand in the initializer list.
    TfrmHistoryAddQuickNote(TQORContext context, const QString& key) : TBaseOKCancelForm("HT05"), FContext(context) { FContextID = key; }

    QString Key() const override { return KeyOf(FContext, FContextID); }
    // Static, because the opener needs the key before there is a window; Key() must give the same
    // string. The letters keep an employee and a customer with equal numbers apart.
    static QString KeyOf(TQORContext context, const QString& key) { return ContextLetters(context) + key; }

private:
    // Members are initialized in the order of their declaration, so moving one of these lines also
    // changes when its control is created.
    QGroupBox& records = group("History Records");
    ChoiceRow& pdrgNumberOfEvents = widget("pdrgNumberOfEvents", new ChoiceRow("Show", {"Last 50", "Last 100", "All"}));
    QPlainTextEdit& MemoHistory = widget("MemoHistory", new QPlainTextEdit);
    QGroupBox& note = group("");
    TQORCombo& pdcmbHistoryEvent = field<TQORCombo>("pdcmbHistoryEvent", "Event").codes("IO_HistoryEvent_NoHC").keyType("GEN").required();
    TQORxMemo& pdmemoComment = field<TQORxMemo>("pdmemoComment", "Notes").length(4096).lines(7);
    QPushButton& btnClear = button("btnClear", "&Clear", [this] { clearNote(); });

    void FormCreate() override {
        MemoHistory.setReadOnly(true);
        MemoHistory.setProperty("reading", true);
        MemoHistory.setMinimumSize(560, 220);
        btnClear.setToolTip("Clear the notes");
        pdrgNumberOfEvents.OnChoice([this] { LoadHistory(); });
        pdmemoComment.OnChange([this] { SecurityChanged(); });
        // Qt tells the main Return key from the Enter key of the number pad, so each gets its own
        // shortcut.
        for (const Qt::Key enter : {Qt::Key_Return, Qt::Key_Enter})
            connect(new QShortcut(QKeySequence(Qt::CTRL | enter), this), &QShortcut::activated, this, handler([this] { bSaveClick(); }));
        LoadScreen();
    }

    void LoadScreen() {
        FFilterList = db1.Config(Key::QuickHistoryFilter).trimmed();
        // Slashes at both ends let AddHistoryItem search for whole codes: "GC/FU" becomes
        // "/GC/FU/", in which "/GC/" is found but "/C/" isn't. An empty list must stay empty,
        // since "/" would no longer mean all events.
        if (!FFilterList.isEmpty()) {
            if (!FFilterList.startsWith(u'/')) FFilterList.prepend(u'/');
            if (!FFilterList.endsWith(u'/')) FFilterList.append(u'/');
        }
        pdcmbHistoryEvent.SelectCode(db1.Config(Key::QuickHistoryEvent).trimmed());
    }

    void FormShow() override {
        setWindowTitle(NotesTitle(FContext, FContextID));
        LoadHistory();
        pdmemoComment.FocusEdit();
    }

    void LoadHistory() {
        const WaitCursor wait;
        // In the order of the choices "Last 50", "Last 100" and "All"; 0 is what the procedure
        // gets for all.
        static constexpr int counts[] = {50, 100, 0};
        // The letters get their quotes in the text, the other strings from QuotedStr. One arg()
        // call with all values matters: chained calls would also replace a "%2" that came in with
        // a key.
        const ResultSet entries = db1.Query(QString("EXECUTE QOR_QUICKHISTORY_VIEW '%1', %2, %3, %4, %5")
                                                .arg(ContextLetters(FContext), QuotedStr(FContextID), QuotedStr(FFilterList),
                                                     QString::number(counts[pdrgNumberOfEvents.Choice()]), SQLBit(User.IsPayrollEdit)));
        QStringList lines;
        for (int row = 0; row < entries.rowCount(); ++row)
            for (int column = 0; column < entries.columnCount(); ++column) lines.append(ReQuote(entries.value(row, column)));
        MemoHistory.setPlainText(lines.join(u'\n').trimmed());
    }

    void SecurityChanged() override {
        // Runs at each change of the notes, so Save is off while there is nothing to store.
        menu().SaveMenu()->setEnabled(!pdmemoComment.GetEditText().isEmpty());
        TBaseOKCancelForm::SecurityChanged();
    }

    void clearNote() {
        pdmemoComment.Clear();
        pdmemoComment.FocusEdit();
    }

    // What was typed is never lost: the window stays until the note is stored or given up.
    void bSaveClick() override {
        // An empty note skips the checks and just closes the window. Otherwise the insert comes
        // last, after permission and required fields, and a refusal at any step returns before the
        // base class can close.
        if (!pdmemoComment.GetEditText().isEmpty() && (!MaySave() || MissingRequired() || !AddHistoryItem())) return;
        TBaseOKCancelForm::bSaveClick();
    }

    bool FormCloseQuery() override {
        // Worked out anew at each attempt to close: only text that hasn't been stored is worth a
        // question.
        FCheckForChanges = !pdmemoComment.GetEditText().isEmpty() && !FSavingSuccess;
        return TBaseOKCancelForm::FormCloseQuery();
    }

    bool AddHistoryItem() {
        const QString event = pdcmbHistoryEvent.GetCDCode();
        // With the list "/GC/FU/" and the event "RS", "/RS/" isn't found and the user is asked.
        // Declining gives false, so nothing is inserted and the window stays open. An empty list
        // asks nothing.
        if (!FFilterList.isEmpty() && !FFilterList.contains(u'/' + event + u'/') &&
            !confirm(QString("Event %1 isn't in the filter list.\rYou will not be able to see this history item in Quick History\r"
                             "until the filter list is modified.\r\rWould you like to continue?")
                         .arg(event)))
            return false;

        NewEntry note{.comment = pdmemoComment.GetEditText(), .event = event};
        note.links[FContext] = FContextID;
        note.Insert();
        return true;
    }

    TQORContext FContext;
    QString FFilterList; // "/GC/FU/"; empty: all events
};

void LoadHistoryAddQuick(const Opening& note) {
    // The kind is translated first, so the window's key and the stored link both use the kind that
    // history is kept for.
    const TQORContext context = HistoryContext(note.context);
    if (context == TQORContext::Link || note.owner.isEmpty()) return; // nobody could find the note again
    ShowScreen<TfrmHistoryAddQuickNote>(TfrmHistoryAddQuickNote::KeyOf(context, note.owner), context, note.owner);
}

} // namespace

void RegisterQuickNotes() { RegisterOpener("HT05", LoadHistoryAddQuick); }
