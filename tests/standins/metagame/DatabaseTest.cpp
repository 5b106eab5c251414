/*
 * Database files in temporary folders are damaged, replaced, locked or cut off, and a Database
 * then shows what is left of them. With Damage::StartAnew a damaged file makes way for a new one,
 * while Damage::Refuse throws and leaves it alone. The helper classes change what the whole
 * process shares, namely the file size limit or SQLite's default file system, and undo it in their
 * destructors. So their scope matters: a Database that uses such a file system must be opened
 * after it is registered and closed before it goes. Many blocks exist just to close a Database,
 * which also settles its journal.
 */
#include "standins/metagame/Database.h"

#include <gmock/gmock.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <map>
#include <numeric>
#include <optional>
#include <thread>

#include <sqlite3.h>
#include <sys/resource.h>

#include "support/TemporaryFolder.h"

using Stratolance::Local::Database;

namespace {

/// Lets this process write nothing into files.
class NoRoomForFiles {
public:
    // Lowers only the soft limit. The hard one stays, because a process without privileges
    // couldn't raise it again afterwards.
    NoRoomForFiles() {
        EXPECT_EQ(getrlimit(RLIMIT_FSIZE, &usual), 0);
        const rlimit none{0, usual.rlim_max};
        EXPECT_EQ(setrlimit(RLIMIT_FSIZE, &none), 0);
    }
    // The limit goes first. If the signal were restored before it, a write in between could end
    // the process.
    ~NoRoomForFiles() {
        setrlimit(RLIMIT_FSIZE, &usual);
        std::signal(SIGXFSZ, signalBefore);
    }

private:
    rlimit usual{};
    // A write beyond the limit raises SIGXFSZ, which ends the process by default. Ignored, it lets
    // the write fail with an error that SQLite can report. As a member initializer, this runs
    // before the constructor's body sets the limit.
    void (*const signalBefore)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

/// Lets SQLite wait without taking any time, and counts how long it would have waited.
class SkippedWaits {
public:
    SkippedWaits() {
        // The sum is static, so it has to start anew for each object.
        seconds = 0;
        files.zName = "without waits";
        // SQLite takes a plain function pointer, so the lambda can't capture anything, and the sum
        // must be static. Returning the full time tells SQLite that it has slept: a wait of 250000
        // microseconds adds 0.25 seconds.
        files.xSleep = [](sqlite3_vfs*, int microseconds) {
            seconds += microseconds / 1e6;
            return microseconds;
        };
        // Registered as the default, so it applies to each database that is opened from now on
        // without naming another file system. Those already open keep theirs.
        sqlite3_vfs_register(&files, true);
    }
    ~SkippedWaits() { sqlite3_vfs_unregister(&files); }

    static inline double seconds = 0;

private:
    // A copy of the default file system, so everything except the wait works as usual.
    sqlite3_vfs files = *sqlite3_vfs_find(nullptr);
};

/// Copies SQLite's files to another folder whenever SQLite waits until they are on the disk. So that folder has what a
/// power cut would leave.
class FilesOnDisk {
public:
    explicit FilesOnDisk(std::filesystem::path folder) {
        // Static like the map of open files, because SQLite's callbacks don't get this object. So
        // only one object may exist at a time.
        disk = std::move(folder);
        files.zName = "on disk";
        files.xOpen = [](sqlite3_vfs*, const char* name, sqlite3_file* file, int flags, int* opened) {
            const int result = usual->xOpen(usual, name, file, flags, opened);
            // SQLite opens temporary files without a name. They are of no use after a power cut,
            // so they aren't followed.
            if (result != SQLITE_OK || !name) return result;
            // SQLite calls a file's functions through pMethods, so it gets a copy of that table in
            // which only xSync differs. The copy lives in a map, whose entries keep their
            // addresses when others are added.
            OpenFile& known = open[file] = {name, *file->pMethods, file->pMethods};
            known.methods.xSync = &Sync;
            file->pMethods = &known.methods;
            return result;
        };
        files.xDelete = [](sqlite3_vfs*, const char* name, int andFolder) {
            // A deletion reaches the disk folder at once. That matters for a rollback journal,
            // whose deletion completes a change: if it stayed, the next opening would undo the
            // change. Removing a file that was never copied does nothing.
            std::filesystem::remove(disk / std::filesystem::path(name).filename());
            return usual->xDelete(usual, name, andFolder);
        };
        sqlite3_vfs_register(&files, true);
    }
    ~FilesOnDisk() { sqlite3_vfs_unregister(&files); }

private:
    struct OpenFile {
        std::filesystem::path name;
        sqlite3_io_methods methods;
        const sqlite3_io_methods* usual;
    };
    // Copies the file as it is at this moment. What SQLite writes later stays out of the disk
    // folder until the next sync, just as a power cut could lose it.
    static int Sync(sqlite3_file* file, int flags) {
        const OpenFile& known = open.at(file);
        std::filesystem::copy_file(known.name, disk / known.name.filename(),
                                   std::filesystem::copy_options::overwrite_existing);
        return known.usual->xSync(file, flags);
    }

