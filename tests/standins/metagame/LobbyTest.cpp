/*
 * Plays through matchmaking on the account server without a real match server. The lobby's
 * openRoom, closeRoom and leaveRoom callbacks record what it wants from a match server, and
 * AnswerRoom hands in the requests that a room would send back. A search waits while somebody else
 * could still join it, and otherwise ends in a match against bots. What the players are told
 * collects in pushes, where LastPush looks it up. Time moves when a test raises now, and Update
 * then does what has fallen due. LogIn doubles as the way to read the current state of an account.
 */
#include <functional>

#include "protocol/account_match/consume_energy.pb.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/match_found.pb.h"
#include "protocol/account_match/match_history.pb.h"
#include "protocol/social/create_party.pb.h"
#include "protocol/social/set_ready_data.pb.h"
#include "standins/metagame/MatchSupport.h"

namespace Stratolance::Local {
namespace {

// Adds nothing to its base and just gives these tests a suite name of their own.
struct LobbyTest : MatchTestBase {};

// The first search waits, the second one meets it, and openRoom is called with an invitation for
// each of the two. From then on the test plays the room: it asks for the match, takes the energy
// and reports the result.
TEST_F(LobbyTest, TwoPlayersMeetInOneMatch) {
    std::string matchId;
    Lobby::Invitations invitations;
    metagame->lobby.openRoom = [&](const std::string& id, const Lobby::Invitations& invited) {
        matchId = id;
        invitations = invited;
        return 4711;
    };
    Client other = NewPlayer();
    protos::FindMatchArgs args;
    args.set_game_mode("skirmish");
    client.Ask<protos::Response>("matchmakingHandler.findMatch", args);
    // This must be checked before the other player searches. Later the push would no longer show
    // that a lone search was told to wait.
    EXPECT_TRUE(LastPush<protos::MatchAwaitPush>(client.playerId, "client.matchmakingHandler.matchAwait"));
    other.Ask<protos::Response>("matchmakingHandler.findMatch", args);
    const auto found = LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute);
    const auto same = LastPush<protos::MatchFoundPush>(other.playerId, MatchFoundRoute);
    ASSERT_TRUE(found && same);
    // Counts over all pushes so far: the second player is told to wait as well, although an
    // opponent is already there, and the first isn't told twice.
    for (const std::string& id : {client.playerId, other.playerId}) {
        EXPECT_EQ(
            std::ranges::count_if(
                pushes,
                [&](auto& push) { return push.player == id && push.route == "client.matchmakingHandler.matchAwait"; }),
            1);
    }
    // The match server tells the players apart by their invitations.
    EXPECT_EQ(found->match_id(), invitations.at(client.playerId));
    EXPECT_EQ(same->match_id(), invitations.at(other.playerId));
    EXPECT_NE(found->match_id(), same->match_id());
    // The port is whatever openRoom returned, so 4711 has to arrive unchanged at the player.
    EXPECT_EQ(found->port(), 4711);

