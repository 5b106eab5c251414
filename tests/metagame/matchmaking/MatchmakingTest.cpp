/*
 * Checks how matches are requested, cancelled, reported and remembered, and how the region for
 * them is chosen. Online searches and matches on the device use different requestors but send the
 * same kind of arguments, and a found match arrives later as a push rather than in the answer. The
 * game mode lives in a cache that both the login and the party write to, so the order of these
 * writes matters. The region comes from measured answers unless the server lets the player's own
 * choice count.
 */
#include "core/preferences/Settings.h"
#include "engine/net/UdpSocket.h"
#include "metagame/Support.h"
#include "metagame/matchmaking/MatchmakingRegion.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/player/MetagameTogglesCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/end_match.pb.h"
#include "protocol/account_match/feature_toggles.pb.h"
#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/ips_per_region.pb.h"
#include "protocol/account_match/match_found.pb.h"
#include "protocol/social/party.pb.h"
#include "support/Await.h"

using namespace Stratolance;
using testing::ElementsAre;

using MatchmakingTest = MetagameTest;

TEST_F(MatchmakingTest, ReportsTheMatchThatWasRequested) {
    std::string host;
    // The subscription comes before the search, so that the push cannot be missed.
    auto found = requestors.matchmaking->OnMatchFound.Subscribe([&](auto& push) { host = push.host(); });
    requestors.matchmaking->FindMatch("eu", "payload", {}, success, failure);
    // The test passes no equipment: the requestor adds the player's countermeasures itself.
    EXPECT_THAT(client.Argument<protos::FindMatchArgs>().countermeasures(), ElementsAre("flare_1"));
    // An online search has no trial and says so with -1, since 0 is an index that a local match
    // can send.
    EXPECT_EQ(client.Argument<protos::FindMatchArgs>().trial_index(), -1);
    // This only confirms that the search has begun. The host comes with the push below.
    Answer(protos::Response());
    protos::MatchFoundPush push;
    push.set_host("10.0.0.1");
    client.Push("client.matchmakingHandler.matchFound", push);
    EXPECT_EQ(host, "10.0.0.1");
}

TEST_F(MatchmakingTest, AServerMayRefuseACancelledSearch) {
    requestors.matchmaking->FindMatch("eu", "payload", {}, success, failure);
    requestHandler.StopRequests();  // the connection is lost before the server answers
    // Forgets what was sent before the connection was lost, so that the checks below see only what
    // goes out after it is back.
    client.requests.clear();
    requestors.matchmaking->CancelMatch();
    requestHandler.ResumeRequests();
    // The unanswered search is still in line after the reconnect, but the cancellation has emptied
    // it, so a server has reason to refuse it.
    EXPECT_EQ(client.Argument<protos::FindMatchArgs>().game_mode(), "");
    client.Refuse("QV-400");
    RunFrame();
    EXPECT_EQ(app.restarts, 0);
    // The player gave the search up, so its refusal neither reaches the failure callback nor
    // restarts the game. The cancel request is what remains to be sent.
    EXPECT_THAT(failures, testing::IsEmpty());
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.matchmakingHandler.cancelMatchmaking"));
}

TEST_F(MatchmakingTest, RequestsAMatchOnThisDevice) {
    requestors.localMatch->FindLocalMatch("skirmish", 3, success, failure);
    const auto args = client.Argument<protos::FindMatchArgs>();
    EXPECT_EQ(args.game_mode(), "skirmish");
    EXPECT_EQ(args.trial_index(), 3);
    EXPECT_FALSE(args.has_trial_index());
    EXPECT_THAT(args.countermeasures(), ElementsAre("flare_1"));
    Answer(protos::Response());
    // This variant takes no trial index, and the request then reads as 0.
    requestors.matchmaking->FindLocalMatch("payload", success, failure);
    EXPECT_EQ(client.Argument<protos::FindMatchArgs>().trial_index(), 0);
}

