/*
 * Runs real processes against one database file and checks what the others see when one is killed,
 * waits, or opens the file first. start forks a child that does its work in a session of its own
 * and reports numbers through a pipe with tell; the parent reads them one by one or with heard,
 * kills the child, and then looks at the database through a fresh session. Children that must keep
 * their session alive pause until they are killed. Other tests put two sessions into one thread,
 * or change file sizes, owners and permissions around a session.
 */
#include "server.h"

#include <gtest/gtest.h>

#include <csignal>
#include <grp.h>
#include <set>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <vector>

// Several processes use one database file, and any of them may be killed at any moment.

namespace {

// Whoever holds one must reap the process and close the pipe, since there is no destructor that
// does so.
struct Child {
    pid_t process = 0;
    int pipe = -1;
};

// No session may be open here while a process splits: both would hold its locks.
template <typename Work>
Child start(Work work) {
    int ends[2];
    EXPECT_EQ(::pipe(ends), 0);
    const pid_t process = ::fork();
    if (process == 0) {
        ::close(ends[0]);
        // The child leaves by _exit whether its work succeeds or throws an engine error. Returning
        // would carry on the parent's tests in a second process and run the destructor of its
        // Server, which deletes the files still in use.
        try {
            work(ends[1]);
        } catch (const engine::Error& error) {
            std::fprintf(stderr, "error %d: %s\n", error.message.number, error.message.text.c_str());
            ::_exit(1);
        }
        ::_exit(0);
    }
    ::close(ends[1]);
    // The parent has closed its own write end by now. If it kept it, reading from a dead child
    // would block instead of reaching the end.
    return {process, ends[0]};
}

// A write as small as one int goes into a pipe whole or not at all, so a killed child never leaves
// half a number.
void tell(int pipe, int number) { EXPECT_EQ(::write(pipe, &number, sizeof number), ssize_t(sizeof number)); }

// Reads until the write end is closed, so it blocks while the child lives, and closes the pipe
// afterwards. Call it once for a child, and not for one that pauses.
std::vector<int> heard(const Child& child) {
    std::vector<int> numbers;
    int number = 0;
    while (::read(child.pipe, &number, sizeof number) == ssize_t(sizeof number)) numbers.push_back(number);
    ::close(child.pipe);
    return numbers;
}

} // namespace

// Each transaction touches three rows in two tables, so a half-done one would show as counts that
// differ. Keys go up without gaps, which makes COUNT(*) and MAX(K) equal to the last committed
// key.
TEST(Sharing, AKilledProcessLosesNothingAndLeavesNothingHalfDone) {
    const Server server;
    answer(*server.open(), "CREATE TABLE A (K int PRIMARY KEY) CREATE TABLE B (K int PRIMARY KEY, T varchar(2000))");
    int last = 0;
    for (int round = 0; round < 40; ++round) {
        const Child child = start([&](int pipe) {
            const auto session = server.open();
            // The child works with the value of last from the moment of the fork; what the parent
            // stores there later does not reach it.
            for (int k = last + 1;; ++k) {
                const std::string key = std::to_string(k);
                const std::string done = answer(*session,
                                                "SET NOCOUNT ON BEGIN TRAN INSERT A VALUES (" + key + ") INSERT B VALUES (" + key +
                                                    ", REPLICATE('x', 1500)) UPDATE B SET T = 'y' WHERE K = " + key + " - 1 COMMIT",
                                                true);
                // With NOCOUNT ON a good transaction answers nothing, so any text is an error.
                // Thrown, it makes start print it and end the child, and the parent's read comes
                // up short.
                if (!done.empty()) throw engine::Error({.number = 1, .text = done});
                tell(pipe, k);
            }
        });
        // Without this wait the kill could hit a child that hasn't committed anything. The pause
        // that follows grows by 313 microseconds a round and wraps at 7000, so round 22 waits 6886
        // and round 23 waits 199: the kill falls at ever different points of a transaction.
        ASSERT_EQ(::read(child.pipe, &last, sizeof last), ssize_t(sizeof last)); // it is at work
        ::usleep(static_cast<useconds_t>(round * 313 % 7000));
        ::kill(child.process, SIGKILL);
        ::waitpid(child.process, nullptr, 0);
        // Numbers written before the kill stay in the pipe and can still be read now that the
        // child is gone.
        const std::vector<int> told = heard(child);
        if (!told.empty()) last = told.back();
        const std::string found = answer(*server.open(), "SELECT COUNT(*) FROM A SELECT COUNT(*) FROM B SELECT MAX(K) FROM A");
        const std::string said = std::to_string(last), next = std::to_string(last + 1);
        // If 12 was the last key told, "12 / 12 / 12" and "13 / 13 / 13" are right. Anything lower
        // has lost a commit, and unequal numbers mean half a transaction.
        const bool whole = found == said + " / " + said + " / " + said;
        const bool oneMore = found == next + " / " + next + " / " + next; // committed, but not told any more
        ASSERT_TRUE(whole || oneMore) << found << " after " << last;
        // Counts the untold key in, or the next child would begin with a key that is already
        // stored.
        last += oneMore;
    }
}

