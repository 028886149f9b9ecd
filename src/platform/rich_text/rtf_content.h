// What an RTF text holds, before it becomes a document or a plain text. Lengths are twips, 1440 to an inch.
#pragma once

#include <QByteArray>
#include <QColor>
#include <QHash>
#include <QList>
#include <QString>
#include <QStringList>

#include <memory>
#include <vector>

namespace rtf {

struct Letters {
    int font = -1; // key of Content::fonts
    int halfPoints = 24;
    int color = 0, background = 0; // index into Content::colors, 0 is the paper's own
    int link = -1;                 // index into Content::links
    int field = -1;                // index into Content::fields
    short script = 0;              // 1 raised, -1 lowered
    bool bold = false, italic = false, underline = false, strike = false, capitals = false, smallCapitals = false;
    bool hidden = false;
    bool operator==(const Letters&) const = default;
};

struct Tab {
    int position = 0;
    char kind = 'l'; // l, r, c, d(ecimal)
    bool operator==(const Tab&) const = default;
};

struct Lines {
    char align = 'l'; // l, r, c, j
    int left = 0, right = 0, first = 0, before = 0, after = 0;
    int spacing = 0; // with `multiple` in 240ths of a line, otherwise twips: positive at least, negative exactly
    bool multiple = false;
    bool newPage = false;
    int background = 0;
    int rule = -1;           // the colour of the line below; -1: there is none
    int list = 0, level = 0; // 0: not in a list
    QList<Tab> tabs;
};

struct Picture {
    QByteArray data;
    QByteArray kind; // the control word: pngblip, jpegblip, wmetafile, emfblip, dibitmap
    int width = 0, height = 0;
    int scaleWidth = 100, scaleHeight = 100;
};

struct Run {
    QString text;
    Letters letters;
    int picture = -1; // index into Content::pictures
};

struct Table;

struct Paragraph {
    Lines lines;
    std::vector<Run> runs;
    std::shared_ptr<Table> table; // stands here instead of text
};
using Flow = std::vector<Paragraph>;

struct Cell {
    int rightEdge = 0;
    int background = 0;
    bool joinsAbove = false;
    bool centered = false; // between the cell's top and bottom
    Flow content;
};
struct Row {
    int leftEdge = 0;
    bool borders = false;
    int borderColor = 0;
    int height = 0, padding = 0; // 0: as the text needs it
    std::vector<Cell> cells;
};
struct Table {
    std::vector<Row> rows;
};

struct ListLevel {
    int numbering = 23;    // as in \levelnfc: 0 digits, 1 and 2 Roman, 3 and 4 letters, 23 bullet, 255 none
    QString before, after; // around the number
};

struct Paper {
    int width = 12240, height = 15840; // letter
    int left = 1296, right = 1296, top = 1152, bottom = 1152;
    int header = 0, footer = 0; // from the paper's edge; 0: the usual
};

struct Content {
    QHash<int, QString> fonts;
    QList<QColor> colors;
    QStringList links;
    QStringList fields; // instructions: "PAGE", "MERGEFIELD City"
    std::vector<Picture> pictures;
    std::vector<std::vector<ListLevel>> lists; // by Lines::list - 1, then by level
    Flow body;
    Flow header, footer, firstHeader, firstFooter; // the first page may have its own
    bool firstIsOwn = false;
    Paper paper;
    int tabWidth = 720; // between the tab stops that no paragraph sets
};

Content parse(const QByteArray& rtf);
bool saysSomething(const Flow& flow); // more than the number of a page

} // namespace rtf
