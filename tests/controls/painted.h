/*
 * Turns what a widget paints into text that can be compared. One object is both the paint device
 * and its engine: the constructor renders the widget onto it, the painter reports its state
 * through updateState and then calls the draw functions, which note look and text by place in
 * lines_. Afterwards text() reads that map from top to bottom and from left to right, whatever the
 * order of painting was.
 */
#pragma once

#include <QDir>
#include <QIcon>
#include <QPaintDevice>
#include <QPaintEngine>
#include <QPainter>
#include <QPainterPath>
#include <QWidget>

#include <map>

// What a widget paints, line by line from above: its texts behind their colour, bold ones with a star, and the colours that
// places are filled with. Days that follow one another stand together: 4-10.
class Painted : QPaintDevice, QPaintEngine {
public:
    // The size is taken before the body runs, because metric answers from it as soon as the
    // painter begins.
    explicit Painted(QWidget& widget) : QPaintEngine(AllFeatures), size_(widget.size()) {
        QPainter painter(this);
        widget.render(&painter);
    }

    QString text() const {
        QStringList all;
        for (const auto& [y, line] : lines_) {
            QStringList words;
            // Empty at the start of each line, so the first entry always differs and puts
            // something into words before last() is called.
            QString look;
            for (const auto& [x, one] : line) {
                const auto& [its, word] = one;
                // A text that is no number counts as 0, so without day > 1 a 1 would be joined to
                // any word before it. In one look 4, 5, 6 grow as 4, 4-5, 4-6: the part after the
                // dash is compared, the part before it kept.
                const int day = word.toInt();
                if (std::exchange(look, its) != its)
                    words += {its, word};
                else if (day > 1 && words.last().section(u'-', -1).toInt() == day - 1)
                    words.last() = words.last().section(u'-', 0, 0) + '-' + word;
                else if (words.last() != word)
                    words += word;
            }
            // Fills and pictures carry no text and leave empty words behind.
            words.removeAll({});
            // Neighbouring lines that read the same are written once.
            if (all.isEmpty() || all.last() != words.join(' ')) all += words.join(' ');
        }
        return all.join(u'\n') + u'\n';
    }

private:
    QPaintEngine* paintEngine() const override { return const_cast<Painted*>(this); }
    // A fixed 96 dpi and a pixel ratio of 1 keep the result independent of the screen.
    int metric(PaintDeviceMetric what) const override {
        switch (what) {
        case PdmWidth: return size_.width();
        case PdmHeight: return size_.height();
        case PdmDpiX:
        case PdmDpiY:
        case PdmPhysicalDpiX:
        case PdmPhysicalDpiY: return 96;
        case PdmDevicePixelRatioScaled: return int(devicePixelRatioFScale());
        default: return 1;
        }
    }
    bool begin(QPaintDevice*) override { return true; }
    bool end() override { return true; }
    Type type() const override { return User; }
    // Only the flagged parts have changed; the others keep their last value for the draw calls to
    // come.
    void updateState(const QPaintEngineState& state) override {
        if (state.state() & DirtyTransform) place_ = state.transform();
        if (state.state() & DirtyPen) pen_ = state.pen();
        if (state.state() & DirtyBrush) brush_ = state.brush();
        if (state.state() & DirtyOpacity) opacity_ = state.opacity();
    }
    // Whatever begins outside the widget is dropped, and what is painted half transparent stands
    // in round brackets.
    void add(const QPointF& at, QString look, const QString& text = {}) {
        const QPoint place = place_.map(at).toPoint();
        if (opacity_ < 1) look = '(' + look + ')';
        if (QRect({}, size_).contains(place)) lines_[place.y()].emplace(place.x(), std::pair(look, text));
    }
    void drawTextItem(const QPointF& at, const QTextItem& text) override {
        add(at, (text.font().bold() ? "*" : "") + pen_.color().name() + ':', text.text().simplified());
    }
    // Brush and pen are noted separately at the same corner, the brush first and the pen in square
    // brackets. Gradients and patterns are no SolidPattern and leave no entry.
    void fill(const QRectF& area) { // the style's shades and clear colours are called black, too
        if (const QString name = brush_.color().name(); brush_.style() == Qt::SolidPattern && name != "#000000") add(area.topLeft(), name);
        if (const QString name = pen_.color().name(); pen_.style() != Qt::NoPen && name != "#000000") add(area.topLeft(), '[' + name + ']');
    }
    // Lines leave no entry.
    void drawLines(const QLineF*, int) override {}
    void drawLines(const QLine*, int) override {}
    void drawRects(const QRectF* rects, int count) override {
        for (int i = 0; i < count; ++i) fill(rects[i]);
    }
    void drawPath(const QPainterPath& path) override { fill(path.boundingRect()); }
    void drawPolygon(const QPointF* points, int count, PolygonDrawMode) override {
        fill(QPolygonF(QList(points, points + count)).boundingRect());
    }
    void drawPixmap(const QRectF& area, const QPixmap& picture, const QRectF&) override { add(area.topLeft(), nameOf(picture)); }
    // The icon is drawn at the size of the picture and compared pixel by pixel. Both are brought
    // to one format first, since images of different formats are never equal. A picture that
    // differs in a single pixel is just called picture.
    static QString nameOf(const QPixmap& picture) { // <left>, where it is an icon of the house as it was drawn
        const QImage shown = picture.toImage().convertToFormat(QImage::Format_ARGB32);
        const QDir icons(":/house/icons");
        for (const QString& name : icons.entryList())
            if (QIcon(icons.filePath(name)).pixmap(picture.size()).toImage().convertToFormat(QImage::Format_ARGB32) == shown)
                return '<' + name.section(u'.', 0, 0) + '>';
        return "picture";
    }

    const QSize size_;
    QTransform place_;
    QPen pen_;
    QBrush brush_;
    qreal opacity_ = 1;
    std::map<int, std::multimap<int, std::pair<QString, QString>>> lines_; // by their place: how it looks, what it says
};
