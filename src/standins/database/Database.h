#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace Stratolance {

/// Thrown if the disk is full, the file is damaged or from a newer version, or another program keeps it locked.
struct DatabaseError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Thrown if nothing can be stored for the moment: the disk is full or refuses to write, or the file is locked or
/// read-only. Nothing was changed, so the same statements can succeed later.
struct DatabaseUnavailable : DatabaseError {
    using DatabaseError::DatabaseError;
};

/// Thrown if another program, such as one that syncs folders, has replaced the file while it was open. Nothing can be
/// stored until it is opened again. Never thrown if there is a write-ahead log, or if the file is missing: then, a new
/// and empty one could replace the player's account on all their computers.
struct DatabaseReplaced : DatabaseUnavailable {
    using DatabaseUnavailable::DatabaseUnavailable;
};

/// A connection to one SQLite file. Committed data survives a crash of the program and a power cut. So each commit
/// waits for the disk, which can take 20 ms: put changes that belong together into one transaction. All functions throw
/// DatabaseError if they fail.
class Database {
public:
    enum class Damage {
        /// For a player's own file: renames a damaged one and creates an empty one. The file is complete after each
        /// commit, so players can copy or replace it even if the game is open or was ended by force.
        StartAnew,
        /// For servers with many players: throws for a damaged file and leaves it as it is. Also finds damage in places
        /// that are rarely read, which takes longer. The newest changes are in a second file, a write-ahead log. If
        /// another program replaces or deletes the file while it is open, the destructor saves the content beside it.
        Refuse
    };

    /// Opens the file, or creates it. A link must lead to an existing database. An empty path keeps everything in
    /// memory. A file with a higher version is refused. The schema is run each time, so it must leave existing tables
    /// alone ("CREATE TABLE IF NOT EXISTS"). Raise the version with every change that older programs can't handle.
    Database(const std::filesystem::path& file, const std::string& schema, int64_t version = 1,
             Damage damage = Damage::StartAnew);
    /// Sets how long a statement waits while another program has locked the file. The default is five seconds.
    void SetPatience(std::chrono::milliseconds value);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    /// The result of a statement, read row by row:
    ///     for (auto rows = database.Run("SELECT id FROM clan WHERE score > ?", 5); rows.Next();) rows.Text(0);
    class Rows {
    public:
        ~Rows();
        Rows(const Rows&) = delete;
        Rows& operator=(const Rows&) = delete;

        /// Moves to the next row; the first call moves to the first one. Returns false if there are no more rows.
        bool Next();
        // Columns of the current row, counted from 0
        std::string Text(int column) const;
        int64_t Number(int column) const;

    private:
        friend class Database;
        Rows(sqlite3* database, sqlite3_stmt* statement) : database(database), statement(statement) {}
        sqlite3* database;
        sqlite3_stmt* statement;
    };

    /// Runs a statement, with the values in place of its question marks, in order. Statements that return no rows are
    /// executed at once, others as their rows are read.
    template <class... Values>
    Rows Run(const char* sql, const Values&... values) {
        sqlite3_stmt* statement = Prepare(sql);
        int position = 0;
        (Bind(statement, ++position, values), ...);
        return Begin(statement);
    }

    /// Returns the number of rows written, changed or deleted since the file was opened.
    int64_t Changes() const;

    /// Returns the size in bytes. Deleting rows doesn't shrink the file, but new rows reuse the space.
    int64_t Size();

    /// Begins a transaction. Its destructor rolls back everything since then, unless Commit was called.
    class Transaction {
    public:
        explicit Transaction(Database& database) : database(database) { database.Run("BEGIN IMMEDIATE"); }
        ~Transaction();
        Transaction(const Transaction&) = delete;
        Transaction& operator=(const Transaction&) = delete;
        void Commit();

    private:
        Database& database;
        bool open = true;
    };

private:
    void Open(const std::filesystem::path& file, const std::string& schema, int64_t version, Damage damage);
    /// If another program has replaced or deleted the file, saves the content in a new one, and logs its name or why
    /// that failed. Only for servers: a player's own file is complete after each commit.
    void SaveIfReplaced();
    void Close();
    sqlite3_stmt* Prepare(const char* sql);
    Rows Begin(sqlite3_stmt* statement);
    /// Binds text or bytes.
    static void Bind(sqlite3_stmt* statement, int position, std::string_view value);
    static void Bind(sqlite3_stmt* statement, int position, int64_t value);

    sqlite3* database = nullptr;
    /// True if players may replace the file by a copy while it is open.
    bool canBeReplaced = false;
    std::map<std::string_view, sqlite3_stmt*> statements;
};

}  // namespace Stratolance