// Two ways of drawing keys are tried at once: a counter row that is updated, and an IDENTITY
// column. The counter yields 1 to 400 and the column starts at 1001, so the two ranges don't meet
// and one set can hold both.
TEST(Sharing, EightProcessesNeverGetTheSameKey) {
    const Server server;
    answer(*server.open(), "CREATE TABLE Sequence (Name varchar(20) PRIMARY KEY, Last int) INSERT Sequence VALUES ('S', 0) "
                           "CREATE TABLE T (K int PRIMARY KEY, SPID int) CREATE TABLE I (K int IDENTITY(1001, 1), A int)");
    std::vector<Child> children;
    for (int i = 0; i < 8; ++i)
        children.push_back(start([&](int pipe) {
            const auto session = server.open();
            for (int n = 0; n < 50; ++n) {
                // The UPDATE raises the counter and reads it into @K in one statement, so no other
                // process can come between. NOCOUNT leaves the key as the only answer, which stoi
                // needs; the setting lasts for the session and so serves the next text too.
                tell(pipe, std::stoi(answer(*session, "SET NOCOUNT ON DECLARE @K int UPDATE Sequence SET @K = Last = Last "
                                                      "+ 1 WHERE Name = 'S' INSERT T VALUES (@K, @@SPID) SELECT @K")));
                // The row is rolled back, but its number must stay used up, or another process
                // could draw it again.
                tell(pipe, std::stoi(answer(*session, "BEGIN TRAN INSERT I VALUES (1) SELECT @@IDENTITY ROLLBACK")));
            }
            ::pause(); // all are there until the last one is done
        }));
    std::set<int> keys;
    for (const Child& child : children) {
        int key = 0;
        // Reads exactly the 100 numbers a child sends. heard would never return here, because the
        // children pause with their pipes open.
        for (int n = 0; n < 100 && ::read(child.pipe, &key, sizeof key) == ssize_t(sizeof key); ++n) keys.insert(key);
    }
    for (const Child& child : children) {
        ::kill(child.process, SIGKILL);
        ::waitpid(child.process, nullptr, 0);
        ::close(child.pipe);
    }
    // 8 processes times 50 rounds times 2 keys is 800; any key drawn twice would make the set
    // smaller.
    EXPECT_EQ(keys.size(), 800u);
    // Eight different values of @@SPID are certain only because no child ends before the last key
    // is read: the number of a closed session is given out again.
    EXPECT_EQ(answer(*server.open(), "SELECT COUNT(*) FROM T SELECT COUNT(DISTINCT SPID) FROM T"), "400 / 8");
}

