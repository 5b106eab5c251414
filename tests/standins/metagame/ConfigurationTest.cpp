#include <gmock/gmock.h>

#include "data/aircraft/AircraftData.h"
#include "standins/metagame/ServerContent.h"
#include "standins/metagame/Support.h"
#include "support/ChangedContent.h"

namespace Stratolance::Local {
namespace {

TEST(ServerContent, LogsWhatTheConfigurationLacks) {
    Support::ChangedContent content;
    Engine::World world({.content = content.folder});
    Support::LogLines& log = Support::LogLines::Of(world);
    ServerContent whole("");
    EXPECT_THAT(log.Take(), testing::IsEmpty());

    content.ChangeSections([](Engine::Json& sections) {
        sections.erase("Missile");
        if (sections.contains("Clouds")) sections["Clouds"] = Engine::Json::object();
        if (sections.contains("Lootbox")) sections["Lootbox"].erase("Qualities");
    });
    ServerContent changed("");
    EXPECT_THAT(log.Take(), testing::Contains(testing::EndsWith("lacks Missile, Lootbox.Qualities, Clouds")));
}

TEST_F(MetagameTest, APlayerWhoseAircraftWasRemovedGetsAnother) {
    Client client = NewPlayer();
    metagame->Change([](Request& request) {
        std::vector<std::string> ids;
        for (auto rows = request.database.Run("SELECT id FROM account"); rows.Next();) ids.push_back(rows.Text(0));
        for (const std::string& id : ids) {
            for (auto& aircraft : *request.Find(id)->player.mutable_aircrafts()) aircraft.set_aircraft_id("balloon");
        }
    });
    now += Day;  // so that the simulated players are updated too
    const auto player = client.LogIn();
    ASSERT_EQ(player.aircrafts_size(), 1);
    EXPECT_TRUE(metagame->Content().configs.Aircrafts().GetAircraftById(player.aircrafts(0).aircraft_id()));
    EXPECT_TRUE(player.aircrafts(0).selected());
    metagame->Change([&](Request& request) {
        EXPECT_TRUE(request.Find(client.playerId)->FindAircraft("balloon")) << "it stays in the account";
    });
}

}  // namespace
}  // namespace Stratolance::Local
