#pragma once

#include "platform/pages/page_document.h"

#include <QMap>
#include <QPaintDevice>
#include <QPaintEngine>
#include <QPainter>
#include <QStringList>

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
        }
    }

    QList<QStringList> pages;
    QStringList covered; // texts that another lies on

private:
    QPaintEngine* paintEngine() const override { return const_cast<PrintedText*>(this); }
    int metric(PaintDeviceMetric what) const override {
        return what == PdmDevicePixelRatio || what == PdmDepth ? 1
               : what == PdmDevicePixelRatioScaled             ? int(devicePixelRatioFScale())
                                                               : 3000;
    }
    bool begin(QPaintDevice*) override { return true; }
    bool end() override { return true; }
    void updateState(const QPaintEngineState&) override {}
    Type type() const override { return User; }
    void drawPixmap(const QRectF&, const QPixmap&, const QRectF&) override {}
    void drawPolygon(const QPointF*, int, PolygonDrawMode) override {}
    void drawTextItem(const QPointF& at, const QTextItem& text) override {
        texts_[int(at.y())][int(at.x())] += text.text().simplified();
        const QRectF box(at.x(), at.y() - text.ascent() * 0.7, text.width(), text.ascent() * 0.7); // of small letters
        for (const QRectF& other : std::as_const(boxes_))
            if (other.intersects(box)) covered += text.text();
        if (!text.text().trimmed().isEmpty()) boxes_ += box;
    }

    QMap<int, QMap<int, QString>> texts_; // by their place
    QList<QRectF> boxes_;                 // of this page
};
