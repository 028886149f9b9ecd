/*
 * Joins a tool bar to a page of rich text and keeps the two in step. What the user picks in the
 * bar goes to the page, character looks through change() and paragraph looks directly; whenever
 * the cursor or its format moves, showLooks() carries the page's state back to the bar. That makes
 * no loop, because the bar's controls are connected by signals that only the user's own actions
 * send. The page's document holds the text, and content(), isModified() and print() all read it
 * from there.
 */
#include "platform/rich_text/editor.h"

#include "core/handler.h"
#include "core/messages.h"
#include "platform/printer.h"
#include "platform/rich_text/page_edit.h"
#include "platform/rich_text/rich_text.h"
#include "platform/rich_text/rich_text_output.h"
#include "platform/spelling/spell_check.h"

#include <QAction>
#include <QActionGroup>
#include <QBoxLayout>
#include <QColorDialog>
#include <QFontComboBox>
#include <QLineEdit>
#include <QPrintDialog>
#include <QPrinter>
#include <QShortcut>
#include <QTextBlock>
#include <QTextList>
#include <QToolBar>

static void initResources() { Q_INIT_RESOURCE(rich_text); } // they lie in a static library

static QIcon icon(const char* name) { return QIcon(QString(":/rich_text/icons/%1.svg").arg(QLatin1String(name))); }

RichTextEditor::RichTextEditor(QWidget* parent) : QWidget(parent) {
    // Has to come before addActions(), which loads the icons from these resources.
    initResources();
    bar_ = new QToolBar;
    bar_->setIconSize(QSize(16, 16));
    bar_->setStyleSheet("QToolBar { background: #f6f8fa; border: none; border-bottom: 1px solid #d9dee3; padding: 4px "
                        "8px; spacing: 2px; }"
                        "QToolBar::separator { background: #d9dee3; width: 1px; margin: 4px 5px; }"
                        "QComboBox { padding: 0 0 0 6px; } QComboBox QLineEdit { padding: 0; border: none; }"
                        "QToolButton { border: 1px solid transparent; border-radius: 3px; padding: 3px; }"
                        "QToolButton:hover { background: #e6eff8; }"
                        "QToolButton:checked { background: #d6e5f5; border-color: #a9c1da; }");
    page_ = new PageEdit;

    auto* const layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(0);
    layout->addWidget(bar_);
    layout->addWidget(page_);
    // Focus given to the editor goes to the page, so the user can type at once.
    setFocusProxy(page_);
    addActions();
    connect(page_, &QTextEdit::currentCharFormatChanged, this, &RichTextEditor::showLooks);
    // Alignment belongs to the paragraph: moving between two paragraphs with the same letters
    // changes no character format, so the cursor's signal is needed too.
    connect(page_, &QTextEdit::cursorPositionChanged, this, &RichTextEditor::showLooks);
    showLooks();
}

// The keys are shown in the tip as well: "Bold" with "Ctrl+B" reads "Bold (Ctrl+B)".
static void setKeys(QAction& action, const char* keys) {
    const QKeySequence sequence(QString::fromLatin1(keys));
    action.setShortcut(sequence);
    action.setToolTip(QString("%1 (%2)").arg(action.text(), sequence.toString(QKeySequence::NativeText)));
}

QAction* RichTextEditor::addAction(const char* name, const QString& tip, const char* keys, void (RichTextEditor::*done)()) {
    QAction* const action = bar_->addAction(icon(name), tip);
    setKeys(*action, keys);
    connect(action, &QAction::triggered, this, handler([this, done] { (this->*done)(); }));
    return action;
}

QAction* RichTextEditor::addSwitch(const char* name, const QString& tip, const char* keys, std::function<void(bool)> done) {
    QAction* const action = bar_->addAction(icon(name), tip);
    setKeys(*action, keys);
    action->setCheckable(true);
    // triggered comes from a click or the shortcut but not from setChecked(), so showLooks() can
    // set the switches without changing the text. toggled would also fire then.
    connect(action, &QAction::triggered, this, done);
    return action;
}