// A writer raises N in all nine rows, but by two updates in one transaction. A copy taken between
// them would hold two values of N, so COUNT(DISTINCT N) must be 1.
TEST(Sharing, ABackupIsWholeWhileOthersWrite) {
    const Server server, copy;
    answer(*server.open(), "CREATE TABLE T (K int PRIMARY KEY, N int, Filler char(2000)) INSERT T SELECT value, 0, 'x' FROM "
                           "STRING_SPLIT('1,2,3,4,5,6,7,8,9', ',')");
    const Child child = start([&](int pipe) {
        const auto session = server.open();
        for (bool told = false;; told = true) { // the same number everywhere, or the copy is torn
            answer(*session, "BEGIN TRAN UPDATE T SET N = N + 1 WHERE K < 5 UPDATE T SET N = N + 1 WHERE K >= 5 COMMIT");
            // Told once, after the first commit, so that N > 0 holds for every row from then on.
            // Telling each round would fill the pipe, which nobody empties, and stop the writer.
            if (!told) tell(pipe, 1);
        }
    });
    int ready = 0;
    EXPECT_EQ(::read(child.pipe, &ready, sizeof ready), ssize_t(sizeof ready));
    // BACKUP names the database by its file name without the extension, which stem gives.
    const std::string name = std::filesystem::path(server.file()).stem().string(), to = "BACKUP DATABASE " + name + " TO DISK = '";
    for (int round = 0; round < 20; ++round) {
        // A backup does not replace an existing file unless told WITH INIT, and the constructor of
        // copy has made one already.
        std::filesystem::remove(copy.file());
        EXPECT_EQ(answer(*server.open(), to + copy.file() + "'", true), "");
        EXPECT_EQ(answer(*copy.open(), "SELECT COUNT(*), COUNT(DISTINCT N) FROM T WHERE N > 0"), "9|1");
        // Opening the copy has made this file beside it; the next round puts a new database in its
        // place.
        std::filesystem::remove(copy.file() + "-sessions");
    }
    ::kill(child.process, SIGKILL);
    ::waitpid(child.process, nullptr, 0);
    ::close(child.pipe);
    const auto session = server.open();
    constexpr auto owner = std::filesystem::perms::owner_read | std::filesystem::perms::owner_write;
    // Narrowed to the owner so that the check on the copy's permissions further down means
    // something.
    std::filesystem::permissions(server.file(), owner);
    // The first case relies on the copy that the last round has left. The third would write the
    // database over itself.
    for (const auto& [rest, expected] :
         std::initializer_list<std::pair<std::string, const char*>>{{copy.file() + "'", "error 50000"}, // there is one already
                                                                    {copy.file() + "' WITH INIT, STATS = 10", ""},
                                                                    {server.file() + "' WITH INIT", "error 3242"},
                                                                    {"C:\\Backup\\a.bak'", "error 3201"}})
        EXPECT_EQ(answer(*session, to + rest), expected) << rest;
    EXPECT_EQ(std::filesystem::status(copy.file()).permissions(), owner) << "as private as the database";
    // Neither error ends the batch: the unknown database is refused, then the backup inside a
    // transaction.
    EXPECT_EQ(answer(*session, "BACKUP DATABASE Other TO DISK = 'x' BEGIN TRAN " + to + copy.file() + "' ROLLBACK"),
              "error 911 / error 3021");
}

// The killed child leaves its committed row 2 in the log beside the file. Once the backup is
// copied over the file, that log belongs to a database that is no more, and reading it in would
// bring row 2 back.
TEST(Sharing, ABackupInItsPlaceTakesNothingFromTheDatabaseBefore) {
    const Server server, copy;
    std::filesystem::remove(copy.file());
    answer(*server.open(), "CREATE TABLE T (K int) INSERT T VALUES (1) BACKUP DATABASE " +
                               std::filesystem::path(server.file()).stem().string() + " TO DISK = '" + copy.file() + "'");
    const Child child = start([&](int pipe) {
        const auto session = server.open();
        // Told only after the insert is done, so the row is in the database when the kill comes.
        answer(*session, "INSERT T VALUES (2)");
        tell(pipe, 1);
        ::pause();
    });
    int ready = 0;
    EXPECT_EQ(::read(child.pipe, &ready, sizeof ready), ssize_t(sizeof ready));
    ::kill(child.process, SIGKILL);
    ::waitpid(child.process, nullptr, 0);
    ::close(child.pipe);
    std::filesystem::copy_file(copy.file(), server.file(), std::filesystem::copy_options::overwrite_existing);
    EXPECT_EQ(answer(*server.open(), "SELECT K FROM T"), "1");
}

