/*
 * Paints the pages of a document into a recorder that is paint device and paint engine in one, so
 * that a test can read a print as text. The constructor does all the work: for each page a painter
 * calls the engine's overrides, which note texts and lines by their place in sorted maps, and
 * after the page these maps are emptied into the public lists. So lines come out from top to
 * bottom, whatever the order of drawing.
 */
#pragma once

#include "platform/pages/page_document.h"

#include <QMap>
#include <QPaintDevice>
#include <QPaintEngine>
#include <QPainter>
#include <QStringList>

#include <cmath>

// What stands on each page, line by line, with a bar between the texts of one line.
class PrintedText : QPaintDevice, QPaintEngine {
public:
    explicit PrintedText(const PageDocument& document) : QPaintEngine(AllFeatures) {
        for (int page = 0; page < document.pageCount(); ++page) {
            QPainter painter(this);
            document.paint(painter, page);
            painter.end();
            boxes_.clear();
            QStringList& lines = pages.emplaceBack();
            for (const auto& places : std::exchange(texts_, {})) lines += QStringList(places.values()).join(" | ");
            drawn.append(QStringList());
            // Carried on from line to line of a page, so a look is told only where it differs from
            // that of the mark before.
            QString look;
            for (const auto& [y, marks] : std::exchange(marks_, {}).asKeyValueRange()) {
                QString& line = drawn.last().emplaceBack(QString("%1:").arg(y));
                for (const auto& [x, mark] : marks.asKeyValueRange()) {
                    line += QString(" %1 ").arg(x / 10) + (look == mark.look ? QString() : mark.look + ' ') + mark.text;
                    look = mark.look;
                }
            }
        }
    }

    QList<QStringList> pages;
    // Gets the later drawn of two texts whose boxes meet, once for each earlier box.
    QStringList covered;      // texts that another lies on
    QList<QStringList> drawn; // texts and lines with their places in millimetres; how they look, where it changes

private:
    QPaintEngine* paintEngine() const override { return const_cast<PrintedText*>(this); }
    int metric(PaintDeviceMetric what) const override {
        return what == PdmDevicePixelRatio || what == PdmDepth ? 1
               : what == PdmDevicePixelRatioScaled             ? int(devicePixelRatioFScale())
                                                               : 3000;
    }
    bool begin(QPaintDevice*) override { return true; }
    bool end() override { return true; }
    Type type() const override { return User; }
    void updateState(const QPaintEngineState& state) override {
        if (state.state() & DirtyPen) pen_ = state.pen();
    }
    void drawLines(const QLineF* lines, int count) override {
        for (int i = 0; i < count; ++i)
            mark(lines[i].p1(), QString("line of %1").arg(std::lround(pen_.widthF())),
                 QString("to %1/%2").arg(std::lround(lines[i].x2() / 10)).arg(std::lround(lines[i].y2() / 10)));
    }
    // A line of width 2 in #ff0000 from 100/500 to 1900/500 is told as "50: 10 #ff0000 line of 2
    // to 190/50".
    void mark(QPointF at, const QString& look, const QString& text) {
        marks_[std::lround(at.y() / 10)].insert(std::lround(at.x()), {pen_.color().name() + ' ' + look, text});
    }
    void drawPixmap(const QRectF&, const QPixmap&, const QRectF&) override {}
    void drawPolygon(const QPointF*, int, PolygonDrawMode) override {}
    void drawTextItem(const QPointF& at, const QTextItem& text) override {
        // Texts whose baselines share a whole unit form one line; those that share the whole x as
        // well are run together without a blank.
        texts_[int(at.y())][int(at.x())] += text.text().simplified();
        if (!text.text().trimmed().isEmpty())
            mark(at, QString::number(text.font().pixelSize()) + (text.font().bold() ? "*" : ""), text.text().trimmed());
        // With an ascent of 40 and the baseline at 100 the box reaches from 72 to 100, so a line
        // of the same size at 130, from 102 on, stays clear of it.
        const QRectF box(at.x(), at.y() - text.ascent() * 0.7, text.width(), text.ascent() * 0.7); // of small letters
        for (const QRectF& other : std::as_const(boxes_))
            if (other.intersects(box)) covered += text.text();
        if (!text.text().trimmed().isEmpty()) boxes_ += box;
    }

    QMap<int, QMap<int, QString>> texts_; // by their place
    struct Mark {
        QString look, text;
    };
    QMap<int, QMultiMap<int, Mark>> marks_;
    QPen pen_;
    QList<QRectF> boxes_; // of this page
};
