/*
 * Runs the server on databases that are broken on purpose and on statements that are cancelled
 * halfway. The first test builds one good database, then for each of its pages writes broken
 * copies, lets a child process work with each and back it up, and judges from the parent by the
 * exit status and the content of the backup file. The second keeps one result open on a session
 * while another thread cancels slow statements on that same session. Both start from the tables
 * and rows of one script.
 */
#include "server.h"

#include <sys/wait.h>

#include <atomic>
#include <fstream>
#include <random>
#include <thread>

// A disk loses pages, and people cancel at any moment. The server tells what is wrong; the program that it is part of lives on.

namespace {

std::string contentOf(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

void write(const std::string& file, const std::string& content) { std::ofstream(file, std::ios::binary) << content; }

// Fills T with 9 x 9 = 81 rows. Pay runs from 11 (a = 1, b = 1) to 99, and B is 2 for the 45 rows
// with an odd a, 1 for the other 36. The second test counts on that lowest Pay of 11.
const char* const office = R"(
    CREATE TABLE Branch (K int PRIMARY KEY, Name varchar(20))
    CREATE TABLE T (K int IDENTITY PRIMARY KEY, B int REFERENCES Branch ON DELETE CASCADE, Pay money, Note varchar(900), CHECK (Pay >= 0))
    CREATE TABLE Log (K int, Was money)
    CREATE INDEX Pays ON T (Pay)
    INSERT Branch VALUES (1, 'Austin'), (2, 'Chicago')
    INSERT T (B, Pay, Note) SELECT 1 + a.value % 2, a.value * 10 + b.value, REPLICATE('x', 200)
    FROM STRING_SPLIT('1,2,3,4,5,6,7,8,9', ',') a, STRING_SPLIT('1,2,3,4,5,6,7,8,9', ',') b
    EXECUTE ('CREATE FUNCTION Sees (@B int) RETURNS TABLE WITH SCHEMABINDING AS RETURN SELECT 1 AS One WHERE @B > 0')
    EXECUTE ('CREATE SECURITY POLICY Mine ADD FILTER PREDICATE dbo.Sees(B) ON dbo.T WITH (STATE = ON)')
    EXECUTE ('CREATE VIEW Paid AS SELECT B, SUM(Pay) AS Pay FROM T GROUP BY B')
    EXECUTE ('CREATE TRIGGER Logs ON T FOR UPDATE AS DECLARE @Old TABLE (K int, Was money) INSERT @Old SELECT K, Pay FROM deleted
              INSERT Log SELECT K, Was FROM @Old')
    EXECUTE ('CREATE PROCEDURE Raise @Branch int, @Count int OUTPUT AS UPDATE T SET Pay = Pay + 1 WHERE B = @Branch SET @Count = @@ROWCOUNT'))";

const char* const day[] = {
    "DECLARE @N int SELECT * INTO #Kept FROM T BEGIN TRAN EXEC Raise 1, @N OUTPUT UPDATE T SET Note = 'y' WHERE Pay > 20 COMMIT SELECT @N",
    "SELECT * FROM Paid SELECT Name FROM Branch WHERE K IN (SELECT B FROM T WHERE Pay = 55)",
    "BEGIN TRAN DELETE Branch WHERE K = 2 SAVE TRAN S INSERT T (B, Pay) VALUES (1, 5) ROLLBACK TRAN S ROLLBACK",
    "CREATE TABLE More (K int) ALTER TABLE T ADD More int DROP TABLE More",
};

} // namespace

TEST(DamagedFile, IsToldAndNeverReplacesTheLastGoodBackup) {
    const Server whole, damaged, backup;
    ASSERT_EQ(answer(*whole.open(), std::string("SET NOCOUNT ON ") + office, true), "");
    const std::string good = contentOf(whole.file());
    constexpr std::size_t page = 4096;
    std::mt19937 random(12345);
    const auto below = [&](std::size_t n) { return std::uniform_int_distribution<std::size_t>(0, n - 1)(random); };
    int told = 0;
    for (std::size_t at = 0; at < good.size(); at += page)
        for (const int bytes : {0, 3, 40}) { // 0: all of the page
            std::string content = good;
            if (bytes == 0) content.replace(at, page, page, '\0');
            // Needs a file of whole pages, as the index can reach at + 4095. A byte may get the
            // value it already had, so a round can leave the content unharmed.
            for (int i = 0; i < bytes; ++i) content[at + below(page)] = static_cast<char>(below(256));
            // A log left by the last round could be applied to the new content, so both side files
            // go first.
            for (const char* rest : {"-wal", "-shm"}) std::filesystem::remove(damaged.file() + rest);
            write(damaged.file(), content);
            write(backup.file(), good);
            // Only the child opens the broken file, so a crash ends the child and the parent can
            // still name the page.
            const pid_t process = ::fork();
            if (process == 0) {
                // 0 means that the backup was made, 1 that an error was told. _exit hands this
                // over without running the exit handlers and destructors that the child has copied
                // from the parent.
                int result = 0;
                try {
                    const auto session = damaged.open();
                    for (const char* text : day) answer(*session, text);
                    const std::string database = std::filesystem::path(damaged.file()).stem().string();
                    result = !answer(*session, "BACKUP DATABASE " + database + " TO DISK = '" + backup.file() + "' WITH INIT").empty();
                } catch (const std::exception&) { // the driver tells it
                    result = 1;
                }
                ::_exit(result);
            }
            int state = 0;
            ::waitpid(process, &state, 0);
            const std::string where = "page " + std::to_string(at / page + 1) + ", " + std::to_string(bytes) + " bytes";
            ASSERT_TRUE(WIFEXITED(state)) << where << ": ended by signal " << WTERMSIG(state);
            // Success is allowed, since the damage may lie where nothing reads it, but then the
            // new backup must pass its check.
            if (WEXITSTATUS(state) == 0) {
                ASSERT_EQ(answer(*backup.open(), "DBCC CHECKDB", true), "") << where;
                std::filesystem::remove(backup.file() + "-sessions");
            } else {
                // After an error the earlier backup must be there byte for byte. ASSERT_TRUE keeps
                // two whole databases out of the failure message.
                ASSERT_TRUE(contentOf(backup.file()) == good) << where;
                ++told;
            }
        }
    // Keeps the test from passing when hardly any damage is noticed.
    EXPECT_GT(told, 20);
}

TEST(Cancelling, LeavesNothingHalfDoneWhileOtherRowsAreRead) {
    const Server server;
    const auto session = server.open();
    ASSERT_EQ(answer(*session, std::string("SET NOCOUNT ON ") + office, true), "");
    const auto read = session->run("SELECT a.K FROM T a, T b");
    ASSERT_EQ(read->next(), engine::Batch::Result::Rows);
    ASSERT_TRUE(read->rows().next());
    // With 81 rows in T the five-way join has 81^5, about 3.5 billion, combinations for a single
    // updated row, so cancelling comes long before the end. The last text waits instead of
    // working.
    for (const char* const slow : {"UPDATE T SET Pay = 1 + (SELECT COUNT(*) FROM T a, T b, T c, T d, T e WHERE a.K + b.K > T.K)",
                                   "BEGIN TRAN UPDATE T SET Pay = 0 UPDATE T SET Pay = 1 + (SELECT COUNT(*) FROM T a, T b, T c, T d, T e "
                                   "WHERE a.K + b.K > T.K)",
                                   "DECLARE @V TABLE (K int) INSERT @V VALUES (1) BEGIN TRAN UPDATE T SET Pay = 0 WAITFOR DELAY '1:00'"}) {
        std::atomic<bool> over = false;
        // Cancels again every 50 ms, because one call could come before the statement has begun.
        std::thread person([&] {
            for (; !over; std::this_thread::sleep_for(std::chrono::milliseconds(50))) session->cancel();
        });
        // EXPECT and not ASSERT: a return from here would destroy a thread that is not joined,
        // which ends the program. Eight characters are compared with the seven of "error 0", so
        // nothing may follow the 0.
        EXPECT_EQ(answer(*session, slow).substr(0, 8), "error 0") << slow;
        over = true;
        person.join();
        // If the transaction outlived the cancelling, it must still take an update and roll it
        // back. Either way the lowest Pay is 11 again and no transaction is open.
        answer(*session, "IF @@TRANCOUNT > 0 BEGIN UPDATE T SET Pay = 2 ROLLBACK END");
        EXPECT_EQ(answer(*session, "SELECT MIN(Pay), @@TRANCOUNT FROM T"), "11.0000|0") << slow;
    }
    try {
        EXPECT_TRUE(read->rows().next());
    } catch (const engine::Error& error) {
        EXPECT_EQ(error.message.number, 3980); // what was undone had made tables
    }
}
