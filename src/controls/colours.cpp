/*
 * Translates colours between QColor and the two spellings of the database, and holds the colours
 * of the installation. Both spellings go through fromNumber, which expects red in the lowest byte.
 * ReadColors fills Visual from the configuration and then tells the widgets, WriteColors stores
 * part of it again, and both walk tables that pair a key with a member. setLabelColour stands
 * apart: it lays a colour over a label's own style sheet and can take it off again.
 */
#include "controls/colours.h"

#include "core/sql.h"
#include "database/database.h"

#include <QApplication>
#include <QLabel>
#include <QVariant>

#include <utility>

TQORVisual Visual;
const QEvent::Type officeColoursRead = QEvent::Type(QEvent::registerEventType());

// Written red first, unlike the numbers in the database. Where two names share a value, as clBlack
// and clBtnText do, colourToText gives the earlier one.
static const std::pair<const char*, QRgb> names[] = {
    {"clBlack", 0x000000},  {"clMaroon", 0x800000},  {"clGreen", 0x008000},    {"clOlive", 0x808000},      {"clNavy", 0x000080},
    {"clPurple", 0x800080}, {"clTeal", 0x008080},    {"clGray", 0x808080},     {"clSilver", 0xc0c0c0},     {"clRed", 0xff0000},
    {"clLime", 0x00ff00},   {"clYellow", 0xffff00},  {"clBlue", 0x0000ff},     {"clFuchsia", 0xff00ff},    {"clAqua", 0x00ffff},
    {"clWhite", 0xffffff},  {"clBtnText", 0x000000}, {"clGrayText", 0x808080}, {"clMoneyGreen", 0xc0dcc0}, {"clSkyBlue", 0xa6caf0},
    {"clCream", 0xfffbf0},  {"clMedGray", 0xa0a0a4}, {"clHotLight", 0x0066cc},
};

// 0x00FF8811 gives red 0x11, green 0x88 and blue 0xFF; 255 is pure red. The highest byte is
// ignored.
static QColor fromNumber(uint number) { return QColor(number & 0xff, number >> 8 & 0xff, number >> 16 & 0xff); }

QColor colourFromText(const QString& text) {
    const QString trimmed = text.trimmed();
    for (const auto& [name, rgb] : names)
        if (trimmed.compare(QLatin1String(name), Qt::CaseInsensitive) == 0) return QColor(rgb);
    // Text that is neither a listed name nor a number leaves ok false. This is also how
    // clWindowText, which colourToText writes for an invalid colour, turns back into an invalid
    // one.
    bool ok = false;
    const uint number = trimmed.startsWith(u'$') ? trimmed.mid(1).toUInt(&ok, 16) : trimmed.toUInt(&ok);
    return ok ? fromNumber(number) : QColor();
}

QString colourToText(const QColor& colour) {
    // The table's values have no alpha; passing them through QColor makes them opaque, as rgb()
    // is, so that the two can be equal.
    for (const auto& [name, rgb] : names)
        if (colour.isValid() && colour.rgb() == QColor(rgb).rgb()) return QLatin1String(name);
    if (!colour.isValid()) return "clWindowText";
    return QString("$00%1%2%3")
        .arg(colour.blue(), 2, 16, QLatin1Char('0'))
        .arg(colour.green(), 2, 16, QLatin1Char('0'))
        .arg(colour.red(), 2, 16, QLatin1Char('0'))
        .toUpper();
}

QColor colourFromKey(const QString& value) {
    bool ok = false;
    // The first two characters are dropped without a look at them: "0x0000ff" is read as 0000ff,
    // which is red.
    const uint number = value.trimmed().mid(2).toUInt(&ok, 16);
    return ok ? fromNumber(number) : QColor();
}

QString colourToKey(const QColor& colour) {
    const uint number = uint(colour.blue() << 16 | colour.green() << 8 | colour.red());
    return QString("0x%1").arg(number, 6, 16, QLatin1Char('0'));
}

// --- The installation's own

static const std::pair<const char*, QColor TQORVisual::*> keys[] = {
    {"EvenRowColor", &TQORVisual::rowEven},         {"OddRowColor", &TQORVisual::rowOdd},
    {"FormColor\\Employee", &TQORVisual::employee}, {"FormColor\\Customer", &TQORVisual::customer},
    {"FormColor\\Division", &TQORVisual::division}, {"FormColor\\Contact", &TQORVisual::contact},
    {"FormColor\\Order", &TQORVisual::order},       {"FormColor\\Assignment", &TQORVisual::assignment},
    {"FormColor\\Vendor", &TQORVisual::vendor}};
// WriteColors leaves these keys alone.
static const std::pair<const char*, QColor TQORVisual::*> onlyRead[] = {{"HoverLabelColor", &TQORVisual::hoverLabel},
                                                                        {"TasksGridEvenRowColor", &TQORVisual::taskEven},
                                                                        {"TasksGridOddRowColor", &TQORVisual::taskOdd}};

static QString keyName(const char* key) { return QString("Calvane\\Visual\\General\\") + QLatin1String(key); }

// A key that is missing or unreadable leaves its member as it was, so the defaults survive. The
// event goes out after both tables are read, and sendEvent is synchronous: a widget that handles
// it finds the new colours in place.
void TQORVisual::ReadColors() {
    const auto read = [this](const auto& some) {
        for (const auto& [key, field] : some)
            if (const QColor colour = colourFromKey(db1.ConfigAtLogin(keyName(key))); colour.isValid()) this->*field = colour;
    };
    read(keys);
    read(onlyRead);
    for (QWidget* widget : QApplication::allWidgets()) {
        QEvent news(officeColoursRead);
        QApplication::sendEvent(widget, &news);
    }
}

// Colours never set are passed over. An UPDATE adds no row, so a key must already be in the
// configuration to be stored.
void TQORVisual::WriteColors() const {
    for (const auto& [key, field] : keys) {
        const QColor& colour = this->*field;
        if (!colour.isValid()) continue;
        db1.Execute(
            QString("UPDATE QORSysConfig SET ValueString = '%1' WHERE ConfigKey = %2").arg(colourToKey(colour), QuotedStr(keyName(key))));
    }
}

void setLabelColour(QLabel* label, const QColor& colour) {
    static constexpr char own[] = "ownStyle"; // the screen's, while another colour is shown
    const QVariant before = label->property(own);
    if (!colour.isValid() && !before.isValid()) return;
    // Saved at the first colouring only, or a second colour would save the first one as the
    // label's own. An empty sheet still makes a valid QVariant and so counts as saved.
    if (!before.isValid()) label->setProperty(own, label->styleSheet());
    if (!colour.isValid()) label->setProperty(own, {});
    const QString sheet = colour.isValid() ? QString("color: ") + colour.name() : before.toString();
    if (sheet != label->styleSheet()) label->setStyleSheet(sheet); // which would override a palette
}
