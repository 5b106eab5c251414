#include "standins/database/Database.h"

#include <cerrno>

#include <fcntl.h>
#include <pwd.h>
#include <sqlite3.h>
#include <unistd.h>

#include <fstream>
#include <system_error>
#include <utility>

#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace Stratolance {
namespace {

struct DamagedFile : DatabaseError {
    using DatabaseError::DatabaseError;
};

void CheckSqlite(sqlite3* database, int result) {
    if (result == SQLITE_OK || result == SQLITE_DONE || result == SQLITE_ROW) return;
    // SQLite keeps the system's error number after later errors of other kinds.
    const bool isFromSystem = database && (result == SQLITE_IOERR || result == SQLITE_CANTOPEN);
    const int cause = isFromSystem ? sqlite3_system_errno(database) : 0;
    if (result == SQLITE_FULL || cause == ENOSPC || cause == EDQUOT) throw DatabaseUnavailable("The disk is full");
    const std::string problem =
        std::string("The database: ") + (database ? sqlite3_errmsg(database) : sqlite3_errstr(result));
    if (result == SQLITE_CORRUPT || result == SQLITE_NOTADB) throw DamagedFile(problem);
    const int detail = database ? sqlite3_extended_errcode(database) : result;
    if (detail == SQLITE_READONLY_DBMOVED) {
        std::error_code ignored;
        const bool isReplaced = std::filesystem::exists(sqlite3_db_filename(database, "main"), ignored);
        if (isReplaced) throw DatabaseReplaced("Another program has replaced the file");
        throw DatabaseUnavailable("Another program has moved or deleted the file with the accounts");
    }
    // For example, the disk has become read-only.
    const bool cantWrite = detail == SQLITE_IOERR_WRITE || detail == SQLITE_IOERR_FSYNC || cause == EROFS;
    if (result == SQLITE_BUSY || result == SQLITE_LOCKED || result == SQLITE_READONLY || cantWrite) {
        throw DatabaseUnavailable(problem);
    }
    throw DatabaseError(problem);
}

/// Throws if this program may not write to the file, or create others beside it. SQLite's own message wouldn't say so.
void CheckPermissions(const std::filesystem::path& file) {
    const std::filesystem::path folder = std::filesystem::absolute(file).parent_path();
    const bool mayWrite = ::access(file.c_str(), R_OK | W_OK) == 0 && ::access(folder.c_str(), W_OK | X_OK) == 0;
    if (mayWrite || (errno != EACCES && errno != EROFS)) return;
    const passwd* user = ::getpwuid(::geteuid());
    throw DatabaseError("The user " + (user ? std::string(user->pw_name) : std::to_string(::geteuid())) +
                        " may not write to this file or its folder");
}

/// Endings of the names of the database and of the files that SQLite keeps beside it.
constexpr const char* Parts[] = {"", "-wal", "-shm", "-journal"};

/// Returns the path of one of these parts. If the database is a link, they are beside the file to which it leads.
std::string PathOf(const char* part, const std::filesystem::path& file) {
    return std::filesystem::weakly_canonical(file).string() + part;
}

/// Returns the size in bytes, or 0 if the file is missing.
uintmax_t SizeOf(const std::filesystem::path& file) {
    std::error_code missing;
    const uintmax_t size = std::filesystem::file_size(file, missing);
    return missing ? 0 : size;
}

/// Creates an empty file that only its owner can read; SQLite gives the files beside it the same permissions. Returns
/// false if the name is taken, also by a link whose target is missing: players get data folders from others, and a link
/// in them mustn't decide which file is created. Throws std::system_error if it fails for another reason.
bool CreatePrivate(const std::filesystem::path& file) {
    const int created = ::open(file.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, Engine::PrivateFile);
    if (created < 0 && errno != EEXIST) throw std::system_error(errno, std::generic_category());
    if (created >= 0) ::close(created);
    return created >= 0;
}

/// Lets only the owner read and write the database and the files that SQLite keeps beside it. If one of those is a
/// link, it could lead to anything that the player owns, so its target keeps its permissions.
void MakePrivate(const std::filesystem::path& file) {
    using std::filesystem::perms, std::filesystem::perm_options;
    for (const char* part : Parts) {
        std::error_code missing;
        std::filesystem::permissions(PathOf(part, file), perms::owner_read | perms::owner_write,
                                     perm_options::replace | perm_options::nofollow, missing);
    }
}

/// Deletes a journal that ends with the name of another file, because SQLite would delete that file. Only changes to
/// several databases at once write such journals, and the game makes none. It needs all other journals after a crash.
void DeleteForeignJournal(const std::filesystem::path& file) {
    constexpr std::string_view EndOfName = "\xD9\xD5\x05\xF9\x20\xA1\x63\xD7";
    const std::string journal = PathOf("-journal", file);
    std::ifstream content(journal, std::ios::binary);
    content.seekg(-std::streamoff(EndOfName.size()), std::ios::end);
    std::string end(EndOfName.size(), '\0');
    if (content.read(end.data(), std::streamsize(end.size())) && end == EndOfName) std::filesystem::remove(journal);
}

/// Deletes a write-ahead log that belongs to another file. Earlier versions left one if the game was ended by force. If
/// the player then replaced the file by a copy, SQLite would apply the log's changes to the copy.
void DeleteForeignLog(const std::filesystem::path& file) {
    std::ifstream header(file, std::ios::binary);
    header.seekg(19);
    // 1 means that the file has no write-ahead log, 2 that it has one.
    if (header.get() != 1) return;
    std::error_code missing;
    std::filesystem::remove(PathOf("-wal", file), missing);
}

/// Decides where SQLite writes changes first. A write-ahead log suits servers for many players: a commit waits for the
/// disk only once, and others can read meanwhile. But it holds the newest changes as long as the file is open, and
/// after a crash. Players copy and replace their file at such times, so theirs has a journal that is empty between
/// commits.
void ChooseJournal(sqlite3* database, Database::Damage damage) {
    const char* sql =
        damage == Database::Damage::Refuse ? "PRAGMA journal_mode = WAL" : "PRAGMA journal_mode = TRUNCATE";
    // SQLite's own timeout doesn't cover this statement if another game opens the file at the same moment.
    for (int attempt = 0; attempt < 500; ++attempt) {
        const int result = sqlite3_exec(database, sql, nullptr, nullptr, nullptr);
        if (result != SQLITE_BUSY) return CheckSqlite(database, result);
        sqlite3_sleep(10);
    }
    throw DatabaseError("The database: another program keeps it locked, or its drive has no locks");
}

/// Renames a damaged database and the files beside it, so that a new one can be created.
void RenameDamagedFile(const std::filesystem::path& file) {
    std::string aside;
    for (int number = 1; aside.empty() || std::filesystem::exists(aside); ++number) {
        aside = file.string() + ".damaged-" + std::to_string(number);
    }
    for (const char* part : Parts) {
        if (std::filesystem::exists(file.string() + part)) std::filesystem::rename(file.string() + part, aside + part);
    }
    Engine::Log(Engine::LogLevel::Error,
                file.string() + " is damaged. It was renamed to " + aside + " and replaced by an empty one.");
}

}  // namespace

