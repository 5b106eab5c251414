/*
 * Defines the metagame server's tables and hands them, with their version, to the general database
 * class that opens the file. Accounts and clans are stored as encoded records, so a new field in
 * them needs no new column.
 */
#include "standins/metagame/Database.h"

namespace Stratolance::Local {
namespace {

/// Version of the tables. Raise it with every change that older programs can't handle.
constexpr int64_t Version = 1;

// IF NOT EXISTS lets the same text run on a database that already has the tables, but it doesn't
// alter them: a column added here wouldn't appear in an existing table. The index "ranking" has
// the order that Boards::Places sorts by, and "said" the one of ChatGuests::Recall, so neither has
// to sort all rows.
constexpr const char* Schema = R"(
CREATE TABLE IF NOT EXISTS account(id TEXT PRIMARY KEY, token BLOB, record BLOB NOT NULL) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS neighbour ON account(token) WHERE token IS NULL;
CREATE TABLE IF NOT EXISTS device(player TEXT, token TEXT, PRIMARY KEY(player, token)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS identity(provider TEXT, user TEXT, secret TEXT, player TEXT, PRIMARY KEY(provider, user))
    WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS clan(id TEXT PRIMARY KEY, record BLOB NOT NULL) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS chat(number INTEGER PRIMARY KEY, room TEXT, at INTEGER, payload TEXT);
CREATE INDEX IF NOT EXISTS said ON chat(room, number);
CREATE TABLE IF NOT EXISTS purchase(id TEXT PRIMARY KEY, player TEXT, sku TEXT, claimed INTEGER) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS unclaimed ON purchase(player) WHERE claimed = 0;
CREATE TABLE IF NOT EXISTS sold(purchase TEXT PRIMARY KEY, product BLOB NOT NULL) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS reply(player TEXT, key TEXT, body BLOB NOT NULL, at INTEGER, PRIMARY KEY(player, key))
    WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS answered ON reply(at);
CREATE TABLE IF NOT EXISTS played(number INTEGER PRIMARY KEY, player TEXT, played BLOB NOT NULL);
CREATE INDEX IF NOT EXISTS played_by ON played(player, number);
CREATE TABLE IF NOT EXISTS score(board TEXT, id TEXT, value INTEGER, PRIMARY KEY(board, id)) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS ranking ON score(board, value DESC, id);
)";

}  // namespace

// The base class has the same name. Without its namespace, the initializer would mean this class
// and delegate to its own constructors.
Database::Database(const std::filesystem::path& file, Damage damage)
    : Stratolance::Database(file, Schema, Version, damage) {}

}  // namespace Stratolance::Local
