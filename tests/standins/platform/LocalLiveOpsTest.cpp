#include "standins/platform/LocalLiveOps.h"

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "standins/platform/LocalServices.h"
#include "support/Await.h"

TEST(LocalLiveOpsTest, ServesWhatLiesInItsFolder) {
    Engine::World world;
    const std::filesystem::path data = world.Options().data, popup = data / "liveops" / "popups" / "summer";
    std::filesystem::create_directories(popup);
    Engine::ReplaceFile(popup / "page.html", "{{sun}}");
    Engine::ReplaceFile(popup / "sun.png", "picture");
    Engine::ReplaceFile(data / "liveops" / "secret", "secret");
    const Stratolance::LocalServices services(data / "services.json");
    const auto get = [&](const std::string& url) {
        const auto sent = Engine::WebRequest{.url = url}.Send();
        return Support::Await(world, sent).body;
    };
    const auto popups = [&](const std::string& id) {
        return Engine::ParseJson(get(services.Url() + "/api/v1/games/42/popups?ids=" + id))["popups"];
    };

    const Engine::Json summer = popups("summer").at(0);
    EXPECT_EQ(summer["html"], "{{sun}}");
    EXPECT_EQ(summer["images"][0]["templateKey"], "sun");
    EXPECT_EQ(get(summer["images"][0]["url"]), "picture");
    EXPECT_TRUE(popups("..").empty());
    EXPECT_EQ(get(services.Url() + "/liveops-pictures/../secret").find("secret"), std::string::npos);
    EXPECT_EQ(get(services.Url() + "/api/v1/tenants/t/rules"), "{}");

    Engine::ReplaceFile(popup / "sun.png", "another picture");
    EXPECT_NE(popups("summer").at(0)["hashHtml"], summer["hashHtml"]);
}