    // Requests from the match server
    const auto info = Protocol::Decode<protos::GetMatchInfoResponse>(metagame->AnswerRoom(matchId, "getMatchInfo", {}));
    ASSERT_TRUE(info);
    // Two players have searched, so the other four of the six places are filled by the server.
    EXPECT_EQ(info->match_info().players_size(), 6);
    const int energy = int(client.LogIn().player_energy().charges());
    protos::ConsumeEnergyArgs spent;
    *spent.add_player_ids() = client.playerId;
    metagame->AnswerRoom(matchId, "consumeEnergy", Protocol::Encode(spent));
    EXPECT_EQ(client.LogIn().player_energy().charges(), energy - 1);
    // The 300 comes back below as the player's experience. The check can compare the total because
    // this account has no earlier match.
    protos::EndMatchArgs report = Report(found->match_info(), 300).result();
    // The first player of the first team is the client. This is the one entry that the test marks
    // as valid, and the reply holds a single result.
    report.mutable_teams(0)->mutable_players(0)->set_valid_match(true);
    const auto end =
        Protocol::Decode<protos::EndMatchResponse>(metagame->AnswerRoom(matchId, "endMatch", Protocol::Encode(report)));
    ASSERT_EQ(end->results_size(), 1);
    EXPECT_GT(end->results(0).value().match_soft_currency_earnings().final_earned_soft_currency(), 0);
    EXPECT_EQ(client.LogIn().player_xp(), 300);
}

TEST_F(LobbyTest, ARoomClosesOnceAllItsPlayersLookForAnotherMatch) {
    std::vector<std::string> opened, closed;
    // The comma expression notes the id first and then yields the port as the return value.
    metagame->lobby.openRoom = [&](const std::string& id, auto&) { return opened.push_back(id), 4711; };
    metagame->lobby.closeRoom = [&](const std::string& id) { closed.push_back(id); };
    std::string left;
    metagame->lobby.leaveRoom = [&](const std::string& id, const std::string& player) { left = id + " " + player; };
    Client other = NewPlayer();
    protos::FindMatchArgs args;
    args.set_game_mode("skirmish");
    for (Client* one : {&client, &other}) one->Ask<protos::Response>("matchmakingHandler.findMatch", args);
    // The client gives up its place, but the other player still has one. The room is therefore
    // told who left and stays open, and the new search, which has nobody to meet yet, opens no
    // second room.
    client.Ask<protos::Response>("matchmakingHandler.findMatch", args);
    ASSERT_EQ(opened.size(), 1u);
    EXPECT_TRUE(closed.empty());
    EXPECT_EQ(left, opened[0] + " " + client.playerId) << "the player may still be in the room";
    other.Ask<protos::Response>("matchmakingHandler.findMatch", args);
    // The vector holds one copy of the first id. Closing that room twice, or closing another one
    // too, would fail here.
    EXPECT_EQ(closed, std::vector(1, opened[0]));
}

TEST_F(LobbyTest, ASearchWithoutOpponentsEndsWithBots) {
    metagame->lobby.openRoom = [](auto&, auto&) { return 4711; };
    // The second player never searches, but has to be connected: a client that is alone on the
    // server wouldn't wait at all.
    NewPlayer();
    // An empty match means that the search is still waiting. After 8 more seconds the update gives
    // up on opponents.
    EXPECT_EQ(FindMatch().players_size(), 0);
    now += 8;
    metagame->Update();
    EXPECT_TRUE(LastPush<protos::MatchLocalPush>(client.playerId, MatchLocalRoute));
}

// Each case brings the client into some state, and then the other player searches. That search
// waits if the client could still join it, and ends at once with a match against bots if not.
TEST_F(LobbyTest, ASearchDoesNotWaitForPlayersInOtherMatches) {
    metagame->lobby.openRoom = [](auto&, auto&) { return 4711; };
    Client other = NewPlayer();
    const auto search = [](Client& player) {
        protos::FindMatchArgs args;
        args.set_game_mode("deathmatch");
        player.Ask<protos::Response>("matchmakingHandler.findMatch", args);
    };
    // Lets a waiting search run out of time, which needs both the later clock and the update that
    // looks at it.
    const auto stopWaiting = [&] { now += 8, metagame->Update(); };
    const auto flyAlone = [&] { search(client), stopWaiting(); };
    // The cases share the accounts and run in this order. The field waits says whether the other
    // player's search has to wait for the client.
    const struct {
        const char* description;
        std::function<void()> act;
        bool waits;
    } cases[] = {
        {"is in the hangar", [] {}, true},
        {"flies against bots", flyAlone, false},
        {"respawns at once", [&] { flyAlone(), client.Ask("localMatchHandler.instantRespawn"); }, false},
        {"has left the match for the hangar", [&] { flyAlone(), client.Ask("storeHandler.getStoreContent"); }, true},
        {"has reported the result",
         [&] {
             flyAlone();
             const auto match = LastPush<protos::MatchLocalPush>(client.playerId, MatchLocalRoute)->match_info();
             now += 60;
             client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", Report(match, 100));
         },
         true},
        {"has never reported a result", [&] { flyAlone(), now += 300; }, true},
        {"has restarted the game", [&] { flyAlone(), metagame->Leave(client.playerId), client.LogIn(); }, true},
        {"flies with others",
         [&] {
             Client third = NewPlayer();
             search(client), search(third), stopWaiting();
         },
         false},
    };
    for (auto& [description, act, waits] : cases) {
        SCOPED_TRACE(description);
        act();
        search(other);
        // No time passes between the search and this check, so a local match here means that the
        // search didn't wait.
        EXPECT_EQ(LastPush<protos::MatchLocalPush>(other.playerId, MatchLocalRoute).has_value(), !waits);
        // Ends what the case has left open. Without clearing the pushes, LastPush would find the
        // local match of an earlier case and the next check would be wrong.
        for (Client* one : {&client, &other}) one->Ask("matchmakingHandler.cancelMatchmaking");
        pushes.clear();
    }
}

TEST_F(LobbyTest, CancellingASearchRefundsNoEarlierMatch) {
    metagame->lobby.openRoom = [](auto&, auto&) { return 4711; };
    FindMatch();  // abandoned by the next search
    const auto energy = client.LogIn().player_energy().charges();
    // With somebody else connected, the second search waits instead of starting a match. The
    // cancellation thus hits a mere search, while the abandoned first match is the one that must
    // not be paid back.
    NewPlayer();
    FindMatch();
    client.Ask("matchmakingHandler.cancelMatchmaking");
    EXPECT_EQ(client.LogIn().player_energy().charges(), energy);
}

/// Games send a search that was cancelled meanwhile without a mode.
TEST_F(LobbyTest, ASearchThatIsOverWhenItArrivesMeetsNobody) {
    int rooms = 0;
    metagame->lobby.openRoom = [&](auto&, auto&) { return ++rooms, 4711; };
    FindMatch();
    now += 60;
    metagame->Update();  // takes the energy for the match, which the player then leaves
    const auto energy = client.LogIn().player_energy().charges();
    Client other = NewPlayer();
    protos::FindMatchArgs search;
    search.set_game_mode("skirmish");
    other.Ask<protos::Response>("matchmakingHandler.findMatch", search);
    // Drops the pushes of the searches so far, so that whatever is found below was caused by the
    // late search.
    pushes.clear();
    // The arguments carry no game mode, which marks the search as over. The other player is
    // waiting at this moment, so a search taken seriously would open a room.
    client.Ask<protos::Response>("matchmakingHandler.findMatch", protos::FindMatchArgs());
    client.Ask("matchmakingHandler.cancelMatchmaking");
    EXPECT_EQ(rooms, 0);
    EXPECT_TRUE(pushes.empty()) << "an error would end the player's next search";
    EXPECT_EQ(client.LogIn().player_energy().charges(), energy);
    // The same player with a mode does meet the other one. This shows that the zero above wasn't
    // due to the other search having ended.
    client.Ask<protos::Response>("matchmakingHandler.findMatch", search);
    EXPECT_EQ(rooms, 1);
}

TEST_F(LobbyTest, DisconnectedPlayersGetTheirRewardWithTheNextLogin) {
    std::string room;
    metagame->lobby.openRoom = [&](const std::string& id, auto&) { return room = id, 4711; };
    Client other = NewPlayer();
    protos::FindMatchArgs search;
    search.set_game_mode("skirmish");
    for (Client* one : {&client, &other}) one->Ask<protos::Response>("matchmakingHandler.findMatch", search);
    const auto found = *LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute);
    // Has to be read before the player leaves, since reading it logs the player in. The result
    // must arrive while the player is away.
    const auto before = client.LogIn().player_soft_currency();
    metagame->Leave(client.playerId);
    protos::EndMatchArgs report = Report(found.match_info(), 300).result();
    report.mutable_teams(0)->mutable_players(0)->set_valid_match(true);
    metagame->AnswerRoom(room, "endMatch", Protocol::Encode(report));
    EXPECT_GT(client.LogIn().player_soft_currency(), before);
}