// The backup comes without a log of its own, so four processes that open it together each find
// none and must agree on one. Otherwise a process could write where the others don't look, and its
// row would be lost.
TEST(Sharing, WhoOpenABackupInTheSameMomentShareItsLog) {
    const Server server, copy;
    std::filesystem::remove(copy.file());
    answer(*server.open(), "CREATE TABLE T (K int) BACKUP DATABASE " + std::filesystem::path(server.file()).stem().string() +
                               " TO DISK = '" + copy.file() + "'");
    for (int round = 0; round < 20; ++round) {
        std::filesystem::copy_file(copy.file(), server.file(), std::filesystem::copy_options::overwrite_existing);
        // Nothing is ever written to it. Each child blocks in read until the last write end is
        // closed, then gets 0 bytes, so all go on at once. That is why a child first closes the
        // write end it has inherited.
        int gate[2]; // opens for all at once
        ASSERT_EQ(::pipe(gate), 0);
        std::vector<Child> children;
        for (int i = 0; i < 4; ++i)
            children.push_back(start([&](int pipe) {
                char none = 0;
                ::close(gate[1]);
                EXPECT_EQ(::read(gate[0], &none, 1), 0);
                const auto session = server.open();
                if (answer(*session, "INSERT T VALUES (1)") == "(1)") tell(pipe, 1);
            }));
        ::close(gate[0]);
        ::close(gate[1]);
        std::size_t stored = 0;
        for (const Child& child : children) {
            // heard returns once the child has ended, with one number if its insert was answered
            // by "(1)" and none otherwise.
            stored += heard(child).size();
            ::waitpid(child.process, nullptr, 0);
        }
        EXPECT_EQ(stored, children.size());
        // The line before counts what the children believe they stored, this one what is there;
        // both must be 4.
        EXPECT_EQ(answer(*server.open(), "SELECT COUNT(*) FROM T"), std::to_string(children.size()));
    }
}

// What follows must not be stored as if there were no transaction, nor be kept when it is rolled back.
TEST(Sharing, AFullDiskEndsTheTransaction) {
    const Server server;
    const auto session = server.open();
    answer(*session, "CREATE TABLE T (K int, Filler varchar(max))");
    // Plays a full disk: no file of this process may grow beyond the present size of the log. The
    // signal has to be ignored, because by default it would end the process instead of letting the
    // write fail. Only the soft limit is lowered, so it can be raised again afterwards.
    const auto whenFull = [&](const auto& work) {
        rlimit before;
        getrlimit(RLIMIT_FSIZE, &before);
        const auto usual = std::signal(SIGXFSZ, SIG_IGN);
        const rlimit full{std::filesystem::file_size(server.file() + "-wal"), before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        work();
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, usual);
    };
    // About 5 MB, so that the row can't fit into the room that is left. Without the cast REPLICATE
    // would cut its result at 8000 characters.
    const std::string insert = "INSERT T VALUES (1, REPLICATE(CAST('x' AS varchar(max)), 5000000)) ";
    // The first text goes on after the failed COMMIT, and its second INSERT must not be stored on
    // its own. The second text catches the error and rolls back. Both must leave no row and no
    // open transaction.
    for (const char* rest : {"COMMIT INSERT T VALUES (2, '')", "BEGIN TRY COMMIT END TRY BEGIN CATCH ROLLBACK END CATCH"}) {
        whenFull([&] { answer(*session, "BEGIN TRAN " + insert + rest); });
        EXPECT_EQ(answer(*session, "SELECT @@TRANCOUNT, COUNT(*) FROM T"), "0|0") << rest;
    }
    // The same through the calls of the session instead of SQL: with autocommit off the insert
    // stays open until endTransaction, which must throw and still leave no transaction behind.
    session->setAutocommit(false);
    answer(*session, insert);
    whenFull([&] { EXPECT_THROW(session->endTransaction(true), engine::Error); });
    EXPECT_FALSE(session->inTransaction());
}

// Both sessions belong to one thread, so waiting for the other's lock could never end: the thread
// that would have to commit is the one that waits. The writer must get error 1222 instead.
TEST(Sharing, ASecondSessionOfTheThreadIsNotLeftWaiting) {
    const Server server;
    const auto one = server.open(), other = server.open();
    answer(*one, "CREATE TABLE T (A int) BEGIN TRAN INSERT T VALUES (1)");
    // Reading isn't blocked; it sees the state before the open transaction, hence 0.
    EXPECT_EQ(answer(*other, "SELECT COUNT(*) FROM T INSERT T VALUES (2)"), "0 / error 1222");
    // With OUTPUT the statement yields rows, but a refused one must not leave a transaction open
    // either.
    EXPECT_EQ(answer(*other, "INSERT T OUTPUT inserted.A VALUES (2) SELECT @@TRANCOUNT"), "error 1222 / 0");
    EXPECT_EQ(answer(*one, "COMMIT"), "");
    EXPECT_EQ(answer(*other, "INSERT T VALUES (2) SELECT COUNT(*) FROM T"), "(1) / 2");
}