Database::Database(const std::filesystem::path& file, const std::string& schema, int64_t version, Damage damage) {
    const bool isNew = !file.empty() && !std::filesystem::exists(file);
    try {
        Open(file, schema, version, damage);
    } catch (const DamagedFile&) {
        Close();
        if (damage == Damage::Refuse) {
            throw DatabaseError(file.string() +
                                " is damaged. Restore a backup, or move the file away to begin with no accounts.");
        }
        RenameDamagedFile(file);
        Open(file, schema, version, damage);
    } catch (const std::exception& error) {
        Close();
        // On a full disk, an empty file remains. The next start would take it for a damaged one.
        std::error_code none;
        if (isNew && std::filesystem::is_empty(file, none)) std::filesystem::remove(file, none);
        throw DatabaseError(file.string() + ": " + error.what());
    }
}

void Database::Open(const std::filesystem::path& file, const std::string& schema, int64_t version, Damage damage) {
    const std::string name = file.empty() ? ":memory:" : file.string();
    if (!file.empty()) {
        const bool isLink = std::filesystem::is_symlink(file);
        if (isLink && !std::filesystem::exists(file)) throw DatabaseError("this link leads to a file that is missing");
        // SQLite would take an empty file for a new database. But a failed copy leaves one, and a link could lead to
        // any empty file of the player.
        const bool isEmpty = std::filesystem::is_regular_file(file) && SizeOf(file) + SizeOf(PathOf("-wal", file)) == 0;
        if (isEmpty && (isLink || damage == Damage::Refuse)) throw DamagedFile("the file is empty");
        CreatePrivate(file);
        CheckPermissions(file);
        if (damage == Damage::StartAnew) DeleteForeignLog(file);
        DeleteForeignJournal(file);
    }
    CheckSqlite(database, sqlite3_open_v2(name.c_str(), &database, SQLITE_OPEN_READWRITE, nullptr));
    // Triggers and views of a file from elsewhere could run SQL of their own.
    for (const int option : {SQLITE_DBCONFIG_ENABLE_TRIGGER, SQLITE_DBCONFIG_ENABLE_VIEW}) {
        CheckSqlite(database, sqlite3_db_config(database, option, 0, nullptr));
    }
    ChooseJournal(database, damage);
    canBeReplaced = damage == Damage::StartAnew;
    SetPatience(std::chrono::seconds(5));
    // A damaged file must stay as it is. Perhaps only the log beside it belongs to another file.
    sqlite3_db_config(database, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, damage == Damage::Refuse, nullptr);
    {
        // Only the full check compares indexes with their tables.
        auto rows = Run(damage == Damage::Refuse ? "PRAGMA integrity_check(1)" : "PRAGMA quick_check(1)");
        if (rows.Next() && rows.Text(0) != "ok") throw DamagedFile(rows.Text(0));
    }
    sqlite3_db_config(database, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 0, nullptr);
    {
        auto rows = Run("PRAGMA user_version");
        if (rows.Next() && rows.Number(0) > version) throw DatabaseError("a newer version of the game wrote it");
    }
    const std::string setup = "PRAGMA synchronous = FULL; BEGIN IMMEDIATE;" + schema +
                              "PRAGMA user_version = " + std::to_string(version) + "; COMMIT;";
    CheckSqlite(database, sqlite3_exec(database, setup.c_str(), nullptr, nullptr, nullptr));
    // Earlier versions left the file readable to others. Its permissions change only now that it is known to be a
    // database: the path could be a link to some other file of the player.
    if (!file.empty()) MakePrivate(file);
}