/// A bot takes over the jets of players who leave, and may win.
TEST_F(LobbyTest, OnlyPlayersWhoAreThereWhenAMatchIsDecidedCanWinIt) {
    std::string room;
    metagame->lobby.openRoom = [&](const std::string& id, auto&) { return room = id, 4711; };
    Client other = NewPlayer();
    const auto search = [](Client& player) {
        protos::FindMatchArgs args;
        args.set_game_mode("skirmish");
        player.Ask<protos::Response>("matchmakingHandler.findMatch", args);
    };
    // Reads a stored strength of opponents out of the client's record. Change is used here to
    // reach the record, and the value is copied out of it. A win is expected to raise it.
    const auto opponents = [&] {
        float strength = 0;
        metagame->Change([&](Request& request) {
            strength = Protocol::ValueOf(request.Find(client.playerId)->record.opponents(), "skirmish 1:1");
        });
        return strength;
    };
    // The room names the pilots who are still there. Leaving out the client is how the account
    // server learns that it is gone.
    const auto clientIsGone = [&] { metagame->AnswerRoom(room, "pilots", other.playerId); };
    // What counts is the room's list of pilots. Losing the account connection or searching again
    // doesn't cost the win by itself, as the second and the last case show; being absent from the
    // list does.
    const struct {
        const char* description;
        std::function<void()> act;
        bool wins;
    } cases[] = {
        {"stays", [] {}, true},
        {"loses only the connection to the account", [&] { metagame->Leave(client.playerId); }, true},
        {"quits, or loses the connection to the match", clientIsGone, false},
        {"looks for another match", [&] { search(client), clientIsGone(); }, false},
        {"looks for another match while the result can't be stored", [&] { search(client); }, true},
    };
    for (auto& [description, act, wins] : cases) {
        SCOPED_TRACE(description);
        const auto before = client.LogIn();
        const float opponentsBefore = opponents();
        for (Client* one : {&client, &other}) search(*one);
        protos::EndMatchArgs report =
            Report(LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute)->match_info(), 300).result();
        report.mutable_teams(0)->mutable_players(0)->set_valid_match(true);
        // Starts with both players present, which the cases then change or leave alone.
        metagame->AnswerRoom(room, "begin", client.playerId + " " + other.playerId);
        act();
        const auto reply = Protocol::Decode<protos::EndMatchResponse>(
            metagame->AnswerRoom(room, "endMatch", Protocol::Encode(report)));
        ASSERT_EQ(reply->results_size(), 1);
        EXPECT_EQ(reply->results(0).value().has_lootbox(), wins);
        const auto after = client.LogIn();
        // The bool counts as 0 or 1, so a case adds either one win or one loss, and never both or
        // neither.
        EXPECT_EQ(after.wins() - before.wins(), wins);
        EXPECT_EQ(after.losses() - before.losses(), !wins);
        // The experience is the same for winners and losers.
        EXPECT_EQ(after.player_xp() - before.player_xp(), 300);
        EXPECT_EQ(opponents() > opponentsBefore, wins);
        protos::GetMatchHistoryArgs who;
        who.set_player_id(client.playerId);
        // Matches of earlier cases stay in the history with other outcomes, so the newest one has
        // to be the first entry.
        EXPECT_EQ(client.Ask<protos::MatchHistory>("matchHistory.getMatchHistory", who).entries(0).won(), wins);
    }
}

