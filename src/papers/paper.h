#pragma once

#include <QString>
#include <QStringList>

#include <memory>
#include <vector>

// What a paper says, as README.md tells it: which rows are read, and where their values stand.

// "City: {City}[ / {StateCode:CodeGeoState}]", taken apart.
struct PaperText {
    struct Piece {
        enum Kind { Plain, Value, Sum, Count, Page, Caption, Open, Close } kind = Plain;
        QString text;   // plain, or the name of the value
        QString format; // of the value
    };
    std::vector<Piece> pieces;
};

struct PaperCell {
    enum Mark { None, Title, Subtitle, Bold, Quiet, Total, Wrapped, Rule, WritingLine } mark = None;
    bool isField = false; // it has a label, which may be empty
    PaperText label;      // "City"
    PaperText text;
};

struct PaperColumn {
    enum Align { Left, Right, Centred };
    int label = 0; // of a field: what its label takes
    int width = 0; // 0: to the right edge
    Align align = Left;
};

struct PaperPart {
    enum Kind { Rows, Each, When, Unless, Use, Heading, Page, Header, Footer, Fields, List, Text, Boxes };
    Kind kind;
    int line = 0;
    QString name; // of a column, a value, another paper, the rows that the program gives; or the SELECT
    bool isGiven = false;
    QString owner; // of what another paper lists: its key column
    PaperText text;
    std::vector<PaperColumn> columns;
    std::vector<std::vector<PaperCell>> lines;
    std::vector<PaperPart> parts;
};

struct Paper {
    struct Option {
        QString name, caption, count; // the SELECT that counts what it would print; empty: always offered
    };
    QString name, title;
    int fixedPitch = 0;        // the size of its letters when it looks like a line printer's; 0 in proportional type
    QStringList keys;          // what whoever opens it gives, in this order
    PaperText window, preview; // captions of the dialog before it and of its preview
    std::vector<Option> options;
    std::vector<PaperPart> parts;
};

// The papers of one text, or of a folder of texts.
class Papers {
public:
    static Papers Read(const QString& text); // throws "line 21: ..."
    void Add(Papers more);

    const Paper* Find(const QString& name) const; // nullptr when there is none
    const Paper* First() const { return papers_.empty() ? nullptr : papers_.front().get(); }
    QStringList Names() const;

private:
    std::vector<std::shared_ptr<const Paper>> papers_;
};
