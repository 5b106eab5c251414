#include "standins/database/Database.h"

#include <sqlite3.h>

#include <stdexcept>

namespace Stratolance {
namespace {

void CheckSqlite(sqlite3* database, int result) {
    if (result == SQLITE_OK || result == SQLITE_DONE || result == SQLITE_ROW) return;
    throw std::runtime_error(std::string("The database: ") +
                             (database ? sqlite3_errmsg(database) : sqlite3_errstr(result)));
}

/// With a log of its own, a commit outlives the program without waiting for the disk.
void KeepLog(sqlite3* database) {
    // SQLite itself doesn't wait here for another game that opens the file at the same moment.
    for (int attempt = 0; attempt < 500; ++attempt) {
        const int result = sqlite3_exec(database, "PRAGMA journal_mode = WAL", nullptr, nullptr, nullptr);
        if (result != SQLITE_BUSY) return CheckSqlite(database, result);
        sqlite3_sleep(10);
    }
    throw std::runtime_error("The database: another program keeps it locked");
}

}  // namespace

Database::Database(const std::filesystem::path& file, const std::string& schema) {
    try {
        const std::string name = file.empty() ? ":memory:" : file.string();
        CheckSqlite(database, sqlite3_open(name.c_str(), &database));
        if (!file.empty()) {
            std::filesystem::permissions(file,
                                         std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
        }
        sqlite3_busy_timeout(database, 5000);
        KeepLog(database);
        const std::string setup = "PRAGMA synchronous = NORMAL; BEGIN IMMEDIATE;" + schema + "COMMIT;";
        CheckSqlite(database, sqlite3_exec(database, setup.c_str(), nullptr, nullptr, nullptr));
    } catch (...) {
        sqlite3_close(database);
        throw;
    }
}

Database::~Database() {
    for (auto& [sql, statement] : statements) sqlite3_finalize(statement);
    sqlite3_close(database);
}

int64_t Database::Changes() const {
    return sqlite3_total_changes64(database);
}

sqlite3_stmt* Database::Prepare(const char* sql) {
    sqlite3_stmt*& statement = statements[sql];
    if (!statement) CheckSqlite(database, sqlite3_prepare_v2(database, sql, -1, &statement, nullptr));
    if (sqlite3_stmt_busy(statement)) throw std::logic_error("a statement is still giving rows: " + std::string(sql));
    return statement;
}

Database::Rows Database::Begin(sqlite3_stmt* statement) {
    if (sqlite3_column_count(statement) == 0) {
        const int result = sqlite3_step(statement);
        sqlite3_reset(statement);
        CheckSqlite(database, result);
        return Rows(database, nullptr);
    }
    return Rows(database, statement);
}

void Database::Bind(sqlite3_stmt* statement, int position, std::string_view value) {
    // Texts and bytes compare unequal, so all are the same.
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
        // SQLite has already done so after a serious failure.
    }
}
void Database::Transaction::Commit() {
    database.Run("COMMIT");
    open = false;
}

}  // namespace Stratolance
