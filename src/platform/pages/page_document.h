#pragma once

#include <QColor>
#include <QFont>
#include <QFontMetricsF>
#include <QObject>
#include <QSize>

#include <vector>

class QPainter;

// Pages that are drawn once, line by line, and kept: a preview shows them while the run goes on, and a printer or a
// PDF file gets exactly the same. Everything is counted in tenths of a millimetre from the page's upper left corner.
//
// A font's points are counted as on a screen of 96 dots to an inch, each dot being one unit. For text that measures
// so many points on paper, take fontForPaper().
class PageDocument : public QObject {
    Q_OBJECT
public:
    static constexpr QSize letterPaper{2159, 2794};
    static constexpr int unitsPerInch = 254;

    using QObject::QObject;

    void begin(QSize paper = letterPaper); // forgets all pages and starts the first
    void newPage();
    void end(); // a last page without anything on it doesn't count

    virtual QSize paper() const { return paper_; }
    bool isOpen() const { return open_; }
    virtual int pageCount() const { return int(pages_.size()); } // with the one that is being drawn

    void setFont(const QFont& font);
    const QFont& font() const { return font_; }
    int textWidth(const QString& text) const;
    int textHeight() const;
    int textAscent() const;                                    // from its top to the line that the letters stand on
    void setColour(const QColor& colour) { colour_ = colour; } // of texts and lines; black at first

    void drawText(int x, int y, const QString& text); // from its upper left corner
    void drawLine(int x1, int y1, int x2, int y2, int width = 3);

    virtual void paint(QPainter& painter, int page) const; // from 0; the painter counts in the same units

Q_SIGNALS:
    void changed(); // a page was begun or finished, or the document was emptied

private:
    struct Mark {
        enum Kind { Text, Line } kind;
        QPoint from, to;
        int width = 0;
        QString text;
        QFont font;
        QColor colour = Qt::black;
    };
    void add(Mark mark);

    QSize paper_ = letterPaper;
    std::vector<std::vector<Mark>> pages_;
    QFont font_, drawnFont_;
    QColor colour_ = Qt::black;
    QFontMetricsF metrics_{font_};
    bool open_ = false;
};

QFont fontForPaper(const QString& family, double points);