    static inline std::filesystem::path disk;
    static inline std::map<sqlite3_file*, OpenFile> open;
    // Looked up before any test runs, so it can't be one of the file systems that this file
    // registers.
    static inline sqlite3_vfs* const usual = sqlite3_vfs_find(nullptr);
    sqlite3_vfs files = *usual;
};

}  // namespace

TEST(Database, ReplacesADamagedFile) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path file = folder / "accounts.sqlite";
    // Opens the file anew each time, because the damage is looked for on opening. Returns -1 if
    // there isn't even a row.
    const auto count = [&] {
        Database database(file);
        auto rows = database.Run("SELECT count(*) FROM device");
        return rows.Next() ? rows.Number(0) : -1;
    };
    {
        Database database(file);
        Database::Transaction transaction(database);
        // Enough rows to fill many pages, so that half of the file lacks some of them. One
        // transaction saves a separate commit for each row.
        for (int i = 0; i < 2000; ++i) {
            database.Run("INSERT INTO device(player, token) VALUES(?, ?)", "ann", std::to_string(i));
        }
        transaction.Commit();
    }
    EXPECT_EQ(count(), 2000);
    // The file was closed above, so its size is final, and the cut hits the accounts themselves.
    std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
    EXPECT_EQ(count(), 0);
    std::ofstream(file) << "no database at all, and long enough to be looked at as one";
    EXPECT_EQ(count(), 0);
    // Each damaged file is kept under the next free number instead of replacing the one before.
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged-1"));
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged-2"));

    // A file from a newer version stays as it is, because this version could damage it.
    Database(file).Run("PRAGMA user_version = 99");
    EXPECT_THROW(count(), std::runtime_error);
    EXPECT_TRUE(std::filesystem::exists(file));
}

TEST(Database, KeepsADamagedFileThatManyPlayersShare) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path file = folder / "accounts.sqlite";
    {
        Database database(file);
        Database::Transaction transaction(database);
        for (int i = 0; i < 2000; ++i) database.Run("INSERT INTO score(board, id, value) VALUES('b', ?, ?)", i, i);
        transaction.Commit();
        // The index loses an entry, as when a backup is mixed with the log of another file.
        database.Run("PRAGMA writable_schema = ON");
        database.Run("UPDATE sqlite_schema SET sql = replace(sql, 'DESC', 'ASC') WHERE name = 'ranking'");
    }
    // Braces, because Database(file) alone would declare a variable with the name file.
    EXPECT_NO_THROW(Database{file}) << "a quick look doesn't find it";
    EXPECT_THROW(Database(file, Database::Damage::Refuse), Stratolance::DatabaseError);
    std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
    const auto size = std::filesystem::file_size(file);
    EXPECT_THROW(Database(file, Database::Damage::Refuse), Stratolance::DatabaseError);
    EXPECT_EQ(std::filesystem::file_size(file), size);
    // SQLite takes an empty file for a new database. Without this check, a server would start with
    // no accounts and nobody would notice. The log goes first, so that only the empty file is
    // judged.
    std::filesystem::remove(file.string() + "-wal");
    std::filesystem::resize_file(file, 0);
    EXPECT_THROW(Database(file, Database::Damage::Refuse), Stratolance::DatabaseError) << "a copy onto a full disk";
}

