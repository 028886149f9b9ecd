#include "controls/house_style.h"

#include <QAbstractButton>
#include <QApplication>
#include <QFile>
#include <QFont>
#include <QHash>
#include <QKeyEvent>
#include <QLabel>
#include <QMenu>
#include <QPalette>
#include <QProxyStyle>
#include <QStyle>
#include <QWidget>

#include <algorithm>

static void initResources() { Q_INIT_RESOURCE(controls); } // the resources lie in a static library

QIcon houseIcon(const char* name) {
    static auto& icons = *new QHash<QByteArray, QIcon>; // each is drawn once; they must not outlive the application
    QIcon& icon = icons[name];
    if (icon.isNull()) icon = QIcon(QString(":/house/icons/%1.svg").arg(QLatin1String(name)));
    return icon;
}

void setHouseMark(QWidget* widget, const char* mark, bool on) {
    if (widget->property(mark).toBool() == on) return;
    widget->setProperty(mark, on);
    widget->style()->unpolish(widget);
    widget->style()->polish(widget);
}

QString inTipLines(const QString& text) {
    constexpr qsizetype length = 100;
    QString lines = text;
    for (qsizetype i = 0, start = 0, blank = -1; i < lines.size(); ++i) {
        if (lines[i] == u'\n') start = i + 1;
        if (lines[i] == u' ') blank = i;
        if (i - start < length || blank < start) continue;
        lines[blank] = u'\n';
        start = blank + 1;
    }
    return lines;
}

namespace {

// What keys do for people who are faster than a picture of it.
class QuickKeys : public QObject {
    bool eventFilter(QObject* object, QEvent* event) override {
        if (auto* menu = event->type() == QEvent::KeyPress ? qobject_cast<QMenu*>(object) : nullptr)
            return findItem(*menu, static_cast<QKeyEvent*>(event)->text());
        if (event->type() != QEvent::Shortcut || static_cast<QShortcutEvent*>(event)->isAmbiguous()) return false;
        const auto* caption = qobject_cast<QLabel*>(object);
        auto* button = qobject_cast<QAbstractButton*>(caption ? caption->buddy() : object);
        if (!button) return false;
        if (button->isCheckable() && button->focusPolicy() != Qt::NoFocus) button->setFocus(Qt::ShortcutFocusReason);
        button->click(); // at once: Qt would wait a moment, and a save behind it would store what was chosen before
        return true;
    }
    // A letter goes to the next item that begins with it, where none are underlined.
    static bool findItem(QMenu& menu, const QString& letter) {
        const QList<QAction*> items = menu.actions();
        if (letter.isEmpty() || !letter[0].isLetterOrNumber() ||
            std::ranges::any_of(items, [](const QAction* item) { return item->text().contains(u'&'); }))
            return false;
        const qsizetype at = items.indexOf(menu.activeAction());
        for (qsizetype i = 1; i <= items.size(); ++i) {
            QAction* item = items[(at + i) % items.size()];
            if (item->isSeparator() || !item->isEnabled() || !item->isVisible() || !item->text().startsWith(letter, Qt::CaseInsensitive))
                continue;
            menu.setActiveAction(item);
            break;
        }
        return true;
    }
};

class HouseStyle : public QProxyStyle {
public:
    HouseStyle() : QProxyStyle("Fusion") {}
    // The wheel scrolls. It never chooses: what a box offers may close every page of a role.
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget, QStyleHintReturn* more) const override {
        return hint == SH_ComboBox_AllowWheelScrolling ? 0 : QProxyStyle::styleHint(hint, option, widget, more);
    }
    // What people and files are called is no HTML. Tips and messages are labels, too.
    using QProxyStyle::polish;
    void polish(QWidget* widget) override {
        QProxyStyle::polish(widget);
        if (auto* label = qobject_cast<QLabel*>(widget); label && label->textFormat() == Qt::AutoText) label->setTextFormat(Qt::PlainText);
        if (qobject_cast<QMenu*>(widget) || qobject_cast<QAbstractButton*>(widget) || qobject_cast<QLabel*>(widget))
            widget->installEventFilter(&keys_);
    }

private:
    QuickKeys keys_;
};

} // namespace

void applyHouseStyle(QApplication& application) {
    initResources();
    application.setStyle(new HouseStyle);

    QPalette palette;
    palette.setColor(QPalette::Window, Qt::white);
    palette.setColor(QPalette::Base, Qt::white);
    palette.setColor(QPalette::AlternateBase, house::stripe);
    palette.setColor(QPalette::Button, QColor(0xf6, 0xf8, 0xfa));
    for (QPalette::ColorRole role : {QPalette::Text, QPalette::WindowText, QPalette::ButtonText}) palette.setColor(role, house::text);
    for (QPalette::ColorRole role : {QPalette::Text, QPalette::WindowText, QPalette::ButtonText})
        palette.setColor(QPalette::Disabled, role, house::quiet);
    palette.setColor(QPalette::Highlight, house::blue);
    palette.setColor(QPalette::HighlightedText, Qt::white);
    palette.setColor(QPalette::Link, house::blue);
    palette.setColor(QPalette::PlaceholderText, QColor(0x5a, 0x65, 0x70));
    application.setPalette(palette);

    QFile sheet(":/house/house_style.qss");
    if (sheet.open(QIODevice::ReadOnly)) application.setStyleSheet(QString::fromUtf8(sheet.readAll()));

    QFont font("Liberation Sans");
    font.setPixelSize(12);
    application.setFont(font); // with the sheet Qt has taken the desktop's fonts for menus and tool buttons
}
