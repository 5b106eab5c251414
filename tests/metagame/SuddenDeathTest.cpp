#include <csignal>
#include <cstdlib>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "data/economy/PurchasableData.h"
#include "engine/base/Files.h"
#include "metagame/PlayedGame.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "standins/metagame/ServerContent.h"
#include "support/LogLines.h"

// A killed process can't clean up. These tests run the server or the client in a separate process, which is this
// program with one of its disabled tests, and kill it while a player is buying.

using namespace Stratolance;

namespace {

constexpr const char* FolderVariable = "SUDDEN_DEATH_FOLDER";
constexpr const char* Missiles = "consumable.missile.missile_fast";

class OtherProcess {
public:
    OtherProcess(const std::string& test, const std::filesystem::path& folder) {
        setenv(FolderVariable, folder.c_str(), 1);
        // The process runs only this test, so the variables that split the tests between processes must not apply.
        unsetenv("GTEST_TOTAL_SHARDS");
        unsetenv("GTEST_SHARD_INDEX");
        std::string temporaryFolder = "TMPDIR=" + (folder / "temporary").string();
        const std::string filter = "--gtest_filter=SuddenDeath.DISABLED_" + test;
        const char* arguments[] = {"metagame_tests", filter.c_str(), "--gtest_also_run_disabled_tests", nullptr};
        std::vector<char*> variables{temporaryFolder.data()};
        for (char** one = environ; *one; ++one) variables.push_back(*one);
        variables.push_back(nullptr);
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
        const int error =
            posix_spawn(&process, "/proc/self/exe", &files, nullptr, const_cast<char**>(arguments), variables.data());
        posix_spawn_file_actions_destroy(&files);
        if (error != 0) throw std::runtime_error("The other process can't be started");
    }
    ~OtherProcess() { Kill(); }
    void Kill() {
        if (process == 0) return;
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
        process = 0;
    }

private:
    pid_t process = 0;
};

std::filesystem::path SharedFolder() {
    const char* folder = std::getenv(FolderVariable);
    if (!folder) throw std::runtime_error("This test only runs as a part of another test");
    return folder;
}

/// Waits until the other process has written its port to the file, and returns it.
uint16_t PortIn(Engine::World& world, const std::filesystem::path& file) {
    Support::RunUntil(world, [&] { return std::filesystem::exists(file); });
    const auto port = uint16_t(std::stoi(*Engine::ReadFile(file)));
    std::filesystem::remove(file);
    return port;
}

/// Returns the number of missile packs that the player buys: as many as they can afford, but at most 12, because the
/// server limits how many missiles a player can own.
int64_t CountPurchases(int64_t coins, int64_t price) {
    return std::min<int64_t>(coins / price, 12);
}

/// What a new player has before their first purchase, and the price of a missile pack.
struct Beginning {
    Engine::World world{{.content = "content"}};
    const Local::ServerContent content{""};
    const Product& pack = *content.configs.Purchasables().GetProductById(Missiles);
    const int64_t price = pack.price.soft, coins = content.newPlayer.player_soft_currency();
    const int64_t missiles =
        std::ranges::find(content.newPlayer.consumables(), "missile_fast_1", &protos::Consumable::item_id)->amount();

    /// Returns how many purchases the player has paid for. Checks that each one was delivered.
    int64_t CountPaid(const PlayedGame& game) const {
        const int64_t paid = (coins - game.caches.player->SoftCurrency()) / price;
        EXPECT_EQ(game.caches.player->SoftCurrency(), coins - price * paid);
        EXPECT_EQ(game.caches.consumables->GetAmount("missile_fast_1"),
                  missiles + pack.reward.consumables.at(0).amount * paid);
        return paid;
    }
    /// Returns the numbers of purchases after which the tests kill a process. Each number is a run of its own.
    std::vector<int64_t> Moments() const { return {0, 1, 4, CountPurchases(coins, price) - 1}; }
};

void BuyMissiles(PlayedGame& game) {
    const int64_t price = game.configs.Purchasables().GetProductById(Missiles)->price.soft;
    for (int64_t left = CountPurchases(game.caches.player->SoftCurrency(), price); left > 0; --left) {
        game.requestors.purchase->DirectPurchase(Missiles, game.Success(), game.failure);
    }
}

struct RealTimeWorld : Engine::World {
    explicit RealTimeWorld(std::filesystem::path data = {}) : World({.content = "content", .data = std::move(data)}) {
        Time().SetWallClock([] { return Engine::DateTime::SystemNow(); });
    }
};

}  // namespace

TEST(SuddenDeath, DISABLED_Server) {
    const std::filesystem::path folder = SharedFolder();
    const LocalServer server({.content = "content", .database = folder / "metagame.db"});
    Engine::ReplaceFile(folder / "port", std::to_string(server.Port()));
    for (;;) pause();
}

TEST(SuddenDeath, DISABLED_Client) {
    const std::filesystem::path folder = SharedFolder();
    RealTimeWorld player(folder);
    PlayedGame game(player, PortIn(player, folder / "port"));
    BuyMissiles(game);
    Support::RunUntil(player, [&] {
        Engine::ReplaceFile(folder / "bought", std::to_string(game.successes));
        return false;
    });
}

TEST(SuddenDeath, OfTheServerLosesNoPurchase) {
    const Beginning beginning;
    for (const int64_t bought : beginning.Moments()) {
        RealTimeWorld player;
        const std::filesystem::path folder = player.Options().data / "server", temporary = folder / "temporary";
        std::filesystem::create_directories(temporary);
        OtherProcess server("Server", folder);
        {
            PlayedGame game(player, PortIn(player, folder / "port"));
            BuyMissiles(game);
            Support::RunUntil(player, [&] { return game.successes >= bought; });
            server.Kill();
        }
        EXPECT_TRUE(std::filesystem::is_empty(temporary)) << "no temporary file may be left";
        const LocalServer restarted({.content = "content", .database = folder / "metagame.db"});
        PlayedGame game(player, restarted);
        EXPECT_GE(beginning.CountPaid(game), bought);
    }
}

TEST(SuddenDeath, OfTheClientLosesNoPurchase) {
    const Beginning beginning;
    const LocalServer server({.content = "content"});
    for (const int64_t bought : beginning.Moments()) {
        RealTimeWorld player;
        const std::filesystem::path folder = player.Options().data;
        Engine::ReplaceFile(folder / "port", std::to_string(server.Port()));
        OtherProcess client("Client", folder);
        Support::RunUntil(player, [&] {
            const auto count = Engine::ReadFile(folder / "bought");
            return count && std::stoi(*count) >= bought;
        });
        client.Kill();
        PlayedGame game(player, server);
        EXPECT_GE(beginning.CountPaid(game), bought);
    }
}
