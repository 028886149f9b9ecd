/*
 * Shows a trimmed text in a QLabel, repeats it as the hover text and offers to copy it.
 */
#include "controls/fields/label.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QLabel>
#include <QMenu>

TQORLabel::TQORLabel(QWidget* parent) : TQORPanel(parent), text_(new QLabel(this)) {
    text_->setTextFormat(Qt::PlainText);
    text_->setProperty("readOnly", true); // typing begins elsewhere
    setEdit(text_);
}

void TQORLabel::Load(const QString& value) {
    text_->setText(value.trimmed());
    text_->setToolTip(value.trimmed());
}

QString TQORLabel::GetEditText() const { return text_->text(); }

void TQORLabel::fillMenu(QMenu& menu) {
    // Line feeds go and carriage returns become blanks, so a CR LF pair is copied as one blank.
    menu.addAction("&Copy Text", this,
                   [this] { QGuiApplication::clipboard()->setText(QString(text_->text()).remove(u'\n').replace(u'\r', u' ')); });
}
