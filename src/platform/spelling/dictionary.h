#pragma once

#include <QString>
#include <QStringList>

#include <memory>

class Hunspell;

// The words of American English, as installed on the workstation.
class Dictionary {
public:
    Dictionary();
    ~Dictionary();

    bool isInstalled() const { return words_ != nullptr; }
    bool knows(const QString& word) const;
    QStringList suggestions(const QString& word) const;

private:
    std::string encoded(QString word) const;

    std::unique_ptr<Hunspell> words_;
};
