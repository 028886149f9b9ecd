#include "database/read_together.h"

#include "core/sql.h"
#include "database/connection.h"

#include <QRegularExpression>

static constexpr qint64 AnswersHold = 3000; // ms

ReadTogether::ReadTogether(TQORDatabase& database) : database_(database), before_(database.connection_->asked.size()) {
    ++database_.connection_->readers;
}

ReadTogether::~ReadTogether() {
    TQORDatabase::Connection& c = *database_.connection_;
    if (--c.readers > 0) return;
    c.asked.clear();
    c.expected.clear();
    c.answers.clear();
}

void ReadTogether::Expect(const QStringList& questions) {
    TQORDatabase::Connection& c = *database_.connection_;
    c.forgetOldAnswers();
    for (const QString& question : questions)
        if (!question.isEmpty() && !c.answers.contains(question) && !c.expected.contains(question)) c.expected.append(question);
}

QStringList ReadTogether::Asked() const { return database_.connection_->asked.mid(before_); }

void TQORDatabase::Connection::forgetOldAnswers() {
    if (!answers.empty() && answered.hasExpired(AnswersHold)) askAgain();
}

// What was read before is no longer true, but somebody still wants to know it.
void TQORDatabase::Connection::askAgain() {
    for (const auto& [question, answer] : std::exchange(answers, {})) expected.append(question);
}

std::vector<ResultSet> TQORDatabase::Connection::ask(const QString& sql) {
    if (readers == 0 || level > 0) return std::move(run(sql)->sets);
    asked.append(sql);
    forgetOldAnswers();
    if (const auto known = answers.find(sql); known != answers.end()) return std::move(answers.extract(known).mapped());
    expected.removeAll(sql);
    // A procedure may write, so it is never the one that is asked again if what went along has failed.
    if (expected.isEmpty() || sql.startsWith(u"EXEC", Qt::CaseInsensitive) || asStatement(sql) != sql) return std::move(run(sql)->sets);
    return askTogether(sql);
}

// Between the answers stand rows of one column with this name.
static const QString border = "next_answer";

std::vector<ResultSet> TQORDatabase::Connection::askTogether(const QString& first) {
    const QStringList questions = QStringList{first} + std::exchange(expected, {});
    QString text;
    for (const QString& question : questions) text += asStatement(question) + QString("\nSELECT 1 AS %1\n").arg(border);
    const auto row = run(text, {}, Mode::Quiet);
    answered.start();
    std::vector<ResultSet> sets, answer;
    qsizetype number = 0;
    for (ResultSet& set : row->sets) {
        if (set.columnCount() != 1 || set.column(0).name != border) {
            sets.push_back(std::move(set));
            continue;
        }
        if (number == 0)
            answer = std::exchange(sets, {});
        else
            answers.insert_or_assign(questions[number], std::exchange(sets, {}));
        ++number;
    }
    return number > 0 ? std::move(answer) : std::move(run(first)->sets); // it says itself what is wrong
}

static QHash<QString, QStringList> usualQuestions; // of each work, with these marks for the keys
static QString mark(qsizetype key) { return QString("<key %1>").arg(key); }

UsualQuestions::UsualQuestions(const QString& work, const QStringList& keys, const QStringList& atFirst) : work_(work), keys_(keys) {
    if (keys.value(0).isEmpty()) return; // about nothing that is stored yet
    QStringList questions = usualQuestions.value(work, atFirst);
    for (QString& question : questions)
        for (qsizetype key = 0; key < keys.size(); ++key) question.replace(mark(key), QuotedStr(keys[key]));
    Expect(questions);
}

UsualQuestions::~UsualQuestions() {
    if (keys_.value(0).isEmpty()) return;
    // Of the procedures only those whose names say that they write nothing.
    static const QRegularExpression reads("^\\s*(SELECT|(EXEC(UTE)?\\s+)?(GRID_|ep_get_|Get|ORDER_SCHEDULE_DETAIL|QORCUS_))",
                                          QRegularExpression::CaseInsensitiveOption);
    QStringList questions;
    for (const QString& asked : Asked()) {
        if (!reads.match(asked).hasMatch() || asked.contains(u"UPDLOCK") || asked.contains(u'#')) continue;
        QString question = asked;
        for (qsizetype key = 0; key < keys_.size(); ++key)
            if (!keys_[key].isEmpty()) question.replace(QuotedStr(keys_[key]), mark(key));
        if (question != asked && !questions.contains(question)) questions.append(question);
    }
    usualQuestions.insert(work_, questions);
}
