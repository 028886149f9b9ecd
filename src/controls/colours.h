#pragma once

#include <QColor>
#include <QEvent>
#include <QString>

class QLabel;

// Colours as the database keeps them: "clRed", "$00FF8811" or 255, blue first.
QColor colourFromText(const QString& text); // invalid when unreadable, and for the usual colour of texts
QString colourToText(const QColor& colour);

// The same as configuration keys hold them: 0x and six digits, blue first.
QColor colourFromKey(const QString& value); // invalid when unreadable
QString colourToKey(const QColor& colour);

// The colours that the installation has chosen, read from its configuration keys.
struct TQORVisual {
    QColor rowEven = Qt::white, rowOdd{0xee, 0xee, 0xee}, hoverLabel{74, 20, 134};
    QColor taskEven = Qt::white, taskOdd{0xee, 0xee, 0xee};                  // rows of lists of tasks
    QColor employee, customer, division, contact, order, assignment, vendor; // of the records' screens

    void ReadColors(); // after the login and when they were changed
    void WriteColors() const;
};
extern TQORVisual Visual;
extern const QEvent::Type officeColoursRead; // every widget hears of it

void setLabelColour(QLabel* label, const QColor& colour); // an invalid one: as the house style has it
