#include <cstdlib>

#include <gtest/gtest.h>

#include "engine/world/World.h"

/// Scripts pass an empty name if their variable isn't set. Without a key, the server gives everything away.
TEST(MetagameServer, DoesNotStartWithAnEmptyNameForThePurchaseKey) {
    const Engine::World world;
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "metagame_server";
    const std::string command = "XDG_DATA_HOME=" + world.Options().data.string() + " timeout 20 " + program.string();
    const std::string ports = " --port 0 --chat-port 0 --history-port 0 --help-port 0 --purchase-port 0";
    const int status = std::system((command + ports + " --purchase-key '' 2>/dev/null").c_str());
    EXPECT_EQ(WEXITSTATUS(status), 2);
}