void RichTextEditor::addActions() {
    font_ = new QFontComboBox;
    font_->setFixedWidth(170);
    font_->setToolTip(tr("Font (Ctrl+Shift+F)"));
    size_ = new QComboBox;
    size_->setEditable(true);
    size_->setFixedWidth(62);
    size_->setToolTip(tr("Size in points"));
    for (int points : {8, 9, 10, 11, 12, 14, 16, 18, 20, 24, 28, 36, 48}) size_->addItem(QString::number(points));
    bar_->addWidget(font_);
    bar_->addWidget(size_);
    connect(new QShortcut(QKeySequence("Ctrl+Shift+F"), this), &QShortcut::activated, font_,
            [this] { font_->setFocus(Qt::ShortcutFocusReason); });
    // textActivated is sent when the user picks or enters a font, not when showLooks() calls
    // setEditText().
    connect(font_, &QFontComboBox::textActivated, this, [this](const QString& family) {
        QTextCharFormat format;
        format.setFontFamilies({family});
        change(format);
    });
    connect(size_, &QComboBox::textActivated, this, [this](const QString& text) {
        QTextCharFormat format;
        // Text that is no number reads as 0 and is ignored like any size out of range: 10.5 is
        // taken, 900 is not.
        if (const double points = text.toDouble(); points >= 1 && points <= 800) {
            format.setFontPointSize(points);
            change(format);
        }
    });

    bar_->addSeparator();
    bold_ = addSwitch("bold", tr("Bold"), "Ctrl+B", [this](bool on) {
        QTextCharFormat format;
        format.setFontWeight(on ? QFont::Bold : QFont::Normal);
        change(format);
    });
    italic_ = addSwitch("italic", tr("Italic"), "Ctrl+I", [this](bool on) {
        QTextCharFormat format;
        format.setFontItalic(on);
        change(format);
    });
    underline_ = addSwitch("underline", tr("Underlined"), "Ctrl+U", [this](bool on) {
        QTextCharFormat format;
        format.setFontUnderline(on);
        change(format);
    });
    addAction("color", tr("Text color"), "Ctrl+Shift+C", &RichTextEditor::chooseColor);

    bar_->addSeparator();
    // The group is exclusive, so one side at a time is pressed.
    auto* const alignment = new QActionGroup(this);
    const struct {
        const char* icon;
        QString tip;
        const char* keys;
        Qt::Alignment side;
    } sides[] = {{"left", tr("Left"), "Ctrl+L", Qt::AlignLeft},
                 {"center", tr("Centered"), "Ctrl+E", Qt::AlignHCenter},
                 {"right", tr("Right"), "Ctrl+R", Qt::AlignRight},
                 {"justify", tr("Justified"), "Ctrl+J", Qt::AlignJustify}};
    for (const auto& [name, tip, keys, side] : sides) {
        // The side is copied into the lambda, which outlives the loop and its array.
        QAction* const action = addSwitch(name, tip, keys, [this, side = side](bool) { page_->setAlignment(side); });
        // showLooks() compares this number with the page's alignment.
        action->setData(int(side));
        alignment->addAction(action);
        aligned_ << action;
    }

    bar_->addSeparator();
    addAction("bullets", tr("Bullets"), "Ctrl+Shift+L", &RichTextEditor::bullets);
    addAction("numbers", tr("Numbers"), "Ctrl+Shift+N", &RichTextEditor::numbers);
    addAction("outdent", tr("Less indented"), "Ctrl+Shift+M", &RichTextEditor::outdent);
    addAction("indent", tr("More indented"), "Ctrl+M", &RichTextEditor::indent);

    bar_->addSeparator();
    QAction* const undo = bar_->addAction(icon("undo"), tr("Undo (Ctrl+Z)"), page_, &QTextEdit::undo);
    QAction* const redo = bar_->addAction(icon("redo"), tr("Redo (Ctrl+Y)"), page_, &QTextEdit::redo);
    // The signals below tell only of changes, and a new document has nothing to undo or redo.
    for (QAction* action : {undo, redo}) action->setEnabled(false);
    connect(page_, &QTextEdit::undoAvailable, undo, &QAction::setEnabled);
    connect(page_, &QTextEdit::redoAvailable, redo, &QAction::setEnabled);

    bar_->addSeparator();
    addAction("spelling", tr("Check spelling"), "F7", &RichTextEditor::checkSpelling);
    addAction("print", tr("Print"), "Ctrl+P", &RichTextEditor::print);
}

void RichTextEditor::setContent(const QByteArray& rtf) { page_->setContent(rtf); }

QByteArray RichTextEditor::content() const { return toRtf(*page_->document()); }
// A picture stands in the plain text as a character that isn't a blank, so a text with only a
// picture isn't empty.
bool RichTextEditor::isEmpty() const { return page_->toPlainText().trimmed().isEmpty(); }
bool RichTextEditor::isModified() const { return page_->document()->isModified(); }

