/*
 * Feeds one server thousands of SQL texts that are cut, spliced and sprinkled with random bytes,
 * and passes if the process lives and a new session still answers. Each round picks one of the
 * sound texts, damages it one to four times and runs it under a time limit, ignoring the answer.
 * The database is the same for all rounds, so what a damaged text changes or drops stays that way
 * for later ones.
 */
#include "server.h"

#include <gtest/gtest.h>

#include <random>

// Random and damaged texts get an error or an answer, never a crash. ROUNDS_OF_DAMAGE makes it longer and each run
// another one.
TEST(DamagedText, NeverCrashes) {
    // These serve both as the text to damage and as the source of pieces spliced into it. They use
    // the tables E and B and the procedure P, which are made below.
    static const char* const texts[] = {
        "SELECT e.Name, COUNT(*) N FROM E e LEFT JOIN B b ON b.K = e.K WHERE e.Name LIKE '[a-c]%' GROUP BY e.Name "
        "HAVING COUNT(*) > 0 ORDER BY 2 DESC",
        "DECLARE @X int, @S varchar(20) SET @X = 1 WHILE @X < 3 BEGIN SET @X = @X + 1 IF @X = 2 SELECT @S = Name "
        "FROM E ELSE PRINT @S END",
        "BEGIN TRAN INSERT INTO E (K, Name, Pay) VALUES (7, 'x', 1.5), (8, NULL, $3) UPDATE E SET Pay = Pay / 2 FROM "
        "B WHERE B.K = E.K ROLLBACK",
        "BEGIN TRY EXEC P 1, @B = 'x' SELECT 1/0 END TRY BEGIN CATCH SELECT ERROR_MESSAGE() END CATCH",
        "CREATE TABLE #T (A int IDENTITY, B AS A + 1, C varchar(5) DEFAULT 'x' NOT NULL, CHECK (A > 0)) INSERT #T "
        "DEFAULT VALUES SELECT * FROM #T DROP TABLE #T",
        "SELECT CASE WHEN K IN (1, 2) THEN CONVERT(varchar(10), GETDATE(), 101) ELSE SUBSTRING(Name, 1, 2) END, "
        "(SELECT TOP 1 K FROM B), 0x1F, N'it''s' FROM E UNION SELECT 'a', 1, 0x, [Name] FROM E",
        "{? = call P(?, ?)} {fn UPPER('a')} EXEC sp_executesql N'SELECT @A', N'@A int', 5 WITH X AS (SELECT 1 A) "
        "SELECT * FROM X",
        "SELECT E.K, X.N FROM E CROSS APPLY (SELECT TOP 1 K AS N FROM B WHERE B.K > E.K) X OUTER APPLY "
        "STRING_SPLIT(E.Name, "
        "',') S ORDER BY SUM(K) OVER (PARTITION BY Name ORDER BY K ROWS 2 PRECEDING)",
        "WITH R (N) AS (SELECT 1 UNION ALL SELECT N + 1 FROM R WHERE N < 9) UPDATE E SET Pay = 1 OUTPUT deleted.K, "
        "inserted.* INTO #O FROM E, R WHERE R.N = E.K OPTION (MAXRECURSION 50)",
        "DECLARE C CURSOR LOCAL FOR SELECT K FROM E DECLARE @K int OPEN C FETCH NEXT FROM C INTO @K DELETE E WHERE "
        "CURRENT "
        "OF C SELECT STUFF((SELECT ',' + Name FROM E FOR XML PATH(''), TYPE).value('.', 'varchar(9)'), 1, 1, '')",
        "ALTER TABLE E ADD Z int CREATE VIEW V AS SELECT K FROM E GRANT SELECT ON E TO PUBLIC SET ROWCOUNT 5",
    };
    const Server server;
    auto session = server.open();
    answer(*session, "CREATE TABLE E (K int PRIMARY KEY, Name varchar(20), Pay money) CREATE TABLE B (K int) INSERT "
                     "E VALUES (1, 'a', 2), (2, 'b', 3)");
    // Sent alone, since CREATE PROCEDURE must be the first statement of its batch.
    answer(*session, "CREATE PROCEDURE P @A int, @B varchar(5) = NULL AS SELECT @A, @B");
    const char* more = std::getenv("ROUNDS_OF_DAMAGE"); // these are others each time
    const unsigned seed = more ? std::random_device()() : 12345;
    // After a crash this seed is the only trace of the texts that led to it.
    if (more) std::printf("seed %u\n", seed);
    std::mt19937 random(seed);
    // n must be at least 1: for 0 the upper bound would wrap round to the largest size_t.
    const auto below = [&](std::size_t n) { return std::uniform_int_distribution<std::size_t>(0, n - 1)(random); };
    // A value that does not start with a number gives 0 from atoi, and so no rounds.
    for (int round = 1, last = more ? std::atoi(more) : 10000; round <= last; ++round) {
        std::string text = texts[below(std::size(texts))];
        // One to four edits, each applied to the result of the one before.
        for (std::size_t damage = 1 + below(4); damage > 0; --damage) {
            // The + 1 lets an edit fall at the very end and keeps the range valid.
            const std::size_t at = below(text.size() + 1);
            const std::string other = texts[below(std::size(texts))];
            const std::size_t from = below(other.size());
            // Counts that reach past the end are cut short by std::string. The last case puts in
            // up to 299 equal signs, such as open brackets, to try deep nesting. Where one call
            // draws two numbers, the compiler chooses their order, so a seed can give other texts
            // elsewhere.
            switch (below(5)) {
            case 0: text.erase(at, below(20)); break;
            case 1: text.insert(at, 1, static_cast<char>(below(256))); break;
            case 2: text.insert(at, other, from, below(40)); break;
            case 3: text.replace(at, below(10), other, from, below(20)); break;
            default: text.insert(at, std::string(below(300), "(-~@'["[below(6)])); break;
            }
            if (text.empty()) text = " ";
        }
        // A damaged WHILE may have lost what ends it, so each round has a limit.
        session->setTimeout(1);
        answer(*session, text);
        session->takeMessages();
        // Starts afresh now and then, 20 times in 10000 rounds, so that a transaction or setting
        // left open does not shape all later rounds.
        if (round % 500 == 0) session = server.open();
    }
    session = server.open();
    EXPECT_EQ(answer(*session, "SELECT 1"), "1");
}
