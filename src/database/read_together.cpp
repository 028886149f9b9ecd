#include "database/read_together.h"

#include "core/constants.h"
#include "core/paths.h"
#include "core/sql.h"
#include "database/connection.h"

#include <QDataStream>
#include <QFile>
#include <QRegularExpression>
#include <QSaveFile>
#include <QSet>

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

bool OnlyReads(const QString& sql) {
    static const QRegularExpression reads("^\\s*(SELECT|(EXEC(UTE)?\\s+)?(GRID_|ep_get_|Get|ORDER_SCHEDULE_DETAIL|QORCUS_|EM_ASSIGN_TO_OM_"
                                          "INFO|ZENTRAMATCH_CALL_STATUS|PAYBILL_RATE_CALCULATOR|user_notification_client))",
                                          QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression writes("(^|\\s)(INSERT|UPDATE|DELETE)\\s", QRegularExpression::CaseInsensitiveOption);
    return reads.match(sql).hasMatch() && !sql.contains(writes);
}

std::vector<ResultSet> TQORDatabase::Connection::ask(const QString& sql) {
    if (readers == 0 || level > 0) return std::move(run(sql)->sets);
    asked.append(sql);
    forgetOldAnswers();
    static const QRegularExpression writes("(^|\\s)(INSERT|UPDATE|DELETE)\\s", QRegularExpression::CaseInsensitiveOption);
    if (sql.contains(writes)) askAgain(); // a lock that was taken just now: what was read before may be a colleague's old text
    if (const auto known = answers.find(sql); known != answers.end()) return std::move(answers.extract(known).mapped());
    expected.removeAll(sql);
    // What has failed together is asked again, so it may be no procedure that writes.
    const bool calls = sql.startsWith(u"EXEC", Qt::CaseInsensitive) || asStatement(sql) != sql;
    if (expected.isEmpty() || (calls && !OnlyReads(sql))) return std::move(run(sql)->sets);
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

using Learned = QPair<int, QStringList>;
static QHash<QString, Learned> usualQuestions; // of each work, with these marks for the keys, and from how many different ones
static QString mark(qsizetype key) { return QString("<key %1>").arg(key); }

UsualQuestions::UsualQuestions(const QString& work, const QStringList& keys, const QStringList& atFirst) : work_(work), keys_(keys) {
    if (keys.value(0).isEmpty()) return; // about nothing that is stored yet
    QStringList questions = usualQuestions.value(work, {0, atFirst}).second;
    for (QString& question : questions)
        for (qsizetype key = 0; key < keys.size(); ++key) question.replace(mark(key), QuotedStr(keys[key]));
    Expect(questions);
}

UsualQuestions::~UsualQuestions() {
    if (keys_.value(0).isEmpty()) return;
    // Where keys are equal, nobody knows which one a question was about. Then what was learned before is better, for some time.
    const int different = int(QSet(keys_.begin(), keys_.end()).size());
    if (const auto known = usualQuestions.find(work_); known != usualQuestions.end() && different < known->first--) return;
    QStringList questions;
    for (const QString& asked : Asked()) {
        if (!OnlyReads(asked) || asked.contains(u"UPDLOCK") || asked.contains(u'#')) continue;
        QString question = asked;
        for (qsizetype key = 0; key < keys_.size(); ++key)
            if (!keys_[key].isEmpty()) question.replace(QuotedStr(keys_[key]), mark(key));
        if (question != asked && !questions.contains(question)) questions.append(question);
    }
    usualQuestions.insert(work_, {different, questions});
}

static QString questionsFile() { return GetReadWritePathUser() + "questions.dat"; }

void UsualQuestions::Recall() {
    QFile file(questionsFile());
    if (!usualQuestions.isEmpty() || !file.open(QIODevice::ReadOnly)) return;
    QDataStream stream(&file);
    QString build;
    QHash<QString, Learned> questions;
    stream >> build;
    if (build == gCalvaneBuild) stream >> questions;
    if (stream.status() == QDataStream::Ok) usualQuestions = questions;
}

void UsualQuestions::Remember() {
    QSaveFile file(questionsFile());
    if (!file.open(QIODevice::WriteOnly)) return; // then they are learned again
    file.setPermissions(QFile::ReadOwner | QFile::WriteOwner);
    QDataStream stream(&file);
    stream << QString(gCalvaneBuild) << usualQuestions;
    file.commit();
}