// Shows the looks at the cursor. A format names only what was set on it, so a missing family or
// size is taken from the document's default font.
void RichTextEditor::showLooks() {
    const QTextCharFormat format = page_->currentCharFormat();
    const QFont standard = page_->document()->defaultFont();
    const QString family = format.fontFamilies().toStringList().value(0);
    font_->setEditText(family.isEmpty() ? standard.family() : family);
    size_->setEditText(QString::number(format.fontPointSize() > 0 ? format.fontPointSize() : standard.pointSizeF()));
    // Fonts have weights between normal and bold: DemiBold counts as bold here, Medium doesn't.
    bold_->setChecked(format.fontWeight() > QFont::Medium);
    italic_->setChecked(format.fontItalic());
    underline_->setChecked(format.fontUnderline());
    const int side = int(page_->alignment() & Qt::AlignHorizontal_Mask);
    // Tests for a shared bit rather than equality, as the page's alignment may carry AlignAbsolute
    // besides its side.
    for (QAction* action : aligned_) action->setChecked((action->data().toInt() & side) != 0);
}

// Merging touches only the properties set in `format`, so making a word bold keeps its font and
// color. Without a selection it applies to what is typed next. The focus goes back to the page
// because the font and size boxes take it.
void RichTextEditor::change(const QTextCharFormat& format) {
    page_->mergeCurrentCharFormat(format);
    page_->setFocus();
}

void RichTextEditor::chooseColor() {
    const QColor color = QColorDialog::getColor(page_->textColor(), this);
    // The color is invalid when the user has cancelled the dialog.
    if (!color.isValid()) return;
    QTextCharFormat format;
    format.setForeground(color);
    change(format);
}

// Takes the selected paragraphs out of their list when it already has this style; otherwise makes
// a list of them. The room for the marker is added only where there was no list: a margin of 0
// becomes 36, stays 36 when bullets turn into numbers, and returns to 0 when the list is taken
// away.
void RichTextEditor::toggleList(bool numbers) {
    constexpr double room = 36; // for the marker
    const auto style = numbers ? QTextListFormat::ListDecimal : QTextListFormat::ListDisc;
    QTextCursor cursor = page_->textCursor();
    QTextList* const list = cursor.currentList();
    // One edit block, so that a single undo takes back both the list and the margins.
    cursor.beginEditBlock();
    if (list && list->format().style() == style) {
        QTextBlock last = cursor.document()->findBlock(cursor.selectionEnd());
        for (QTextBlock block = cursor.document()->findBlock(cursor.selectionStart()); block.isValid(); block = block.next()) {
            if (block.textList()) block.textList()->remove(block);
            // Read after remove(), since a format read earlier would still refer to the list and
            // put the paragraph back into it.
            QTextBlockFormat format = block.blockFormat();
            format.setLeftMargin(std::max(format.leftMargin() - room, 0.0));
            QTextCursor(block).setBlockFormat(format);
            if (block == last) break;
        }
    } else {
        QTextListFormat format;
        format.setStyle(style);
        // A new list format has an indent of 1, which would add to the margin set below.
        format.setIndent(0);
        cursor.createList(format);
        if (!list) {
            QTextBlockFormat moved;
            moved.setLeftMargin(cursor.blockFormat().leftMargin() + room);
            cursor.mergeBlockFormat(moved);
        }
    }
    cursor.endEditBlock();
}

void RichTextEditor::moveLeftEdge(int pixels) {
    QTextCursor cursor = page_->textCursor();
    QTextBlockFormat format;
    // The cursor's paragraph gives the new margin for the whole selection. A margin of 30 moved by
    // -24 becomes 6; one of 10 stops at 0.
    format.setLeftMargin(std::max(cursor.blockFormat().leftMargin() + pixels, 0.0));
    cursor.mergeBlockFormat(format);
}

void RichTextEditor::checkSpelling() {
    TSpellCheck checker;
    checker.CompletedMessage = true;
    checker.SetActive(true);
    checker.CheckRichTextSpelling(*page_);
}

void RichTextEditor::print() {
    QPrinter printer(usualPrinter(), QPrinter::HighResolution);
    printer.setDocName(printName_);
    // Set before the dialog opens, so that it starts with the document's paper.
    setPaper(printer, paperOf(*page_->document()));
    QPrintDialog dialog(&printer, this);
    // Cancelling prints nothing and shows no error. wasTaken() is asked only after painting has
    // succeeded, since it tells about the job that has just ended.
    if (dialog.exec() == QDialog::Accepted && !(paintRichText(*page_->document(), printer) && wasTaken(printer)))
        showError(tr("The printer \"%1\" could not print this document.").arg(printer.printerName()));
}