TEST(Database, DoesNotTakeDamageForAFullDisk) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path file = folder / "accounts.sqlite";
    const std::string text(3000, 'x');
    for (int i = 0; i < 100; ++i) Database(file).Run("INSERT INTO chat(room, payload) VALUES('', ?)", text);
    // Opened before the damage is done, so that the query has to find it and not the check on
    // opening.
    Database database(file);
    // Opened for reading and writing, because writing alone would empty the file.
    std::fstream pages(file, std::ios::in | std::ios::out | std::ios::binary);
    // The texts take at least 300000 bytes, so the 20000 bytes from the middle on stay within the
    // file and overwrite stored pages.
    pages.seekp(std::streamoff(std::filesystem::file_size(file) / 2));
    pages << std::string(20'000, '?') << std::flush;
    try {
        // Reads every row, because only some of them lie in the damaged part.
        for (auto rows = database.Run("SELECT payload FROM chat"); rows.Next();) rows.Text(0);
        ADD_FAILURE() << "nobody noticed the damage";
    } catch (const Stratolance::DatabaseUnavailable& error) {
        ADD_FAILURE() << error.what();
    } catch (const Stratolance::DatabaseError&) {
    }
}

TEST(Database, CanBeCreatedOnceAFullDiskHasRoomAgain) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path file = folder / "accounts.sqlite";
    {
        const NoRoomForFiles limit;
        // A file left behind by this attempt must not block the next one, although Refuse rejects
        // an empty file.
        EXPECT_THROW(Database(file, Database::Damage::Refuse), Stratolance::DatabaseError);
    }
    EXPECT_NO_THROW(Database(file, Database::Damage::Refuse));
}

/// A disk can become read-only while the server runs, and writable again.
TEST(Database, CanStoreAgainOnceTheDiskAllowsIt) {
    const Support::TemporaryFolder folder;
    Database database(folder / "accounts.sqlite");
    const auto store = [&] { database.Run("INSERT INTO device(player, token) VALUES('ann', 'token')"); };
    {
        const NoRoomForFiles limit;
        // The database was opened before the limit, so only the change fails. The same object must
        // work again below, without being opened anew.
        EXPECT_THROW(store(), Stratolance::DatabaseUnavailable);
    }
    EXPECT_NO_THROW(store());
}

/// Programs that sync folders may delete the old file before the new one arrives.
TEST(Database, IsReplacedOnlyOnceTheNewFileIsThere) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path file = folder / "accounts.sqlite", old = folder / "old";
    Database database(file);
    const auto store = [&] { database.Run("INSERT INTO device(player, token) VALUES('ann', 'token')"); };
    // An open file stays usable under its new name, so SQLite alone would go on writing to it. The
    // Database has to compare it with what is at its path.
    std::filesystem::rename(file, old);
    EXPECT_THAT(store,
                testing::ThrowsMessage<Stratolance::DatabaseUnavailable>(testing::HasSubstr("moved or deleted")));
    // The content is the same, but it is another file, so changes to the open one would be lost to
    // whoever opens the path.
    std::filesystem::copy_file(old, file);
    EXPECT_THROW(store(), Stratolance::DatabaseReplaced);
    // The open file is back at its path, so the same object can store again.
    std::filesystem::rename(old, file);
    EXPECT_NO_THROW(store());
}

TEST(Database, CallsTheDiskFullIfAQuotaIsUsedUp) {
    const Support::TemporaryFolder folder;
    Database database(folder / "accounts.sqlite");
    // SQLite reports a full disk for ENOSPC, but a general write error for EDQUOT, so the Database
    // itself has to recognize a used-up quota.
    ssize_t (*const refuse)(int, const void*, size_t, off_t) = [](int, const void*, size_t, off_t) -> ssize_t {
        errno = EDQUOT;
        return -1;
    };
    sqlite3_vfs* const files = sqlite3_vfs_find(nullptr);
    const auto write = [&](sqlite3_syscall_ptr function) {
        // Which of these functions SQLite calls depends on how it was built, so all of them are
        // replaced.
        for (const char* name : {"write", "pwrite", "pwrite64"}) files->xSetSystemCall(files, name, function);
    };
    write(reinterpret_cast<sqlite3_syscall_ptr>(refuse));
    EXPECT_THAT([&] { database.Run("INSERT INTO device(player, token) VALUES('ann', 'token')"); },
                testing::ThrowsMessage<Stratolance::DatabaseUnavailable>("The disk is full"));
    // A null pointer brings back the original functions. They are shared by the whole process, so
    // later tests would fail without this.
    write(nullptr);
}

// Runs each of its tests with both values. They also differ in the journal: Refuse uses a
// write-ahead log.
class DatabaseWithEachJournal : public testing::TestWithParam<Database::Damage> {};
INSTANTIATE_TEST_SUITE_P(Of, DatabaseWithEachJournal,
                         testing::Values(Database::Damage::StartAnew, Database::Damage::Refuse));

