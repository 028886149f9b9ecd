#pragma once

#include "core/domains.h"

#include <QList>
#include <QString>

struct GridColumn {
    enum Align : char { Left = 'L', Right = 'R', Centre = 'C' };
    enum Draw : char { Text = 'T', Picture = 'B', CheckBox = 'C', CheckBoxIfFilled = 'Q' };

    QString caption; // by which screens find it
    QString title;   // shown instead, where a screen says so
    QString domain;  // how its texts are shown; HIDDEN: not at all, but screens read it; NOSORT
    int width = 0;   // 0: as wide as its texts
    Align align = Left;
    Draw draw = Text;

    QString heading() const { return title.isEmpty() ? QString(caption).replace(u'_', u' ') : title; }
    bool isHidden() const { return domain == "HIDDEN"; }
    bool isCheckBox() const { return draw == CheckBox || draw == CheckBoxIfFilled; }
    bool hasBox(const QString& cell) const { // in this row
        return cell != "NOCHECK" && (draw != CheckBoxIfFilled || !cell.isEmpty());
    }
    Qt::Alignment alignment() const { return align == Right ? Qt::AlignRight : align == Centre ? Qt::AlignHCenter : Qt::AlignLeft; }
    bool isSortable() const { return !caption.isEmpty() && domain != "NOSORT" && !isCheckBox(); }

    // One line of a layout file: "0120 R T MONEY               Pay Rate".
    static GridColumn fromLine(const QString& line);
    QString toLine() const;
};

// How the result columns of one list procedure are shown. The masters are part of the program
// (screens/layouts/*.ini); each user's widths, sort order and choice of fitted columns are kept in a file of his own.
struct GridLayout {
    QString procedure, caption;
    QString sortOrder = "1";
    QString stays;             // the column that says whom a row is about: seen also while the list is scrolled sideways
    QStringList key;           // the columns that tell rows apart, if not the last one
    QList<GridColumn> columns; // as the procedure returns them
    bool autoSize = false;     // columns follow their texts
    bool isUsers = false;      // the user has set its widths

    int indexOf(const QString& caption) const; // -1: none
};

GridLayout readGridLayout(const QString& procedure, bool restoreDefaults = false);
GridLayout masterGridLayout(const QString& procedure); // without columns when the program has none for it
void writeGridLayout(const GridLayout& layout);

void prepareGridLayouts(); // at the start of the program: a new build begins with what the user had in the one before
void resetGridLayouts();   // forgets all that the user has set