TEST_F(LobbyTest, AMatchWithoutAResultCostsNothing) {
    std::string room;
    metagame->lobby.openRoom = [&](const std::string& id, auto&) { return room = id, 4711; };
    Client other = NewPlayer();
    protos::FindMatchArgs search;
    search.set_game_mode("skirmish");
    for (Client* one : {&client, &other}) one->Ask<protos::Response>("matchmakingHandler.findMatch", search);
    const auto energy = client.LogIn().player_energy().charges();
    protos::ConsumeEnergyArgs spent;
    *spent.add_player_ids() = client.playerId;
    metagame->AnswerRoom(room, "consumeEnergy", Protocol::Encode(spent));
    EXPECT_EQ(client.LogIn().player_energy().charges(), energy - 1);
    // Ending the room without a result gives the charge back. The second call must find nothing
    // left to return, or the player would gain energy.
    for (int i = 0; i < 2; ++i) metagame->EndRoom(room);
    EXPECT_EQ(client.LogIn().player_energy().charges(), energy);
}

TEST_F(LobbyTest, EnergySurvivesACrashOfTheServer) {
    // A database in a file is what lets the accounts outlive a restart. The client needs a new
    // account, as its first one was made before the server moved to this file.
    database = world.Options().data / "metagame.db";
    StartMetagame();
    client.playerId.clear();
    client.CreateAccount();
    Client other = NewPlayer();
    const auto energy = client.LogIn().player_energy().charges();
    // The round without a result comes first because it must leave the energy as it was. The
    // second round is compared with the same starting value.
    for (const bool settles : {false, true}) {
        std::string room;
        // The restart at the end of a round replaces the server, so the callback and the logins
        // have to be set up again.
        metagame->lobby.openRoom = [&](const std::string& id, auto&) { return room = id, 4711; };
        protos::FindMatchArgs search;
        search.set_game_mode("skirmish");
        for (Client* one : {&client, &other}) one->LogIn();
        for (Client* one : {&client, &other}) one->Ask<protos::Response>("matchmakingHandler.findMatch", search);
        const auto found = *LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute);
        protos::ConsumeEnergyArgs spent;
        *spent.add_player_ids() = client.playerId;
        metagame->AnswerRoom(room, "consumeEnergy", Protocol::Encode(spent));
        protos::EndMatchArgs report = Report(found.match_info(), 10).result();
        report.mutable_teams(0)->mutable_players(0)->set_valid_match(true);
        if (settles) metagame->AnswerRoom(room, "endMatch", Protocol::Encode(report));

        StartMetagame();
        // A match without a result is refunded, and one with a result costs 1, as settles counts
        // as 0 or 1. The second login checks that the refund isn't given again.
        for (int i = 0; i < 2; ++i) EXPECT_EQ(client.LogIn().player_energy().charges(), energy - settles);
    }
}