TEST_P(DatabaseWithEachJournal, KeepsEveryChangeIfThePowerIsCut) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path disk = folder / "disk";
    std::filesystem::create_directory(disk);
    // Exists before the Database opens, so that it sees each sync, and is removed only after the
    // Database is closed.
    std::optional<FilesOnDisk> running(disk);
    std::vector<std::filesystem::path> cuts;
    {
        Database database(folder / "accounts.sqlite", GetParam());
        for (int i = 0; i < 6; ++i) {
            database.Run("INSERT INTO device(player, token) VALUES('ann', ?)", i);
            // Taken right after the change, while the Database is still open, so it holds just
            // what was synced by then.
            std::filesystem::copy(disk, cuts.emplace_back(folder / std::to_string(i)));
            // Afterwards, a write-ahead log begins anew. The other journal does so after each change.
            if (i % 2) EXPECT_TRUE(database.Run("PRAGMA wal_checkpoint(RESTART)").Next());
        }
    }
    // From here on, the usual file system serves again, so opening the cuts doesn't copy anything
    // to the disk folder.
    running.reset();
    for (size_t i = 0; i < cuts.size(); ++i) {
        // The file of a player whose last game was an earlier version also has a write-ahead log.
        Database database(cuts[i] / "accounts.sqlite");
        auto rows = database.Run("SELECT count(*) FROM device");
        // Cut 0 was taken after the first change, so it must have one row, and cut 5 must have
        // six.
        EXPECT_TRUE(rows.Next() && rows.Number(0) == int64_t(i + 1)) << "after change " << i + 1;
    }
}

/// Players take their account along to another computer on which the game is open, or was ended by force.
TEST(Database, KeepsACopyWholeThatReplacesTheFile) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path file = folder / "accounts.sqlite", copy = folder / "copy.sqlite";
    const auto fill = [](Database& database, const char* player, int changes) {
        for (int i = 0; i < changes; ++i) {
            // Long texts spread the rows over several pages, and the last letter makes each one
            // different.
            database.Run("INSERT INTO device(player, token) VALUES(?, ?)", player,
                         std::string(500, 'x') + char('a' + i));
        }
    };
    const auto replace = [&] {
        // Overwrites the content in place, so an open Database still has the right file but
        // remembers pages that are no longer in it.
        std::filesystem::copy_file(copy, file, std::filesystem::copy_options::overwrite_existing);
    };
    const auto expectCopyAnd = [&](int changes) {
        Database database(file, Database::Damage::Refuse);  // looks for any damage
        auto rows = database.Run("SELECT count(*), sum(player = 'ben') FROM device");
        // The copy's 20 rows must all be there, and of ann's only those stored after the
        // replacement.
        EXPECT_TRUE(rows.Next());
        EXPECT_EQ(rows.Number(0), 20 + changes);
        EXPECT_EQ(rows.Number(1), 20);
    };
    {
        Database other(copy);
        fill(other, "ben", 20);
        Database open(file);
        fill(open, "ann", 20);  // as many changes as in the copy, so SQLite can't tell the files apart
        replace();              // the other game is open, too
        fill(open, "ann", 1);
    }
    expectCopyAnd(1);

    // An earlier version was ended by force, and left its log.
    const std::filesystem::path log = file.string() + "-wal", left = folder / "left";
    {
        std::filesystem::remove(file);
        Database earlier(file, Database::Damage::Refuse);
        fill(earlier, "ann", 10);
        // Copied while the database is open, because closing it would remove the log.
        std::filesystem::copy_file(log, left);
    }
    replace();
    // Puts ann's old log next to ben's file. If SQLite applied it, her pages would overwrite some
    // of his. The closed database has removed its own log, otherwise copy_file would throw.
    std::filesystem::copy_file(left, log);
    {
        Database database(file);
        fill(database, "ann", 1);
    }
    expectCopyAnd(1);
}

