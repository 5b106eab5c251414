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

/// The disk is full, another program keeps the file, or it is damaged.
struct DatabaseError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// One SQLite file. What is committed is there again after any end of the program. Everything throws DatabaseError.
class Database {
public:
    /// An empty path keeps everything in memory. A damaged file is put aside and begun anew; one of a newer version is
    /// refused. The schema runs every time: what is there already has to stay. Its version is raised with every change
    /// that older programs can't live with.
    Database(const std::filesystem::path& file, const std::string& schema, int64_t version = 1);
    /// How long it waits for another program that keeps the file. Usually for five seconds.
    void SetPatience(std::chrono::milliseconds value);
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

    /// In bytes. What was deleted leaves room for others.
    int64_t Size();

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
    void Open(const std::filesystem::path& file, const std::string& schema, int64_t version);
    void Close();
    sqlite3_stmt* Prepare(const char* sql);
    Rows Begin(sqlite3_stmt* statement);
    /// Bytes, which also are texts.
    static void Bind(sqlite3_stmt* statement, int position, std::string_view value);
    static void Bind(sqlite3_stmt* statement, int position, int64_t value);

    sqlite3* database = nullptr;
    std::map<std::string_view, sqlite3_stmt*> statements;
};

}  // namespace Stratolance