TEST_F(MatchmakingTest, ResendsThePlayersOwnResultAfterALostConnection) {
    // Loses the result of a match between the sending and the answer, then returns the routes that
    // are requested when earlier results are sent again.
    const auto resend = [this](const std::string& playerId) {
        protos::EndMatchArgs result;
        result.add_teams()->add_players()->set_player_id(playerId);
        requestors.localMatch->EndLocalMatch(result, {}, {});
        client.Refuse("QNZ-LIB-CON");
        RunFrame();
        // The lost request is not repeated by itself. It waits for EndEarlierMatch.
        EXPECT_THAT(client.Routes(), ElementsAre());
        requestors.localMatch->EndEarlierMatch({});
        return client.Routes();
    };
    EXPECT_THAT(resend("another player"), ElementsAre()) << "only they are paid for it";
    EXPECT_THAT(resend(caches.player->PlayerId()), ElementsAre("metagame.localMatchHandler.endLocalMatch"));
}

TEST_F(MatchmakingTest, RemembersTheGameMode) {
    MetagameMatchParamsCache& params = *caches.matchParams;
    // Without a restored mode the mode is invalid, yet the environment still has a usable key.
    params.Restore(false);
    EXPECT_FALSE(params.GameMode().IsValid());
    EXPECT_EQ(params.EnvironmentKey(), "archipelago");
    params.Restore(true);
    EXPECT_EQ(params.GameMode(), GameMode::Online("payload"));

    protos::Party party;
    // Keys are compared with their case, so "Skirmish" is no known mode and the current one stays.
    party.set_game_mode("Skirmish");
    params.UpdateCache(party);
    EXPECT_EQ(params.GameMode().key, "payload");
    party.set_game_mode("skirmish");
    params.UpdateCache(party);
    EXPECT_EQ(params.GameMode(), GameMode::Online("skirmish"));
    // Restoring fills in a mode only where none is set. Otherwise the login's answer would undo
    // what the party has just chosen.
    params.Restore(true);
    EXPECT_EQ(params.GameMode(), GameMode::Online("skirmish")) << "the party may arrive before the login's answer";
    // The team is part of a practice mode's identity, so equal keys alone do not make two modes
    // equal.
    EXPECT_NE(GameMode::Practice("payload", Team::Attacker), GameMode::Practice("payload", Team::Defender));
}

TEST_F(MatchmakingTest, ChoosesTheRegionWithTheFastestAnswers) {
    protos::GetIPsPerRegionResponse reply;
    protos::IPList here;
    here.add_ips("127.0.0.1");
    // A region without addresses cannot be measured and must not win, which leaves "eu".
    Protocol::Set(*reply.mutable_ips_per_region(), std::string("ap"), protos::IPList());
    Protocol::Set(*reply.mutable_ips_per_region(), std::string("eu"), here);
    requestors.matchmakingRegion->FindClosestRegion();
    // A second call while the first still waits does no harm: the one answer below is enough.
    requestors.matchmakingRegion->FindClosestRegion();
    // Until there is a result, "na" serves as the region.
    EXPECT_EQ(requestors.matchmakingRegion->GetCurrentRegionName(), "na");
    Answer(reply);
    // The measuring goes on over several frames after the answer, so the test has to wait for its
    // result.
    Support::RunUntil(world, [&] { return requestors.matchmakingRegion->GetCurrentRegionName() == "eu"; });

    // The player's own choice counts if the server offers that region.
    Settings::GameplayRegion = GameplayRegion::SouthAmerica;
    protos::FeatureToggles toggles;
    toggles.set_region_selection_enabled(true);
    caches.featureToggles->UpdateCache(toggles);
    // Permission to choose is not enough. While the server lists no regions, the measured one
    // remains.
    EXPECT_EQ(requestors.matchmakingRegion->GetCurrentRegionName(), "eu");
    toggles.add_regions_available("sa");
    caches.featureToggles->UpdateCache(toggles);
    EXPECT_EQ(requestors.matchmakingRegion->GetCurrentRegionName(), "sa");
}