void Database::SetPatience(std::chrono::milliseconds value) {
    sqlite3_busy_timeout(database, int(value.count()));
}

void Database::Close() {
    for (auto& [sql, statement] : statements) sqlite3_finalize(statement);
    statements.clear();
    sqlite3_close(std::exchange(database, nullptr));
}

void Database::SaveIfReplaced() {
    int isReplaced = 0;
    sqlite3_file_control(database, nullptr, SQLITE_FCNTL_HAS_MOVED, &isReplaced);
    if (!isReplaced) return;
    const std::string file = sqlite3_db_filename(database, nullptr);
    const std::string problem = "Another program has replaced or deleted " + file + " while the server ran. ";
    std::string copy;
    try {
        // SQLite would apply the log to the new file at the next start. Don't delete it by its name: it may have been
        // replaced, too, and belong to a server that uses the new file.
        Run("PRAGMA wal_checkpoint(TRUNCATE)").Next();
        for (int number = 1; copy.empty(); ++number) {
            const std::string name = file + ".replaced-" + std::to_string(number);
            if (CreatePrivate(name)) copy = name;
        }
        Run("VACUUM INTO ?", copy);
        Engine::Log(Engine::LogLevel::Error, problem + "The server's accounts are now in " + copy);
    } catch (const std::exception& error) {
        std::error_code none;
        std::filesystem::remove(copy, none);  // a full disk cuts it off
        Engine::Log(Engine::LogLevel::Error, problem + "The server's accounts couldn't be saved: " + error.what());
    }
}

Database::~Database() {
    if (!canBeReplaced) SaveIfReplaced();
    Close();
}

int64_t Database::Changes() const {
    return sqlite3_total_changes64(database);
}

int64_t Database::Size() {
    int64_t size = 1;
    for (const char* sql : {"PRAGMA page_count", "PRAGMA page_size"}) {
        auto rows = Run(sql);
        size *= rows.Next() ? rows.Number(0) : 0;
    }
    return size;
}

sqlite3_stmt* Database::Prepare(const char* sql) {
    sqlite3_stmt*& statement = statements[sql];
    if (!statement) CheckSqlite(database, sqlite3_prepare_v2(database, sql, -1, &statement, nullptr));
    if (sqlite3_stmt_busy(statement)) throw std::logic_error("a statement is still giving rows: " + std::string(sql));
    return statement;
}

Database::Rows Database::Begin(sqlite3_stmt* statement) {
    // SQLite keeps parts of the file in memory and uses them as long as the file has the same number of changes. If a
    // copy with the same number has replaced the file, the next change would mix the two.
    if (canBeReplaced && sqlite3_get_autocommit(database)) sqlite3_db_release_memory(database);
    if (sqlite3_column_count(statement) == 0) {
        const int result = sqlite3_step(statement);
        sqlite3_reset(statement);
        CheckSqlite(database, result);
        return Rows(database, nullptr);
    }
    return Rows(database, statement);
}

void Database::Bind(sqlite3_stmt* statement, int position, std::string_view value) {
    // SQLite never finds a text equal to a blob, so everything is stored as text.
    sqlite3_bind_text(statement, position, value.data() ? value.data() : "", int(value.size()), SQLITE_TRANSIENT);
}
void Database::Bind(sqlite3_stmt* statement, int position, int64_t value) {
    sqlite3_bind_int64(statement, position, value);
}

Database::Rows::~Rows() {
    if (statement) sqlite3_reset(statement);
}
bool Database::Rows::Next() {
    if (!statement) return false;
    const int result = sqlite3_step(statement);
    CheckSqlite(database, result);
    return result == SQLITE_ROW;
}
std::string Database::Rows::Text(int column) const {
    const void* bytes = sqlite3_column_blob(statement, column);
    const int size = sqlite3_column_bytes(statement, column);
    return bytes ? std::string(static_cast<const char*>(bytes), size_t(size)) : std::string();
}
int64_t Database::Rows::Number(int column) const {
    return sqlite3_column_int64(statement, column);
}

Database::Transaction::~Transaction() {
    if (!open) return;
    try {
        database.Run("ROLLBACK");
    } catch (const std::exception&) {
        // SQLite itself rolls back after serious errors.
    }
}
void Database::Transaction::Commit() {
    database.Run("COMMIT");
    open = false;
}

}  // namespace Stratolance
