#include "standins/metagame/Database.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

using Stratolance::Local::Database;

/// A player who clicks twice starts two games on one folder.
TEST(Database, OpensInSeveralGamesAtOnce) {
    std::string name = (std::filesystem::temp_directory_path() / "accounts-XXXXXX").string();
    const std::filesystem::path folder = mkdtemp(name.data());
    std::atomic<int> failures = 0, written = 0;
    for (int round = 0; round < 30; ++round) {
        const auto file = folder / (std::to_string(round) + ".sqlite");
        std::vector<std::jthread> games;
        for (int game = 0; game < 4; ++game) {
            games.emplace_back([&, game] {
                try {
                    Database database(file);
                    Database::Transaction transaction(database);
                    database.Run("INSERT INTO device VALUES(?, ?)", std::to_string(game), "token");
                    transaction.Commit();
                    ++written;
                } catch (const std::exception& error) {
                    if (failures++ == 0) ADD_FAILURE() << error.what();
                }
            });
        }
    }
    EXPECT_EQ(written, 120);
    std::filesystem::remove_all(folder);
}