/// Two friends take turns as hosts, and a program keeps their folders the same.
TEST(Database, SavesTheAccountsOfAServerWhoseFileIsReplacedOrDeleted) {
    const Support::TemporaryFolder folder;
    // The apostrophe would end a string in SQL too early if the name got there without being
    // escaped.
    const std::filesystem::path file = folder / "Ann's.sqlite", other = folder / "other", elsewhere = folder / "none";
    const std::string copy = file.string() + ".replaced-";
    const auto store = [](Database& database, const char* player) {
        database.Run("INSERT INTO device(player, token) VALUES(?, 'token')", player);
    };
    const auto players = [](const std::filesystem::path& accounts) {
        Database database(accounts, Database::Damage::Refuse);
        auto rows = database.Run("SELECT group_concat(player) FROM device");
        return rows.Next() ? rows.Text(0) : "";
    };
    {
        Database friends(other);
        store(friends, "ben");
    }
    // A link already takes the first name, and its target is missing. The copy must go to the next
    // name instead of being created behind the link.
    std::filesystem::create_symlink(elsewhere, copy + "1");
    {
        Database database(file, Database::Damage::Refuse);
        store(database, "ann");
        // The Database is still open and holds ann's account, which is no longer in any folder.
        // Closing it at the end of the block has to save her.
        std::filesystem::rename(other, file);
    }
    EXPECT_FALSE(std::filesystem::exists(elsewhere));
    EXPECT_EQ(std::filesystem::status(copy + "2").permissions(), std::filesystem::perms(0600));
    EXPECT_EQ(players(copy + "2"), "ann");
    EXPECT_EQ(players(file), "ben") << "the old log belongs to the old file";
    {
        Database database(file, Database::Damage::Refuse);
        store(database, "cid");
        std::filesystem::remove(file);
    }
    // The file with ben's account got cid's, too, and was then deleted while open.
    EXPECT_EQ(players(copy + "3"), "ben,cid");

    std::optional<Database> database(std::in_place, file, Database::Damage::Refuse);
    // Moves everything from the log into the file, so that closing has little left to write except
    // the copy.
    EXPECT_TRUE(database->Run("PRAGMA wal_checkpoint(TRUNCATE)").Next());
    std::filesystem::remove(file);
    const NoRoomForFiles limit;
    // Closed by hand while the limit is in force. At the end of the test, the limit would go
    // first.
    database.reset();
    EXPECT_FALSE(std::filesystem::exists(copy + "4")) << "a full disk has cut it off";
}

TEST(Database, IsReadByItsOwnerOnly) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path file = folder / "accounts.sqlite";
    // Refuse, because only a write-ahead log has the two additional files. They exist while the
    // database is open, so it isn't closed before the check.
    Database database(file, Database::Damage::Refuse);
    database.Run("INSERT INTO device(player, token) VALUES('ann', 'token')");
    for (const char* part : {"", "-wal", "-shm"}) {
        EXPECT_EQ(std::filesystem::status(file.string() + part).permissions(), std::filesystem::perms(0600)) << part;
    }
}

/// Players also get their data folder from others.
TEST(Database, AForeignDataFolderCannotHarmOtherFiles) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path accounts = folder / "kept/accounts.sqlite", file = folder / "accounts.sqlite",
                                letter = folder / "letter.txt", home = folder / "home";
    for (const auto& one : {accounts.parent_path(), home}) std::filesystem::create_directory(one);
    Database(accounts).Run("INSERT INTO device(player, token) VALUES('ann', 'token')");
    // Readable by others for now, so that the last check shows that opening through the link
    // narrows the rights of its target.
    std::filesystem::permissions(accounts, std::filesystem::perms(0644));
    std::filesystem::create_symlink(accounts, file);

    // If a change to several databases was interrupted, a journal ends with the name of a file that SQLite then
    // deletes: the name, its length, the sum of its letters, and a mark.
    std::ofstream(letter) << "precious";
    const std::string name = letter.string();
    // Four bytes, the highest first: 300 becomes 0, 0, 1, 44. The upper two are fixed at 0, so the
    // value must stay below 65536.
    const auto number = [](size_t value) { return std::string{0, 0, char(value >> 8), char(value)}; };
    // Next to the target and not next to the link, because SQLite follows the link before it names
    // its journal.
    std::ofstream(accounts.string() + "-journal", std::ios::binary)
        << "journal" << name << number(name.size()) << number(std::accumulate(name.begin(), name.end(), size_t(0)))
        << "\xD9\xD5\x05\xF9\x20\xA1\x63\xD7";
    // A program that sets the rights of the -shm file would change those of the home folder
    // through this link.
    std::filesystem::create_symlink(home, accounts.string() + "-shm");
    const auto ofHome = std::filesystem::status(home).permissions();
    {
        Database database(file);
        EXPECT_TRUE(database.Run("SELECT 1 FROM device").Next());
    }
    EXPECT_TRUE(std::filesystem::exists(letter));
    EXPECT_EQ(std::filesystem::status(home).permissions(), ofHome);
    EXPECT_EQ(std::filesystem::status(accounts).permissions(), std::filesystem::perms(0600));
}