/// Also if the server ends at the same time, as the game's built-in one does.
TEST_F(LobbyTest, OnlyMatchesThatTookOffCostEnergy) {
    database = world.Options().data / "metagame.db";
    StartMetagame();
    client.playerId.clear();
    client.CreateAccount();
    const auto fuel = [&] { return int(client.LogIn().player_energy().charges()); };
    const int before = fuel();
    enum class Exit { Killed, KilledWithServer, Restarted, Cancelled, Unready, Left, NextSearch, Reported };
    // The field paid is the number of charges that the match has cost in the end. Leaving after 5
    // seconds is free and after 12 it costs one, so the take-off lies in between.
    const struct {
        Exit exit;
        int seconds, paid;
    } cases[] = {{Exit::Killed, 5, 0},      {Exit::KilledWithServer, 5, 0},  {Exit::Restarted, 5, 0},
                 {Exit::Cancelled, 2, 0},   {Exit::Unready, 2, 0},           {Exit::Killed, 60, 1},
                 {Exit::Restarted, 60, 1},  {Exit::KilledWithServer, 60, 1}, {Exit::Left, 60, 1},
                 {Exit::NextSearch, 12, 1}, {Exit::Reported, 300, 1}};
    for (auto& [exit, seconds, paid] : cases) {
        SCOPED_TRACE(testing::Message() << int(exit) << " after " << seconds);
        // Fills the energy up to the level of the new account, so that the costs of earlier cases
        // don't add up.
        metagame->Change([&](Request& request) { request.Find(client.playerId)->RefillEnergy(); });
        if (exit == Exit::Unready) {
            protos::CreatePartyArgs create;
            create.set_game_mode("deathmatch");
            client.Ask<protos::CreatePartyResponse>("partyHandler.createParty", create);
            protos::SetReadyDataArgs ready;
            // Creates an empty message that nevertheless counts as present, which makes the player
            // ready. The arguments without it, sent further down, take that back.
            ready.mutable_ready_data();
            client.Ask<protos::Response>("partyHandler.setReadyData", ready);
        }
        const protos::MatchInfo match = exit == Exit::Unready ? protos::MatchInfo() : FindMatch();
        // Goes second by second, so that the server sees the moments in between as it would when
        // running, rather than one big jump.
        for (int i = 0; i < seconds; ++i) ++now, metagame->Update();
        // Restarted and Left have no branch of their own: for them the login within fuel is all
        // that happens. With KilledWithServer the old server isn't told that the player has gone.
        if (exit == Exit::Killed) metagame->Leave(client.playerId);
        if (exit == Exit::KilledWithServer) StartMetagame();
        if (exit == Exit::Cancelled) client.Ask("matchmakingHandler.cancelMatchmaking");
        if (exit == Exit::Unready)
            client.Ask<protos::Response>("partyHandler.setReadyData", protos::SetReadyDataArgs());
        // The new search abandons the match, which stays paid. The cancellation then returns what
        // belongs to the new search alone.
        if (exit == Exit::NextSearch) {
            FindMatch();
            client.Ask("matchmakingHandler.cancelMatchmaking");
        }
        if (exit == Exit::Reported) {
            fuel();  // the player logs in again after a lost connection
            client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", Report(match, 10));
        }
        EXPECT_EQ(fuel(), before - paid);
        // Neither a late charge nor a late refund may follow once the case is settled.
        for (int i = 0; i < 20; ++i) ++now, metagame->Update();
        EXPECT_EQ(fuel(), before - paid);
    }
}

}  // namespace
}  // namespace Stratolance::Local
