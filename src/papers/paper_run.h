#pragma once

#include "database/result_set.h"
#include "papers/paper.h"
#include "papers/paper_look.h"
#include "papers/values/value_formats.h"

#include <QHash>
#include <QMap>

#include <functional>

class PageDocument;

// Draws a paper with the rows of the database.
//
//     PaperRun run(papers, document);           // a preview may already show the document
//     run.give("Employee_ID", key);
//     run.draw("frmEmployeeMaster");
class PaperRun {
public:
    using GivenRows = std::function<ResultSet(PaperRun&)>;

    PaperRun(const Papers& papers, PageDocument& document) : papers_(papers), document_(document) {}

    void give(const QString& name, const QString& value);
    void giveRows(const QString& name, GivenRows rows); // for `rows Name;`
    // What :selection stands for: all conditions together, everything without any. No values: the column is empty.
    void select(const QString& column, const QStringList& values);
    QString value(const QString& name) const; // as the paper sees it now; throws without one

    struct Option {
        QString name, caption;
        int count = -1; // what it would print; -1: it isn't counted
    };
    std::vector<Option> options(const Paper& paper);
    QString text(const PaperText& text) { return shown(text).text; } // with the values that were given

    bool draw(const QString& paper);                      // false when it was cancelled; throws "Bill, line 21: there is no value Major"
    void setLandscape(bool wide) { isLandscape_ = wide; } // a paper in proportional type only
    void setPreface(const QString& text) { preface_ = text; } // below the headline: what the paper was asked for
    void cancel() { isCancelled_ = true; }
    void tryEverything() { triesAll_ = true; } // also what no row or condition would reach, so that no mistake hides

private:
    // The rows that count here: a value comes from the first of them, a sum from all.
    struct Rows {
        std::shared_ptr<const ResultSet> set;
        int first, count;
    };
    struct Shown {
        QString text;
        enum { Fixed, Filled, Blank } values = Fixed; // Blank: it has values, and all are empty
    };

    void run(const std::vector<PaperPart>& parts);
    void run(const PaperPart& part);
    void runInside(const PaperPart& part, Rows rows);
    void printLines(const PaperPart& part);
    void printPreface();
    void printList(const PaperPart& part);
    PaperLook::Cells cells(const std::vector<PaperCell>& line, bool* isBlank = nullptr);
    Shown shown(const PaperText& text);
    QString shown(const PaperText::Piece& piece);
    std::optional<QString> find(const QString& name) const;
    ResultSet read(const QString& sql);

    const Papers& papers_;
    PageDocument& document_;
    std::unique_ptr<PaperLook> look_;
    ValueFormats formats_;
    QHash<QString, QString> given_, captions_;
    QHash<QString, GivenRows> givenRows_;
    QMap<QString, QStringList> selected_; // by column
    QString owner_, preface_;
    std::vector<Rows> rows_;
    QString paper_; // what is at work, for messages
    int line_ = 0;
    bool isCancelled_ = false, triesAll_ = false, isLandscape_ = false;
};
