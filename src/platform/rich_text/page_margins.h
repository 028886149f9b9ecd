#pragma once

#include <memory>

class QPainter;
class QPalette;
class QTextDocument;

QPalette inkOn(const QTextDocument& document); // black letters; rules have one colour, that of the first

// The headers and footers of a text, laid out for its width. Lengths are pixels of 96 to an inch.
class PageMargins {
public:
    PageMargins(const QTextDocument& document, double width);
    ~PageMargins();

    double headerHeight() const { return headerHeight_; } // of the highest; 0 without one
    double footerHeight() const { return footerHeight_; }

    // Page numbers count from 0. The painter stands where the header, or the footer, begins.
    void drawHeader(QPainter& painter, int page, int pages) { draw(painter, page, pages, header_, firstHeader_); }
    void drawFooter(QPainter& painter, int page, int pages) { draw(painter, page, pages, footer_, firstFooter_); }

private:
    using Text = std::unique_ptr<QTextDocument>;
    void draw(QPainter& painter, int page, int pages, const Text& usual, const Text& first);

    Text header_, footer_, firstHeader_, firstFooter_;
    bool firstIsOwn_;
    double headerHeight_ = 0, footerHeight_ = 0;
};
