/*
 * Checks the record of a finished match and the rewards that are sent to a player after it.
 * MatchResult is converted to a protobuf message and to a packet and back, compared with a packet
 * written by hand, read from damaged data, and asked for ranks, winners and kills. The rewards
 * travel over a local network connection: Connection joins a server and a client, and Received
 * turns what arrives into text, so that a test can compare content and order at once.
 */
#include <gtest/gtest.h>

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "match/control/records/MatchResult.h"
#include "match/control/records/MatchRewards.h"
#include "match/net/Client.h"
#include "match/net/Router.h"
#include "match/net/Server.h"
#include "match/net/Values.h"
#include "protocol/Message.h"
#include "protocol/account_match/end_match.pb.h"
#include "support/Await.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using SchemeSerialization::SchemeReader;
using SchemeSerialization::SchemeWriter;

namespace {

// Only the id and the times of the kills are set. The other fields keep their defaults.
PlayerEndMatchResult Player(const std::string& id, std::vector<int32_t> killTimes = {}) {
    PlayerEndMatchResult player;
    player.playerId = id;
    for (int32_t time : killTimes) player.killLog.emplace_back().time = time;
    return player;
}

/// Returns a result with two teams of three players, sorted as by a match server.
MatchResult TeamMatch() {
    MatchResult result;
    result.teams.resize(2);
    result.teams[0].players = {Player("a1"), Player("a2", {9000, 100}), Player("a3")};
    result.teams[1].players = {Player("b1", {5000}), Player("b2", {5000}), Player("b3")};
    result.teams[1].players[2].isBot = true;
    // The entries are indexes into teams, counted from zero, and so are those in winners: 1 is the
    // second team, which is Team::TeamId2.
    result.teamResultSorted = {0, 0, 1, 0, 1, 1};
    result.winners = {1};
    return result;
}

/// Returns a message in which every field has a value of its own, so that mixed-up fields are noticed.
protos::EndMatchArgs FullMessage() {
    protos::EndMatchArgs message;
    // Some values try more than mixed-up fields: xp is greater than 32 bits can hold, one position
    // has a single coordinate, a name isn't plain ASCII, and the second team has no fields at all.
    const bool parsed = Protocol::FromJson(R"({
        "winners": [0, 1], "gameMode": "payload", "endedAt": "1700000001", "duration": 187, "map": "desert",
        "teamResultSorted": [1, 0],
        "teams": [{"finalMatchScore": 3, "players": [{
            "playerId": "p-1", "aircraftTier": 2, "kills": 3, "deaths": 4, "objectives": 5, "targets": 6, "assists": 7,
            "totalEvades": 8, "consumablesUsed": {"flare_1": 9, "chaff_1": 10}, "score": 11, "consumedEnergy": true,
            "killLog": [{"time": 12, "target": "p-2", "damageSourceType": "Missile",
                         "damageSourceDetails": "missile_2", "position": [1.5, -2.5, 1e9]}],
            "objectiveLog": [{"time": 13, "targetType": "ship", "damageSourceType": "MachineGun",
                              "damageSourceDetails": "x", "position": [3]}],
            "evadesWithCountermeasure": 14, "validMatch": true,
            "loadOut": {"enhancements": ["e1", "e2"], "countermeasures": ["c"], "missiles": ["m"], "decals": ["d"],
                        "paintJob": "red", "aircraft": "dart"},
            "displayInfo": {"name": "Zoë", "clanBadge": "ABC", "clanId": "42", "hasDivAduzPass": true, "flagId": "nl",
                            "xp": "5000000000"},
            "maxStreak": 15, "revangeKill": 16, "killByMissiles": {"missile_2": 17}, "wonWithCondition": {"d": 18},
            "playedMatchWithCondition": {"": 19}, "isTrial": true, "trialIndex": 20}]}, {}]})",
                                           message);
    EXPECT_TRUE(parsed);
    return message;
}

}  // namespace

TEST(MatchResult, KeepsEveryFieldInMessagesAndPackets) {
    const protos::EndMatchArgs message = FullMessage();
    const MatchResult result(message);
    // Comparing whole messages also covers fields that are added to the JSON later. On failure,
    // the converted result is printed.
    EXPECT_TRUE(Protocol::Equal(result.ToProto(), message)) << Protocol::ToText(result.ToProto());

    SchemeWriter writer;
    writer.Write(result);
    SchemeReader reader(writer.Bytes());
    EXPECT_TRUE(Protocol::Equal(reader.Read<MatchResult>().ToProto(), message));
    // The reader must use exactly the bytes that were written. If some were left over, whatever
    // follows in the same packet would be misread.
    EXPECT_EQ(reader.Remaining(), 0u);
}

