/*
 * Shows the program's questions and messages in one dialog of its own style. InstallHouseMessages
 * registers a presenter, whose ask() puts one question and returns the button pressed, while
 * show() leafs through a list of messages. Both build the dialog, let it measure all its texts
 * with makeRoomFor, fill it with display and then run it. The buttons end the dialog with their
 * answer as its result code, which ask() turns back into an Answer. The title and the report
 * handler are shared by all dialogs.
 */
#include "screens/message_dialog.h"

#include "controls/house_style.h"
#include "controls/widgets/scroll_area.h"
#include "core/handler.h"
#include "platform/typing.h"
#include "platform/window_in_front.h"

#include <QApplication>
#include <QBoxLayout>
#include <QDialog>
#include <QKeyEvent>
#include <QLabel>
#include <QPointer>
#include <QPushButton>
#include <QScreen>
#include <QScrollBar>

namespace {

QString productTitle;
// While this is empty, show() builds no Report button. It is looked at for each new dialog, so a
// handler set later counts from the next one.
std::function<void(const QStringList&)> reportHandler;

const char* captionOf(Answer answer) {
    switch (answer) {
    case Answer::Yes: return "&Yes";
    case Answer::No: return "&No";
    case Answer::Cancel: return "Cancel";
    case Answer::Abort: return "&Abort";
    case Answer::Retry: return "&Retry";
    case Answer::Ignore: return "&Ignore";
    case Answer::All: return "&All";
    case Answer::NoToAll: return "N&o to All";
    case Answer::YesToAll: return "Yes to &All";
    case Answer::Help: return "&Help";
    default: return "OK";
    }
}

const char* iconOf(MessageType type) {
    switch (type) {
    case MessageType::Warning: return "warning";
    case MessageType::Error: return "error";
    case MessageType::Information: return "information";
    default: return "question";
    }
}

// "\r", "\r\n" and "\n" all end a line.
QString lines(QString text) { return text.replace("\r\n", "\n").replace(u'\r', u'\n').trimmed(); }

class TQORMessageDlg : public QDialog {
public:
    explicit TQORMessageDlg(QWidget* caller, const QList<Answer>& buttons, Answer preferred = Answer::None,
                            Answer unattended = Answer::None)
        : QDialog(caller), icon_(new QLabel), text_(new QLabel), room_(new FittingScrollArea(text_)), source_(new QLabel),
          row_(new QHBoxLayout) {
        setObjectName("TQORMessageDlg");
        text_->setTextFormat(Qt::PlainText);
        text_->setWordWrap(true);
        text_->setAlignment(Qt::AlignLeft | Qt::AlignTop);
        text_->setTextInteractionFlags(Qt::TextSelectableByMouse);
        source_->setProperty("quiet", true);

        auto* body = new QHBoxLayout;
        body->setSpacing(18);
        body->addWidget(icon_, 0, Qt::AlignTop);
        body->addWidget(room_);
        body->addStretch(); // a long row of buttons leaves the text beside its icon
        auto* all = new QVBoxLayout(this);
        all->setContentsMargins(24, 22, 24, 18);
        all->setSpacing(14);
        all->addLayout(body, 1);
        all->addWidget(source_);
        all->addLayout(row_);
        all->setSizeConstraint(QLayout::SetFixedSize);
        row_->addStretch();

        // The loop doesn't stop at a match, so the last one wins: OK before Yes before Retry.
        // Abort, Retry and Ignore give Retry; Yes, No and Cancel give Yes.
        if (preferred == Answer::None)
            for (Answer usual : {Answer::Retry, Answer::Yes, Answer::OK})
                if (buttons.contains(usual)) preferred = usual;
        // What closing without a button answers: Cancel, else No, else the first button. Abort,
        // Retry and Ignore therefore give Abort.
        escape_ = buttons.contains(Answer::Cancel) ? Answer::Cancel
                  : buttons.contains(Answer::No)   ? Answer::No
                                                   : buttons.value(0, Answer::OK);
        for (Answer answer : buttons) {
            QPushButton* button = addButton(captionOf(answer), [this, answer] { done(int(answer)); });
            button->setDefault(answer == preferred);
            if (answer == preferred) button->setFocus();
            if (answer == unattended) button->setObjectName("Unattended");
        }
    }

    // `position` counts the buttons that stay to the right of the new one. With OK in place, 1
    // puts Previous before it, then Next between the two, then Report between Next and OK.
    QPushButton* addButton(const char* caption, std::function<void()> onClick, int position = 0) { // from the right
        auto* button = new QPushButton(QString::fromLatin1(caption));
        connect(button, &QPushButton::clicked, this, handler(std::move(onClick)));
        row_->insertWidget(row_->count() - position, button);
        return button;
    }

