#include "match/control/client/MatchControllerClient.h"
#include "match/control/records/MatchResult.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/economy/get_lootboxes.pb.h"
#include "screens/ScreenTest.h"
#include "screens/match/GameplayInitializer.h"

using namespace Stratolance;

using testing::ElementsAre;

namespace {

/// Ann is in a match.
class LocalMatchTest : public ScreenTest {
protected:
    LocalMatchTest() {
        // On this day, there is no Battle Rush, which would add experience.
        world.Time().SetWallClock([] { return Engine::DateTime(2024, 3, 1); });
        protos::AuthenticateResponse login;
        login.set_player_id("Ann");
        login.add_aircrafts()->set_aircraft_id("dart");
        login.mutable_aircrafts(0)->set_selected(true);
        caches.HookPlayerData(login);
        gameplay.Inject(wireframe, caches);
        gameplay.SetupLocalMatch("deathmatch", "desert", Match::MatchType::OnlineLocal, 1, false);
        Support::Await(world, gameplay.LoadMatchScene());
        Run(3);
        client.requests.clear();
    }
    GameplayInitializer gameplay{factory, configs, collections};
};

}  // namespace

TEST_F(LocalMatchTest, BonusesThatBeginAfterTheEndDontCount) {
    Match::MatchResult result;
    result.gameMode = "deathmatch";
    result.winners = {0};
    result.teams.resize(2);
    Match::PlayerEndMatchResult& own = result.teams[0].players.emplace_back();
    own.playerId = "Ann";
    own.score = 700;
    world.FindFirst<Match::MatchControllerClient>()->OnMatchEnded("deathmatch", result, 0);
    caches.player->UpdateRewardsMultiplier(2, Engine::TimeSpan::FromHours(1));
    client.Answer(protos::EndLocalMatchResponse());
    Run(3);
    EXPECT_EQ(caches.player->XP(), 700);
}

TEST_F(LocalMatchTest, CoinsFromAMatchServerAreCreditedAndBoxesAndItemsFetched) {
    world.FindFirst<Match::MatchControllerClient>()->OnExtraRewardsReceived(
        {{"currency", "soft", 50}, {"lootbox", "Gold", 1}});
    EXPECT_EQ(caches.player->SoftCurrency(), 50);
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.lootboxHandler.getLootboxes"));
    client.Answer(protos::GetLootboxesResponse());
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.consumableHandler.getConsumables"));
}