// Row 1 is undone by the outer ROLLBACK, rows 2 and 3 already by the one to the savepoint. The
// other session still gets 4, since numbers drawn from an IDENTITY don't come back.
TEST(Sharing, ANumberThatWasTakenBackIsNobodysAgain) {
    const Server server;
    const auto one = server.open(), other = server.open();
    answer(*one, "CREATE TABLE T (K int IDENTITY, A int)");
    EXPECT_EQ(answer(*one, "BEGIN TRAN INSERT T VALUES (1) SAVE TRAN Start INSERT T VALUES (2), (3) ROLLBACK TRAN Start "
                           "ROLLBACK"),
              "(1) / (2)");
    EXPECT_EQ(answer(*other, "INSERT T VALUES (4) SELECT K FROM T"), "(1) / 4");
}

TEST(Sharing, LocksOfAKilledProcessAreGone) {
    const Server server;
    // The last argument is the timeout: with 0 the call answers at once, 0 for a lock that was
    // granted and -1 for one that was not.
    const char *lock = "DECLARE @R int EXEC @R = sp_getapplock 'A', 'Exclusive', 'Session', 0 SELECT @R",
               *isFree = "SELECT APPLOCK_TEST('public', 'A', 'Shared', 'Session')";
    const Child child = start([&](int pipe) {
        const auto session = server.open();
        answer(*session, lock);
        // Sent after the lock is taken, so the parent can't ask too early.
        tell(pipe, session->number());
        ::pause();
    });
    int number = 0;
    ASSERT_EQ(::read(child.pipe, &number, sizeof number), ssize_t(sizeof number));
    const auto other = server.open();
    EXPECT_NE(other->number(), number);
    EXPECT_EQ(answer(*other, lock), "-1");
    EXPECT_EQ(answer(*other, isFree), "0");
    ::kill(child.process, SIGKILL);
    ::waitpid(child.process, nullptr, 0);
    // The dead process could not release anything itself, so the lock must vanish with the
    // process.
    EXPECT_EQ(answer(*other, isFree), "1");
    EXPECT_EQ(answer(*other, lock), "0");
    EXPECT_EQ(answer(*other, "SELECT COUNT(*) FROM master..sysprocesses"), "1");
    // other still holds its own number, so the new session can get the same one only if the dead
    // session no longer counts.
    EXPECT_EQ(server.open()->number(), number) << "its number is free, too";
    ::close(child.pipe);
}

TEST(Sharing, LocksByNameEndWithTheirOwner) {
    const Server server;
    const auto one = server.open(), other = server.open();
    const std::string get = "DECLARE @R int EXEC @R = sp_getapplock ", tell = " SELECT @R";
    const auto seen = [&](const char* mode) {
        return answer(*other, std::string("SELECT APPLOCK_TEST('public', 'A', '") + mode + "', 'Session')");
    };
    // Hides the Case of server.h within this test, and adds what the other session may take after
    // each step: "1" if it could have the lock in that mode, "0" if not.
    struct Case {
        std::string text;
        const char *answer, *shared, *exclusive; // whether the other one could have it then
    };
    // The steps build on one another. Without an owner a lock belongs to the transaction, so
    // outside one the first call fails and @R stays NULL. The shared lock then leaves room for
    // Shared only, and the session's own Exclusive comes on top of it without a conflict. COMMIT
    // ends the transaction's lock while the session's stays until it is released. In a nested
    // transaction the inner COMMIT frees nothing; the ROLLBACK does.
    for (const Case& c : std::initializer_list<Case>{
             {get + "'A', 'Shared'" + tell, "error 1227 / NULL", "1", "1"},
             {get + "'A', 'Update', 'Session'" + tell, "error 50000 / NULL", "1", "1"},
             {"BEGIN TRAN " + get + "@Resource = 'A', @LockMode = 'Shared'" + tell, "0", "1", "0"},
             {get + "'A', 'Exclusive', 'Session'" + tell, "0", "0", "0"},
             {"SELECT APPLOCK_MODE('public', 'A', 'Transaction'), APPLOCK_MODE('Public', 'a', 'Session'), APPLOCK_TEST('public', 'A', "
              "'Exclusive', "
              "'Session')",
              "Exclusive|NoLock|1", "0", "0"},
             {"COMMIT", "", "0", "0"},
             {"EXEC sp_releaseapplock 'A'", "error 1223", "0", "0"},
             {"EXEC sp_releaseapplock 'A', 'Session'", "", "1", "1"},
             {"BEGIN TRAN BEGIN TRAN " + get + "'A', 'Exclusive' COMMIT" + tell, "0", "0", "0"},
             {"ROLLBACK", "", "1", "1"},
         }) {
        EXPECT_EQ(answer(*one, c.text), c.answer) << c.text;
        EXPECT_EQ(seen("Shared"), c.shared) << c.text;
        EXPECT_EQ(seen("Exclusive"), c.exclusive) << c.text;
    }
}

