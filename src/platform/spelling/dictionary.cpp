#include "platform/spelling/dictionary.h"

#include <QFile>
#include <QStandardPaths>
#include <QStringConverter>

#include <hunspell.hxx>

static QString dictionaryFile(const QString& extension) {
    const QString name = QString("hunspell/en_US.") + extension;
    const QString found = QStandardPaths::locate(QStandardPaths::GenericDataLocation, name);
    return found.isEmpty() ? QString("/usr/share/") + name : found;
}

Dictionary::Dictionary() {
    const QString rules = dictionaryFile("aff"), words = dictionaryFile("dic");
    if (QFile::exists(rules) && QFile::exists(words))
        words_ = std::make_unique<Hunspell>(QFile::encodeName(rules).constData(), QFile::encodeName(words).constData());
}

Dictionary::~Dictionary() = default;

std::string Dictionary::encoded(QString word) const {
    word.replace(u'’', u'\'');
    QStringEncoder encoder(words_->get_dict_encoding().c_str());
    const QByteArray bytes = encoder.isValid() ? QByteArray(encoder(word)) : word.toUtf8();
    return bytes.toStdString();
}

// Words in capitals are mostly names and abbreviations, so they pass. So does "café" where "cafe" is listed.
bool Dictionary::knows(const QString& word) const {
    if (!words_ || (word.size() > 1 && word == word.toUpper()) || words_->spell(encoded(word))) return true;
    QString bare = word.normalized(QString::NormalizationForm_D);
    bare.removeIf([](QChar c) { return c.isMark(); });
    return bare.size() < word.normalized(QString::NormalizationForm_D).size() && words_->spell(encoded(bare));
}

QStringList Dictionary::suggestions(const QString& word) const {
    QStringList found;
    if (!words_) return found;
    QStringDecoder decoder(words_->get_dict_encoding().c_str());
    for (const std::string& suggestion : words_->suggest(encoded(word))) {
        const QByteArray bytes = QByteArray::fromStdString(suggestion);
        found << (decoder.isValid() ? QString(decoder(bytes)) : QString::fromUtf8(bytes));
    }
    return found;
}