// The expected bytes are written by hand, because a round trip can't notice a change that the
// writer and the reader share. Nearly all fields stay at their defaults, so most of the packet is
// zeros.
TEST(MatchResult, MatchesTheWireFormatOfOtherVersions) {
    MatchResult result;
    result.gameMode = "x";
    result.teams.resize(1);
    result.teams[0].players = {Player("1"), Player("2")};
    for (auto& player : result.teams[0].players) player.isBot = player.isTrial = true;
    result.teams[0].players[1].displayInfo.hasDivAduzPass = true;
    result.teams[0].players[1].displayInfo.flagId = "nl";

    SchemeWriter expected;
    auto zeros = [&](int count) {
        while (count-- > 0) expected.Write(uint8_t(0));
    };
    auto text = [&](std::string_view value) { expected.Write(value); };
    // Flags are packed eight to a byte, and a byte stands where its first flag is written. A
    // player therefore has a byte after the id, a later one, or neither, and 0 here means that no
    // byte starts at that place.
    auto player = [&](std::string_view id, int flags, int laterFlags, std::string_view flagId) {
        text(id);
        if (flags) expected.Write(uint8_t(flags));
        zeros(7 * 4 + 4 + 4 + 2 + 4);  // Counts, maps, score, logs and evades.
        zeros(4 + 2 + 3);              // Loadout and names.
        if (laterFlags) expected.Write(uint8_t(laterFlags));
        text(flagId);
        zeros(8 + 4 + 4 + 4);
    };
    zeros(1);
    text("x");
    zeros(8 + 4);
    // This is the number of teams, and the 2 below is the number of players. Both are small enough
    // to take one byte.
    expected.Write(uint8_t(1));
    zeros(4);
    expected.Write(uint8_t(2));
    player("1", 0b0011'0001, 0, "");  // These flags also contain the first three of the second player.
    // Each player has five flags, so this player's first three are bits 5 to 7 of the byte above,
    // where bit 5 is isBot. The other two, hasDivAduzPass and isTrial, begin a new byte, which is
    // 0b11 as both are set.
    player("2", 0, 0b11, "nl");
    zeros(2);

    SchemeWriter writer;
    writer.Write(result);
    EXPECT_EQ(writer.ToBinary(), expected.ToBinary())
        << "games of the last version would misread this: raise the second number of AppVersion in "
           "content/BuildInfo.txt, then adapt the test";
}

TEST(MatchResult, RefusesCountsThatExceedTheData) {
    SchemeWriter writer;
    writer.Write(TeamMatch());
    const std::string whole = writer.ToBinary();
    // The data is cut at each possible length, from nothing to one byte less than the whole. Each
    // time, reading must end with a SchemeError and not with a partly filled result.
    for (size_t length = 0; length < whole.size(); ++length) {
        SchemeReader reader(std::string_view(whole).substr(0, length));
        EXPECT_THROW(reader.Read<MatchResult>(), SchemeSerialization::SchemeError) << length;
    }
    SchemeWriter tooMany;
    // The packet consists of this count alone, so it promises elements for which there is no data.
    tooMany.WriteCompressedUnsigned(16001);
    SchemeReader reader(tooMany.Bytes());
    EXPECT_THROW(reader.Read<MatchResult>(), SchemeSerialization::SchemeError);
}

TEST(MatchResult, RanksPlayers) {
    const MatchResult result = TeamMatch();
    // Each entry of teamResultSorted adds its whole team, so six entries with three players each
    // make 18. The first two entries are both team 0 and fill places 1 to 6, which puts b1 in
    // place 7. Three of the entries are the second team, hence the 9 below.
    EXPECT_EQ(result.GetRankedPlayers().size(), 18u);
    EXPECT_EQ(result.GetPlayerPosition("b1"), 7);
    EXPECT_EQ(result.GetPlayerPositionInTeam("b3"), 3);
    EXPECT_EQ(result.GetRankedPlayersOfTeam(Team::TeamId2).size(), 9u);
    EXPECT_EQ(result.GetPlayerTeam("b1"), Team::TeamId2);
    EXPECT_TRUE(result.IsPlayerWinner("b1"));
    EXPECT_FALSE(result.IsPlayerWinner("a1"));
    // The 100 in a2's log doesn't count, because it comes after 9000. Then b1 and b2 are equal
    // with 5000, and the one listed first is returned.
    EXPECT_EQ(result.GetFirstKillPlayer().playerId, "b1");
    EXPECT_EQ(result.GetNumberOfBotsPerTeam(), (std::vector{0, 1}));
    EXPECT_EQ(result.GetPlayerResultById("a2")->killLog.size(), 2u);
    // No team and a team that this match lacks are both refused with an exception, unlike unknown
    // players, for whom the queries return a neutral value.
    EXPECT_THROW(result.GetTeamResult(Team::None), std::out_of_range);
    EXPECT_THROW(result.GetTeamResult(Team::TeamId3), std::out_of_range);
}

TEST(MatchResult, HandlesUnknownPlayers) {
    MatchResult result = TeamMatch();
    result.winners = {0, -1};  // The second winning team doesn't exist.
    // There are only two teams, so 7 is out of range. Searching for an unknown player goes past
    // this entry and must not fail on it.
    result.teamResultSorted.push_back(7);
    EXPECT_EQ(result.GetPlayerTeam("x"), Team::None);
    EXPECT_EQ(result.GetPlayerPosition("x"), -1);
    EXPECT_EQ(result.GetPlayerPositionInTeam("x"), -1);
    // The player has no team, and winners contains an entry that is no team either. The two must
    // not be taken for a match.
    EXPECT_FALSE(result.IsPlayerWinner("x"));
    EXPECT_FALSE(result.GetPlayerResultById("x"));
    // Without any kill, a default player with an empty id is returned.
    EXPECT_EQ(MatchResult().GetFirstKillPlayer().playerId, "");
}

namespace {

/// A match server and one player's game.
struct Connection {
    // Members are initialized in the order of their declaration. The world has to come first, as
    // the entities are created in it, and each entity has to come before the reference to its
    // component.
    Engine::World world{{.realTime = true}};
    Engine::Entity& serverSide = Engine::Entity::Create("Server");
    Server& server = serverSide.Add<Server>();
    Engine::Entity& phoneSide =
        Engine::MakeEntity({{"components", {{{"type", "Client"}}, {{"type", "Router"}, {"transport", ""}}}}},
                           world.GetScenes().Active(), nullptr, "test");
    Router& router = *phoneSide.Get<Router>();
    Peer player;

    Connection() {
        // With port 0, the system picks a free port, so tests can run side by side. The client
        // asks the server for the real one below.
        server.SetPort(0);
        server.Initialize(Engine::ThreadPriority::Normal, 1);
        // The subscription ends with the constructor, which is late enough because the constructor
        // waits until the player is known.
        auto subscription = server.OnPeerConnected.Subscribe([&](const auto& peer) { player = Peer(peer); });
        auto& client = *phoneSide.Get<Client>();
        client.Initialize(0, Engine::ThreadPriority::Normal);
        Support::Await(world, client.Connect("127.0.0.1", server.Port()));
        // The client can finish connecting before the server has reported the new peer, so both
        // are awaited. Afterwards, player can be used for sending.
        Support::RunUntil(world, [&] { return player.Connection() != nullptr; });
    }
};

/// Sends a player their earnings. Returns what their game received, in order.
std::vector<std::string> Received(const std::vector<const char*>& earnings) {
    Connection connection;
    // The handlers keep a reference to this list, so it is declared before routes and outlives
    // them.
    std::vector<std::string> received;
    Engine::Subscriptions routes;
    // The unnamed parameter only tells the compiler the type of the message, so its value is
    // ignored. The handler runs after this call has returned and therefore has its own copy of
    // describe.
    auto expect = [&]<class T>(const char* route, T, auto describe) {
        routes +=
            connection.router.RegisterRoute<T>(route, [&received, route, describe](const Peer&, int, const T& value) {
                received.push_back(std::string(route) + " " + describe(value));
            });
    };
    expect("giveMatchSoftCurrency", MatchSoftCurrencyEarnings(), [](auto& earned) {
        return fmt::format("{} {} {} {} {} {} {} {} {} cap {} {} {} {}", earned.base, earned.leagueBonus,
                           earned.clanBonus, earned.divAduzBonus, earned.rewardsMultiplier,
                           earned.battleRushSoftCurrencyMultiplier, earned.totalSoftCurrencyBeforeMultipliers,
                           earned.totalSoftCurrencyAfterMultipliers, earned.finalEarnedSoftCurrency,
                           earned.capData.enabled, earned.capData.multiplier, earned.capData.periodEndUTC,
                           earned.capData.isInCap);
    });
    expect("giveLootbox", GiveLootboxArgs(), [](auto& box) { return box.id + " " + box.quality; });
    expect("setEnergy", SetEnergyArgs(), [](auto& energy) {
        return fmt::format("{} {} {}", energy.charges, energy.freeRechargeStartedAtUnix,
                           energy.unlimitedEnergyUntilUnix);
    });
    expect("giveStratoCupScore", Int(), [](auto& points) { return std::to_string(points); });
    expect("giveBattlePassStatus", BattlePassStatus(), [](auto& status) {
        return fmt::format("{} {} {}", status.battlePassPoints.size(), status.GetTotalEarnedExperience(),
                           status.GetTotalMissionProgress());
    });
    expect("giveExtraRewards", SimpleRewardListArgs(), [](auto& list) {
        std::string text;
        for (auto& reward : list.rewards) text += fmt::format("{}/{}/{};", reward.type, reward.category, reward.amount);
        return text;
    });
    // This event is sent after the rewards, so once it arrives, they have arrived too. That also
    // shows that a reward was not sent, without waiting for some arbitrary time.
    bool ended = false;
    routes += connection.router.RegisterRoute("end", [&](const Peer&, int) { ended = true; });

    for (const char* json : earnings) {
        protos::EndMatchResponseItem earned;
        EXPECT_TRUE(Protocol::FromJson(json, earned)) << json;
        // All items go to the same player, so the returned list covers them together.
        GiveMatchRewards(connection.player, earned);
    }
    connection.player.SendEvent("end");
    Support::RunUntil(connection.world, [&] { return ended; });
    return received;
}

}  // namespace

// The expected order is that of the sending code. In the status "2 4 5", there are two entries
// with points, even though one is 0, the points add up to 0 + 4 and the mission progress to 2 + 3.
// A negative cup score is sent like a positive one, and a reward without a category leaves a gap,
// as in "soft//5".
TEST(MatchRewards, ArriveInOrder) {
    EXPECT_EQ(Received({R"({
        "matchSoftCurrencyEarnings": {"base": 1, "leagueBonus": 2, "clanBonus": 3, "divAduzBonus": 4,
            "rewardsMultiplier": 5.5, "battleRushSoftCurrencyMultiplier": 6.5, "totalSoftCurrencyBeforeMultipliers": 7,
            "totalSoftCurrencyAfterMultipliers": 8, "finalEarnedSoftCurrency": 9,
            "matchSoftCurrencyCapData": {"multiplier": 0.5, "periodEndUTC": 10, "isInCap": true, "enabled": true}},
        "lootbox": {"lootboxId": "box", "quality": "gold"},
        "energy": {"Charges": 3, "FreeRechargeStartedAtUnix": "5000000000", "UnlimitedEnergyUntilUnix": 2},
        "stratoCupDeltaPoints": -3,
        "battlePassDeltaPoints": {"1": 0, "2": 4},
        "battlePassMissions": {"1": {"missions": {"1": 2, "2": 3}}, "2": {}},
        "extraRewards": {"RewardList": [{"type": "soft", "amount": 5}, {"type": "item", "category": "x", "amount": 1}]}
        })"}),
              (std::vector<std::string>{"giveMatchSoftCurrency 1 2 3 4 5.5 6.5 7 8 9 cap true 0.5 10 true",
                                        "giveLootbox box gold", "setEnergy 3 5000000000 2", "giveStratoCupScore -3",
                                        "giveBattlePassStatus 2 4 5", "giveExtraRewards soft//5;item/x/1;"}));
}

// As a float, 1.1 is about 1.10000002, so 100 points give about 110.000002, and simply rounding
// that up would make 111. A real fraction still counts: 33 times 1.5 is 49.5 and becomes 50.
TEST(MatchRewards, ExperienceIsRoundedUp) {
    EXPECT_EQ(ExperienceOf(100, 1.1), 110) << "the float 1.1 is slightly greater than 1.1, which must not add a point";
    EXPECT_EQ(ExperienceOf(33, 1.5), 50);
    EXPECT_EQ(ExperienceOf(0, 2), 0);
}

// The first two items send nothing: a lootbox needs an id, not just a quality, and points or
// progress that are all zero are left out. The third item has currency earnings with only a base,
// which are sent with zeros for the rest, so the list has exactly one entry.
TEST(MatchRewards, EmptyOnesAreNotSent) {
    EXPECT_EQ(Received({"{}", R"({"lootbox": {"quality": "gold"}, "stratoCupDeltaPoints": 0, "extraRewards": {},
                                  "battlePassDeltaPoints": {"1": 0}, "battlePassMissions": {"1": {"missions": {"1": 0}}}})",
                        R"({"matchSoftCurrencyEarnings": {"base": 1}})"}),
              std::vector<std::string>{"giveMatchSoftCurrency 1 0 0 0 0 0 0 0 0 cap false 0 0 false"});
}