TEST(Sharing, WhoMayOpenTheFileMayLogIn) {
    using std::filesystem::perms;
    const Server server;
    const perms team = perms::owner_read | perms::owner_write | perms::group_read | perms::group_write;
    std::filesystem::permissions(server.file(), team);
    // Root can hand the file to somebody else and so shows that the side file follows the owner of
    // the database, not the process that made it. Without root the owner is the caller anyway.
    constexpr uid_t owner = 12345;
    const bool isRoot = ::geteuid() == 0; // who may have opened it first
    if (isRoot) {
        ASSERT_EQ(::chown(server.file().c_str(), owner, owner), 0);
    }
    server.open();
    // With narrower permissions the first who logs in would lock out the rest of the team.
    EXPECT_EQ(std::filesystem::status(server.file() + "-sessions").permissions(), team);
    struct stat sessions {};
    ASSERT_EQ(::stat((server.file() + "-sessions").c_str(), &sessions), 0);
    EXPECT_EQ(sessions.st_uid, isRoot ? owner : ::geteuid());
    std::filesystem::permissions(server.file(), perms::owner_read);
    if (isRoot) {
        // Root isn't held up by the missing write permission. Its session must not leave anything
        // that blocks the owner, whom the test now becomes.
        server.open();
        ASSERT_EQ(::seteuid(owner), 0);
    }
    // Gives the number of the error that opening throws, or 0 if it succeeds; the session closes
    // at once.
    const auto numberOf = [&](bool trusted) {
        try {
            engine::Login login;
            login.file = server.file();
            login.trusted = trusted;
            engine::Session::open(login);
        } catch (const engine::Error& error) {
            return error.message.number;
        }
        return 0;
    };
    EXPECT_EQ(numberOf(true), 5120) << "who can't write it can't work in it";
    std::filesystem::permissions(server.file(), team);
    EXPECT_EQ(numberOf(true), 0) << "nothing stays locked from then";
    // An emptied file has no logins left to compare a password with. The answer must tell of the
    // damaged file, not of a wrong login.
    std::filesystem::resize_file(server.file(), 0);
    EXPECT_EQ(numberOf(false), 824) << "the password is not to blame";
    if (isRoot) {
        // The next test is skipped unless the process is root again.
        ASSERT_EQ(::seteuid(0), 0);
    }
}

TEST(Sharing, AColleagueWhoWasFirstLocksNobodyOut) {
    if (::geteuid() != 0) GTEST_SKIP() << "only root can play two people";
    const Server server;
    constexpr gid_t team = 23456;
    ASSERT_EQ(::chown(server.file().c_str(), 12345, team), 0);
    ASSERT_EQ(::chmod(server.file().c_str(), 0660), 0);
    const Child colleague = start([&](int pipe) {
        // The groups have to be set while the child is still root; after setuid it may not change
        // them. If a step fails the child ends without telling, and the parent's read comes up
        // short.
        if (::setgroups(1, &team) != 0 || ::setgid(12346) != 0 || ::setuid(12346) != 0) return;
        const auto session = server.open();
        tell(pipe, 1);
        ::pause();
    });
    int ready = 0;
    EXPECT_EQ(::read(colleague.pipe, &ready, sizeof ready), ssize_t(sizeof ready));
    // Looked at while the colleague's session is open. Its own group is 12346, so files made
    // without further care would belong to that group; they must carry the group and mode of the
    // database for the rest of the team to write them.
    for (const char* part : {"-wal", "-shm", "-sessions"}) {
        struct stat data {};
        EXPECT_EQ(::stat((server.file() + part).c_str(), &data), 0);
        EXPECT_EQ(data.st_gid, team) << part;
        EXPECT_EQ(data.st_mode & 0777, 0660) << part;
    }
    ::kill(colleague.process, SIGKILL);
    ::waitpid(colleague.process, nullptr, 0);
    ::close(colleague.pipe);
}
