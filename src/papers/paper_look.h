#pragma once

#include "papers/paper.h"

#include <functional>

class PageDocument;

// How a paper looks. The run tells what comes next; a look finds the place for it and begins new pages.
class PaperLook {
public:
    struct Cell {
        PaperCell::Mark mark = PaperCell::None;
        QString text;
        bool isField = false; // it has a label, which may be empty
        QString label;
    };
    using Cells = std::vector<Cell>;
    using Columns = std::vector<PaperColumn>;
    using Edge = std::function<void()>; // prints what stands at an edge of each page

    virtual ~PaperLook() = default;

    virtual void begin(const QString& title) = 0;
    virtual void newPage(const QString& title) = 0; // an empty one stays as it was
    virtual void restart() = 0;                     // a page 1 without header and footer
    virtual void end() = 0;

    virtual void beginGroup() {} // of rows; what it prints before them is its title
    virtual void endGroup() {}

    virtual void heading(const QString& text) = 0;
    virtual void fields(const Columns& columns, const Cells& cells) = 0;
    virtual void text(const Columns& columns, const Cells& cells) = 0;
    virtual void boxes(const Columns& columns, const std::vector<Cells>& lines) = 0; // on one page
    virtual void listTitles(const Columns& columns, const Cells& cells) = 0;         // repeated on each page until the end
    virtual void listRow(const Columns& columns, const Cells& cells) = 0;
    virtual void listEnd() = 0;

    virtual void setHeader(Edge print) = 0;      // on the pages that begin from here on
    virtual void setFooter(Edge print) = 0;      // on this one too
    virtual int page() const = 0;                // its number
    virtual bool isBody() const { return true; } // not at an edge just now
};

std::unique_ptr<PaperLook> FixedPitchLook(PageDocument& document, int size);
std::unique_ptr<PaperLook> ProportionalLook(PageDocument& document);
