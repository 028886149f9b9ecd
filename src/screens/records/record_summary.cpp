/*
 * Shows a few lines about another record, fetched by a server procedure that depends on the kind
 * of summary. Show runs it, keeps the filled columns of the row as lines and divides them between
 * a heading and the text below. The key is kept for the context menu, which offers a mail or a
 * letter. An empty key clears the labels and leaves the right click without a menu.
 */
#include "screens/records/record_summary.h"

#include "controls/fields/link_edit.h"
#include "controls/widgets/late_label.h"
#include "core/handler.h"
#include "core/sql.h"
#include "database/database.h"
#include "screens/openers.h"
#include "screens/records/record_context.h"
#include "screens/session/user.h"

#include <QContextMenuEvent>
#include <QLabel>
#include <QMenu>
#include <QVBoxLayout>

namespace {

struct Source {
    const char* command; // answers with one row; %1 is the key
    TQORContext kind;    // whom a mail or a letter goes to
};

const Source& sourceOf(RecordSummary::What what) {
    using enum TQORContext;
    // The value of What is the index, so the entries must stand in the order of that enum:
    // DivisionAddress is 1 and takes the second one.
    static const Source sources[] = {
        {"EXEC ep_get_employee 'NAMEADDRESSPHONE', %1", Employee}, {"EXEC ep_get_division 'NAMEADDRESSPHONE', %1", Division},
        {"EXEC ep_get_division 'CUSTDIVNAME', %1", Division},      {"EXEC ep_get_order 'ASSIGNSUMMARY', %1", Order},
        {"EXEC ep_get_order 'CAREERSUPPLEMENT', %1", Order},       {"EXEC ep_get_order 'ZMATCHSUMMARY', %1", Order},
    };
    return sources[what];
}

} // namespace

RecordSummary::RecordSummary(What what, QWidget* parent) : QFrame(parent), what_(what), name_(new QLabel), text_(new WrappedLabel) {
    // Both properties are set before ensurePolished, so that style rules which depend on them
    // already count when the height is measured.
    name_->setProperty("heading", true);
    text_->setProperty("quiet", true);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 2);
    layout->setSpacing(2);
    for (QLabel* label : {name_, text_}) {
        label->setTextFormat(Qt::PlainText);
        label->setTextInteractionFlags(Qt::TextSelectableByMouse);
        label->setContextMenuPolicy(Qt::NoContextMenu); // it is this frame's
        label->ensurePolished();
        label->setText("Name"); // windows are measured before they are filled
        // Keeps room for one line even while the label is empty.
        label->setMinimumHeight(label->sizeHint().height());
        label->clear();
        // The labels were made without a parent; the layout gives them to this frame, which then
        // deletes them.
        layout->addWidget(label);
    }
}

QString RecordSummary::Text() const { return lines_.join(u'\n'); }

void RecordSummary::Show(const QString& key, const QString& name) {
    key_ = key.trimmed();
    lines_.clear();
    if (!key_.isEmpty()) {
        const ResultSet row = db1.Query(QString::fromLatin1(sourceOf(what_).command).arg(QuotedStr(key_)));
        // Blank columns are dropped, so a missing part of an address leaves no gap.
        for (int column = 0; column < row.columnCount(); ++column)
            if (const QString line = row.value(0, column).trimmed(); !line.isEmpty()) lines_.append(line);
    }
    // A copy, since the heading may take its first line away while Text still returns all of them.
    QStringList below = lines_;
    // Without a name the first line becomes the heading: of Acme, 1 Main St and 555-0100 the last
    // two stay below. With a name all three do. The test for an empty list comes first because
    // takeFirst needs an entry.
    name_->setText(!name.isEmpty() || below.isEmpty() ? name : below.takeFirst());
    // Kinds before OrderAssignments in the enum stand in one line, the others line by line, so the
    // order of the enum matters here, too.
    text_->setText(below.join(what_ < OrderAssignments ? "    " : "\n"));
    const bool isToCome = key_.isEmpty(); // nothing moves when it is chosen
    // Once a key is set, a label without text is hidden and takes no room.
    name_->setVisible(isToCome || !name_->text().isEmpty());
    text_->setVisible(isToCome || !below.isEmpty());
}

// An order's mail goes to its division.
QString RecordSummary::mailAddress() const {
    const TQORContext kind = sourceOf(what_).kind;
    if (kind == TQORContext::Employee)
        return db1.ExecuteCommand("SELECT InternetSMTPEmail FROM EmployeeMaster WHERE Employee_ID = " + QuotedStr(key_));
    // For a division RelatedKey returns the key itself; for an order it looks the division up.
    return db1.ExecuteCommand("SELECT InternetSMTPEmail FROM DivisionMaster WHERE Division_ID = " +
                              QuotedStr(RelatedKey(kind, key_, TQORContext::Division)));
}

void RecordSummary::contextMenuEvent(QContextMenuEvent* event) {
    const TQORContext kind = sourceOf(what_).kind;
    if (key_.isEmpty()) return;
    QMenu menu;
    menu.addAction("Send Email with Outlook", &menu, handler([this] {
                       // This field exists only for the call and is never put on a screen; it
                       // needs its type and address before JustDoIt.
                       TQORLinkEdit mail;
                       mail.SetEditType(TQORLinkEdit::edMail);
                       mail.SetEditText(mailAddress());
                       mail.JustDoIt();
                   }))
        ->setEnabled(User.MSOutlookAccessOK);
    // For an order the letter gets the order itself as its owner, unlike the mail, which goes to
    // the division.
    menu.addAction("Word Document...", &menu,
                   handler([this, kind] { OpenScreen({.screen = "LETTER", .owner = key_, .context = ContextLetters(kind)}); }))
        ->setEnabled(User.MSWordAccessOK && CanOpen("LETTER"));
    menu.exec(event->globalPos());
}
