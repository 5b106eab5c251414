/*
 * Opens the link sockets of several games and checks which of them gets a link. Each game has its
 * own data folder, while the shared folder games lets SendToNewest find them all; the write time
 * of the socket file stands for the start of the game.
 */
#include "engine/net/LinkSocket.h"

#include <sys/wait.h>
#include <unistd.h>

#include <gtest/gtest.h>

#include "engine/world/World.h"

using namespace Engine;

namespace {

class LinkSocketTest : public testing::Test {
protected:
    std::filesystem::path Socket(const char* player) { return world.Options().data / player / "links.socket"; }
    /// Starts a game with a data folder of its own, `age` minutes ago.
    std::unique_ptr<LinkSocket> Play(const char* player, int age = 0) {
        auto links = std::make_unique<LinkSocket>(Socket(player), games);
        const auto now = std::filesystem::file_time_type::clock::now();
        // Set by hand, so the order doesn't depend on how fast the test runs.
        std::filesystem::last_write_time(Socket(player), now - std::chrono::minutes(age));
        return links;
    }

    World world;
    const std::filesystem::path games = world.Options().data / "running";
};

TEST_F(LinkSocketTest, ALinkReachesTheGameThatWasStartedLast) {
    EXPECT_FALSE(LinkSocket::SendToNewest(games, "first")) << "no game is running";
    // The newest game is neither the first nor the last one made, so the order of the calls can't
    // give the right answer.
    const auto ann = Play("ann", 2);
    auto ben = Play("ben", 1);
    const auto eve = Play("eve", 3);
    EXPECT_TRUE(LinkSocket::SendToNewest(games, "second"));
    EXPECT_EQ(ben->Receive(), "second");
    EXPECT_TRUE(LinkSocket::Send(Socket("ann"), "third"));
    EXPECT_EQ(ann->Receive(), "third");
    ben.reset();
    EXPECT_TRUE(LinkSocket::SendToNewest(games, "fourth"));
    EXPECT_EQ(ann->Receive(), "fourth");
    EXPECT_EQ(eve->Receive(), std::nullopt);
}

TEST_F(LinkSocketTest, GamesThatWereKilledGetNoLinks) {
    const auto ann = Play("ann", 1);
    for (int kill = 0; kill < 2; ++kill) {
        const pid_t game = fork();
        if (game == 0) {
            // Neither release() nor _exit runs the destructor, so the socket file stays behind as
            // after a kill. The second round starts over such a leftover.
            Play("ben").release();
            _exit(0);
        }
        ASSERT_EQ(waitpid(game, nullptr, 0), game);
        ASSERT_TRUE(std::filesystem::exists(Socket("ben")));
        EXPECT_TRUE(LinkSocket::SendToNewest(games, "link"));
        EXPECT_EQ(ann->Receive(), "link");
    }
    const std::filesystem::directory_iterator entries(games);
    EXPECT_EQ(std::distance(begin(entries), end(entries)), 2) << "one for each data folder";
}

}  // namespace
