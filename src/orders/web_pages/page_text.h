#pragma once

#include <QString>

#include <utility>
#include <vector>

// Pages are filled from templates: "$$City$$" becomes the city, in whatever letter case it is written.
using Placeholders = std::vector<std::pair<const char*, QString>>;
QString Filled(QString text, const Placeholders& values); // one after the other

// An index repeats a row for each order.
struct IndexPage {
    QString header, row, trailer;

    enum Kind { ByPlace, ByTitle };
    static IndexPage From(const QString& text, Kind kind); // the built-in one when the text marks no row
    void Fill(const Placeholders& values);
};
