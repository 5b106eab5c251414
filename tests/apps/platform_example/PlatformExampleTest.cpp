#include <cstdlib>
#include <future>

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"

using testing::HasSubstr;

TEST(PlatformExample, PlaysARoundAgainstTheLocalServices) {
    Engine::World world;
    const std::filesystem::path& folder = world.Options().data;
    const auto write = [&](const char* name, const std::string& text) {
        std::filesystem::create_directories((folder / name).parent_path());
        Engine::ReplaceFile(folder / name, text);
    };
    write("store.json", R"({"billingKey": "test:key"})");
    // The program has to print these 30 points, which shows that it read them from the service.
    write("configuration/scopes/client-config.json", R"({"points": 30})");
    const Stratolance::LocalServices services(folder / "services.json");

    const std::string url = services.Url();
    Engine::Json settings{{"projectId", "puzzle"}};
    for (const char* service :
         {"AuthenticationHost", "AnalyticsHost", "ConfigurationHost", "LeaderboardsHost", "StoreHost", "WalletHost"}) {
        // One local server answers for all six services, so they get the same address.
        settings[service] = url;
    }
    write("puzzle/settings/PlatformServices.json", Engine::JsonText(settings));
    // The key must be the one in store.json above.
    write("puzzle/settings/LocalBillingData.json", Engine::JsonText({{"serverUrl", url}, {"serverKey", "test:key"}}));

    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "platform_example";
    const std::string command =
        "XDG_DATA_HOME=" + folder.string() + " \"" + program.string() + "\" > " + (folder / "output").string();
    // std::system blocks until the program ends, so it gets a thread of its own while this one
    // runs the world.
    auto running = std::async(std::launch::async, [&] { return std::system(command.c_str()); });
    // Waiting for zero seconds only asks whether the program has ended, without holding up the
    // world.
    Support::RunUntil(world, [&] { return running.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    EXPECT_EQ(running.get(), 0);
    EXPECT_EQ(Engine::ReadFile(folder / "output"), "Signed in\nA puzzle brings 30 points\nRank 1\nBought 50 gems\n");
    // If no events were written, the empty text fails the check with a readable message.
    EXPECT_THAT(Engine::ReadFile(folder / "events.txt").value_or(""), HasSubstr(R"("event":"PuzzleSolved")"));
}
