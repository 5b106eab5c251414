#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace Stratolance {

/// One SQLite file. What is committed is there again after any end of the program. Everything throws
/// std::runtime_error.
class Database {
public:
    /// An empty path keeps everything in memory. The schema runs every time: what is there already has to stay.
    Database(const std::filesystem::path& file, const std::string& schema);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    /// What a statement gives, row by row:
    ///     for (auto rows = database.Run("SELECT id FROM clan WHERE score > ?", 5); rows.Next();) rows.Text(0);
    class Rows {
    public:
        ~Rows();
        Rows(const Rows&) = delete;
        Rows& operator=(const Rows&) = delete;

        bool Next();
        // Of the current row
        std::string Text(int column) const;
        int64_t Number(int column) const;

    private:
        friend class Database;
        Rows(sqlite3* database, sqlite3_stmt* statement) : database(database), statement(statement) {}
        sqlite3* database;
        sqlite3_stmt* statement;
    };

    /// With values for its question marks, in order. Statements that give no rows run at once.
    template <class... Values>
    Rows Run(const char* sql, const Values&... values) {
        sqlite3_stmt* statement = Prepare(sql);
        int position = 0;
        (Bind(statement, ++position, values), ...);
        return Begin(statement);
    }

    /// How many rows have been written since it was opened.
    int64_t Changes() const;

    /// Undoes everything since it was made, unless it was committed.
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
    sqlite3_stmt* Prepare(const char* sql);
    Rows Begin(sqlite3_stmt* statement);
    /// Bytes, which also are texts.
    static void Bind(sqlite3_stmt* statement, int position, std::string_view value);
    static void Bind(sqlite3_stmt* statement, int position, int64_t value);

    sqlite3* database = nullptr;
    std::map<std::string_view, sqlite3_stmt*> statements;
};

}  // namespace Stratolance