/// The link could lead to the player's list of SSH keys, and somebody else could store a key as their name.
TEST_P(DatabaseWithEachJournal, IsNeverCreatedBehindALink) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path home = folder / "home", keys = home / "keys", file = folder / "accounts.sqlite";
    std::filesystem::create_directory(home);
    std::filesystem::create_symlink(keys, file);
    EXPECT_THAT([&] { Database(file, GetParam()); },
                testing::ThrowsMessage<Stratolance::DatabaseError>(testing::HasSubstr("a file that is missing")));
    EXPECT_FALSE(std::filesystem::exists(keys));

    // Now the link has a target, but an empty one. Calling close makes this an expression, as
    // std::ofstream(keys) alone would declare a variable.
    std::ofstream(keys).close();
    std::ofstream(file.string() + "-wal") << "not the log of that file";
    try {
        Database(file, GetParam()).Run("INSERT INTO device(player, token) VALUES('ann', 'token')");
        // StartAnew gets here, as it can make a new database. In both cases, the target of the
        // link has to stay empty.
        EXPECT_EQ(GetParam(), Database::Damage::StartAnew);
    } catch (const Stratolance::DatabaseError&) {
        EXPECT_EQ(GetParam(), Database::Damage::Refuse);
    }
    EXPECT_TRUE(std::filesystem::is_empty(keys));
}

TEST(Database, IgnoresTriggersInTheFile) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path file = folder / "accounts.sqlite";
    // If the trigger ran, it would delete the row right after it is stored, and the count would be
    // 0.
    Database(file).Run("CREATE TRIGGER spoil AFTER INSERT ON device BEGIN DELETE FROM device; END");
    Database database(file);
    database.Run("INSERT INTO device(player, token) VALUES('ann', 'token')");
    auto rows = database.Run("SELECT count(*) FROM device");
    EXPECT_TRUE(rows.Next() && rows.Number(0) == 1);
}

/// A player who clicks twice starts two games with the same data folder.
TEST(Database, OpensInSeveralGamesAtOnce) {
    const Support::TemporaryFolder folder;
    std::atomic<int> failures = 0, written = 0;
    for (int round = 0; round < 30; ++round) {
        // A new file for each round, so that the four games also compete to create it.
        const auto file = folder / (std::to_string(round) + ".sqlite");
        std::vector<std::jthread> games;
        for (int game = 0; game < 4; ++game) {
            // The number is captured by value, because the loop changes it while the threads run.
            // The threads are joined when the vector goes at the end of the round.
            games.emplace_back([&, game] {
                try {
                    Database database(file);
                    Database::Transaction transaction(database);
                    database.Run("INSERT INTO device(player, token) VALUES(?, ?)", std::to_string(game), "token");
                    transaction.Commit();
                    ++written;
                } catch (const std::exception& error) {
                    // Reports only the first error. The exception must not leave the thread,
                    // because that would end the process.
                    if (failures++ == 0) ADD_FAILURE() << error.what();
                }
            });
        }
    }
    // 30 rounds with 4 games each, so none of them may have given up on a locked file.
    EXPECT_EQ(written, 120);
}

TEST(Database, GivesUpSoonOnAFileThatStaysLocked) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path file = folder / "accounts.sqlite";
    sqlite3* other = nullptr;
    ASSERT_EQ(sqlite3_open(file.c_str(), &other), SQLITE_OK);
    ASSERT_EQ(sqlite3_exec(other, "BEGIN EXCLUSIVE", nullptr, nullptr, nullptr), SQLITE_OK);
    {
        // Begins after the other connection was opened, so only the Database gets the skipped
        // waits.
        const SkippedWaits waits;
        EXPECT_THROW(Database{file}, Stratolance::DatabaseError);
        // It should wait for a while, since a lock is often short, but not keep the player
        // waiting. The test itself takes none of that time.
        EXPECT_GT(waits.seconds, 1);
        EXPECT_LT(waits.seconds, 10);
    }
    // Ends the open transaction and thereby the lock, so the file can be opened again.
    sqlite3_close(other);
    EXPECT_NO_THROW(Database{file});
}