    // Enough for each of the messages, so that the buttons stay where they are; what is too long for the screen scrolls.
    void makeRoomFor(const TMessageList& messages) {
        // The style may change the font, and the measuring below needs the final one.
        text_->ensurePolished();
        int width = 320, height = 0;
        // The width so far is the lower bound, so it never shrinks: a text of 400 makes it 408, a
        // following one of 200 leaves it there, and one of 900 stops at 560 and wraps.
        for (const TMessageRecord& message : messages) // lines stay whole
            width = std::clamp(text_->fontMetrics().size(0, lines(message.MessageString)).width() + 8, width, 560);
        // A second pass, because the height of wrapped text depends on the final width.
        for (const TMessageRecord& message : messages) {
            text_->setText(lines(message.MessageString));
            height = std::max(height, text_->heightForWidth(width));
        }
        // At most six tenths of the usable screen: 600 of 1000. Beyond that the scroll bar
        // appears, and its width is added so that it takes none from the text.
        const int most = screen()->availableSize().height() * 6 / 10;
        if (height > most) width += room_->verticalScrollBar()->sizeHint().width();
        room_->setFixedSize(width, std::min(height, most));
    }

    void display(const TMessageRecord& message, const QString& note) {
        setWindowTitle(message.Caption.isEmpty() ? productTitle : message.Caption);
        icon_->setPixmap(houseIcon(iconOf(message.Type)).pixmap(32, 32));
        text_->setText(lines(message.MessageString));
        // Otherwise the next message would open as far down as the last one was scrolled.
        room_->verticalScrollBar()->setValue(0);
        source_->setText(note);
        source_->setVisible(!note.isEmpty());
    }

    // Esc ends up here. The plain reject() would return its own code, which ask() would take for
    // whatever Answer has that number.
    void reject() override { done(int(escape_)); }

    // Y answers like Alt+Y: nothing is typed here.
    void keyPressEvent(QKeyEvent* event) override {
        if (event->key() == Qt::Key_PageUp || event->key() == Qt::Key_PageDown)
            return room_->verticalScrollBar()->triggerAction(event->key() == Qt::Key_PageUp ? QAbstractSlider::SliderPageStepSub
                                                                                            : QAbstractSlider::SliderPageStepAdd);
        // Hidden buttons are passed over, so R does nothing for a message that can't be reported.
        // With Ctrl or Alt held, the key goes to the base class.
        if (event->modifiers() == Qt::NoModifier)
            for (auto* button : findChildren<QPushButton*>())
                if (button->isVisible() && button->shortcut() == QKeySequence(Qt::ALT | Qt::Key(event->key()))) return button->click();
        QDialog::keyPressEvent(event);
    }

private:
    QLabel *icon_, *text_;
    QScrollArea* room_;
    QLabel* source_;
    QHBoxLayout* row_;
    Answer escape_ = Answer::OK;
};

class HouseMessages : public MessagePresenter {
public:
    Answer ask(const Question& question) override {
        // Its window may go while it is open, and takes it along.
        const QPointer dialog = new TQORMessageDlg(windowInFront(), question.buttons, question.preferred, question.unattended);
        const TMessageRecord message{question.text, question.caption, {}, question.number, question.type, false};
        dialog->makeRoomFor({message});
        dialog->display(message, question.number < 0 ? QString() : QString::number(question.number));
        letBeRead(*dialog);
        const auto answer = Answer(dialog->exec());
        delete dialog;
        return answer;
    }

    // Needs at least one message, as the first is displayed without a test.
    void show(const TMessageList& messages) override {
        const QPointer shown = new TQORMessageDlg(windowInFront(), {Answer::OK});
        TQORMessageDlg& dialog = *shown;
        int position = 0;
        QPushButton *previous = nullptr, *next = nullptr, *report = nullptr;
        const auto display = [&] {
            const TMessageRecord& message = messages[position];
            QStringList note;
            if (message.Number) note.append(QString::number(message.Number));
            if (!message.Source.isEmpty()) note.append(message.Source);
            // Number 12 from "Orders", second of three, reads "12 / Orders     Message 2 of 3". A
            // number of 0 is left out.
            QString text = note.join(" / ");
            if (messages.size() > 1) text += QString("     Message %1 of %2").arg(position + 1).arg(messages.size());
            dialog.display(message, text.trimmed());
            if (previous) previous->setEnabled(position > 0);
            if (next) next->setEnabled(position < messages.size() - 1);
            if (report) report->setVisible(message.Report);
        };
        // The buttons change `position` without a check of their own; display() keeps it in range
        // by disabling them at either end.
        if (messages.size() > 1) {
            previous = dialog.addButton(
                "&Previous", [&] { --position, display(); }, 1);
            next = dialog.addButton(
                "&Next", [&] { ++position, display(); }, 1);
        }
        if (reportHandler)
            report = dialog.addButton(
                "&Report",
                [&] {
                    // A report carries the texts of all the messages, not just the one in view.
                    QStringList texts;
                    for (const TMessageRecord& message : messages) texts.append(message.MessageString);
                    reportHandler(texts);
                },
                1);
        if (report) report->setToolTip("Report this problem to Calvane");
        // Measuring leaves the last message's text in the label, so display() has to come after
        // it.
        dialog.makeRoomFor(messages);
        display();
        letBeRead(dialog);
        dialog.exec();
        delete shown;
    }
};

} // namespace

void InstallHouseMessages(const QString& title) {
    // The presenter is handed on by address and must outlast this call, hence static. Calling
    // again changes just the title.
    static HouseMessages messages;
    productTitle = title + " Message";
    setMessagePresenter(&messages);
}

void SetReportHandler(std::function<void(const QStringList&)> report) { reportHandler = std::move(report); }
