#pragma once

#include <QList>
#include <QString>
#include <functional>

class QPrinter;

// A table on paper: title, date and page number on top of each page, captions repeated, long texts cut.
struct PrintedTable {
    struct Column {
        QString caption;
        int width = 0; // in pixels of the screen
        Qt::Alignment align = Qt::AlignLeft;
    };
    QString title;
    QList<Column> columns;
    int rows = 0;
    std::function<QString(int row, int column)> text; // both from 0
    bool shrinkToFit = true;                          // else columns that have no room go to pages of their own
    bool lines = false;
};

void printTable(QPrinter& printer, const PrintedTable& table);
