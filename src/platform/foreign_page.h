#pragma once

#include <QTextDocument>

// A page from a mail or a file of strangers: what it refers to is never opened, neither here nor on the net.
class ForeignPage : public QTextDocument {
public:
    explicit ForeignPage(const QString& html);
    QString Text() const; // without its pictures

private:
    QVariant loadResource(int, const QUrl&) override { return {}; }
};

QString textOfPage(const QString& html); // of a mail; what can't be read gives less
