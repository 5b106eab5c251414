/*
 * Drives the metagame through client requests and checks parties and matchmaking by the pushes
 * that players receive. Time stands still until a test moves `now`, and a call of Update then lets
 * the metagame act on the new time. No real game server takes part: a callback stands in for
 * opening a room, and the tests play the room's part by passing its messages to AnswerRoom. So a
 * test has to get a match started before it can speak for the room.
 */
#include <gmock/gmock.h>

#include <functional>
#include <set>

#include "protocol/account_match/change_flag.pb.h"
#include "protocol/account_match/change_name.pb.h"
#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/match_found.pb.h"
#include "protocol/social/create_clan.pb.h"
#include "protocol/social/create_party.pb.h"
#include "protocol/social/join_party.pb.h"
#include "protocol/social/set_ready_data.pb.h"
#include "protocol/social/update_party.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/MatchSupport.h"
#include "standins/metagame/Pilots.h"

namespace Stratolance::Local {
namespace {

struct PartyTest : MatchTestBase {
    // The comma operator stores the id and then returns 4711 as the callback's result. A later
    // room overwrites the id of an earlier one.
    PartyTest() {
        metagame->lobby.openRoom = [this](const std::string& id, auto&) { return room = id, 4711; };
    }
    /// Lets the players look for a match together: as a party, if there are several.
    void LookTogether(std::vector<Client>& players) {
        // A lone player asks for the search directly. A party has no such request: its search
        // starts when the last member reports to be ready.
        if (players.size() == 1) {
            protos::FindMatchArgs search;
            search.set_game_mode("payload");
            players[0].Ask<protos::Response>("matchmakingHandler.findMatch", search);
            return;
        }
        protos::CreatePartyArgs create;
        create.set_game_mode("payload");
        protos::JoinPartyArgs join;
        join.set_party_id(players[0].Ask<protos::CreatePartyResponse>("partyHandler.createParty", create).party_id());
        // Starts at 1, since the creator of the party is already a member.
        for (size_t i = 1; i < players.size(); ++i)
            players[i].Ask<protos::JoinPartyResponse>("partyHandler.joinParty", join);
        protos::SetReadyDataArgs ready;
        // Creates the empty submessage, so that the field counts as present. Without it, the same
        // request would mean that the player is not ready.
        ready.mutable_ready_data();
        for (Client& one : players) one.Ask<protos::Response>("partyHandler.setReadyData", ready);
    }

    // Gives the member as the latest updateParty push to `one` describes it, or an empty message
    // if the member isn't listed there. That player must have received such a push before, since
    // it is dereferenced unchecked.
    protos::PartyMember SeenBy(const Client& one, const Client& member) const {
        const auto push = LastPush<protos::UpdatePartyPush>(one.playerId, "client.partyHandler.updateParty");
        for (auto& known : push->party().members()) {
            if (known.player_id() == member.playerId) return known;
        }
        return {};
    }
    // Counts the recorded party updates for a player. A test compares the counts before and after
    // a step to see whether the step sent one.
    size_t Updates(const Client& one) const {
        return size_t(std::ranges::count_if(pushes, [&](const SentPush& push) {
            return push.player == one.playerId && push.route == "client.partyHandler.updateParty";
        }));
    }
    // Id of the room opened last, empty before the first match. Tests read it when they answer for
    // the room.
    std::string room;
};

TEST_F(PartyTest, APartyFliesOnceAllAreReady) {
    Client friendly = NewPlayer();
    protos::CreatePartyArgs create;
    create.set_game_mode("payload");
    protos::JoinPartyArgs join;
    join.set_party_id(client.Ask<protos::CreatePartyResponse>("partyHandler.createParty", create).party_id());
    EXPECT_EQ(friendly.Ask<protos::JoinPartyResponse>("partyHandler.joinParty", join).party().members_size(), 2);
    // The creator made no request for this change, so only a push can tell that the party has
    // grown to two.
    EXPECT_EQ(
        LastPush<protos::UpdatePartyPush>(client.playerId, "client.partyHandler.updateParty")->party().members_size(),
        2);

    protos::SetReadyDataArgs ready;
    ready.mutable_ready_data();
    client.Ask<protos::Response>("partyHandler.setReadyData", ready);
    // One of the two is ready, which must not start the match yet.
    EXPECT_FALSE(LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute));
    friendly.Ask<protos::Response>("partyHandler.setReadyData", ready);
    // Needs no waiting time: with nobody online outside the party, the search ends as soon as the
    // second member is ready.
    const auto found = LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute);
    ASSERT_TRUE(found);
    const auto teamOf = [&](const Client& one) { return PilotOf(found->match_info(), one.playerId)->team_id(); };
    EXPECT_EQ(teamOf(client), teamOf(friendly));
}

TEST_F(PartyTest, FriendsWhoLookAtTheSameTimeMeet) {
    NewPlayer();  // without another player online, the search would end at once
    // Each entry lists the sizes of the groups that search in one round, so {1, 3} is a lone
    // player and a party of three.
    for (const std::vector<int>& parties : std::vector<std::vector<int>>{{1, 1, 1, 1}, {2, 2}, {1, 3}, {1, 1, 2, 2}}) {
        std::vector<std::vector<Client>> groups;
        for (int size : parties) {
            auto& group = groups.emplace_back();
            for (int i = 0; i < size; ++i) group.push_back(NewPlayer());
            LookTogether(group);
        }
        now += 8;
        metagame->Update();
        std::set<std::string> matches;
        // Indexed by team id. The teams compared below are 1 and 2, hence three slots.
        int teams[3] = {};
        for (auto& group : groups) {
            std::set<int> teamsOfGroup;
            for (Client& one : group) {
                const auto found = LastPush<protos::MatchFoundPush>(one.playerId, MatchFoundRoute);
                ASSERT_TRUE(found);
                // Compares the part of the id before the slash, so ids that differ only after it
                // count as the same match. Without a slash, the whole id is kept.
                matches.insert(std::string(found->match_id().substr(0, found->match_id().find('/'))));
                const int team = PilotOf(found->match_info(), one.playerId)->team_id();
                teamsOfGroup.insert(team);
                ++teams[team];
            }
            EXPECT_EQ(teamsOfGroup.size(), 1u);
        }
        EXPECT_EQ(matches.size(), 1u);
        // Parties stay together, so {1, 3} can only be split into 1 against 3, a difference of 2.
        // The other rounds must come out even: {1, 1, 2, 2} gives 1 + 2 on both sides. The size is
        // tested first, so parties[1] is read only for rounds with two groups.
        EXPECT_LE(std::abs(teams[1] - teams[2]), parties.size() == 2 && parties[1] == 3 ? 2 : 0);
        for (auto& group : groups) {
            // Takes this round's players offline, so that the next round's groups are matched
            // without them.
            for (Client& one : group) metagame->Leave(one.playerId);
        }
    }
}

TEST_F(PartyTest, FriendsMeetInACombatTrial) {
    std::vector<Client> friends{client, NewPlayer()};
    protos::FindMatchArgs search;
    search.set_game_mode("skirmish");
    // This flag is what sets the request apart from an ordinary search for the same mode.
    search.set_has_trial_index(true);
    for (Client& one : friends) one.Ask<protos::Response>("matchmakingHandler.findMatch", search);
    now += 8;
    metagame->Update();
    for (Client& one : friends) {
        const auto found = LastPush<protos::MatchFoundPush>(one.playerId, MatchFoundRoute);
        ASSERT_TRUE(found);
        EXPECT_TRUE(PilotOf(found->match_info(), one.playerId)->is_trial());
    }
}

TEST_F(PartyTest, APartyStopsSearchingIfAMemberIsNotReady) {
    NewPlayer();
    // Holds a copy of `client` with the same player id, so pushes to party[0] are looked up by
    // client.playerId.
    std::vector<Client> party{client, NewPlayer()};
    protos::FindMatchArgs alone;
    alone.set_game_mode("skirmish");
    // Three ways for the second member to drop out: reporting without ready data, cancelling, and
    // searching alone for another mode.
    const std::function<void()> ways[] = {
        [&] { party[1].Ask("partyHandler.setReadyData"); },
        [&] { party[1].Ask("matchmakingHandler.cancelMatchmaking"); },
        [&] { party[1].Ask<protos::Response>("matchmakingHandler.findMatch", alone); },
    };
    for (auto& leaveSearch : ways) {
        // Founds a new party and makes both members ready again, so one way of leaving doesn't
        // affect the next.
        LookTogether(party);
        leaveSearch();
        const auto told = LastPush<protos::UpdatePartyPush>(client.playerId, "client.partyHandler.updateParty");
        // The creator is member 0 and stays ready; only the one who dropped out loses the ready
        // data.
        EXPECT_TRUE(told->party().members(0).has_ready_data());
        EXPECT_FALSE(told->party().members(1).has_ready_data());
        now += 8;
        metagame->Update();
        // Waiting longer doesn't help: one member who isn't ready keeps the whole party out of a
        // match.
        EXPECT_FALSE(LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute));
    }
}

TEST_F(PartyTest, AShortDisconnectKeepsThePlaceInTheParty) {
    std::vector<Client> party{client, NewPlayer()};
    protos::CreatePartyArgs create;
    create.set_game_mode("payload");
    const auto created = client.Ask<protos::CreatePartyResponse>("partyHandler.createParty", create);
    protos::JoinPartyArgs join;
    join.set_party_id(created.party_id());
    party[1].Ask<protos::JoinPartyResponse>("partyHandler.joinParty", join);
    const auto known = [&](const Client& one) {
        return *LastPush<protos::UpdatePartyPush>(one.playerId, "client.partyHandler.updateParty");
    };

    metagame->Leave(client.playerId);
    // One second less than the minute after which the place is lost.
    now += 59;
    metagame->Update();
    metagame->Return(client.playerId);
    EXPECT_EQ(known(client).party_id(), created.party_id());
    // By now 119 seconds have passed since the disconnect. Both are still members, so returning
    // must have stopped the countdown instead of pausing it.
    now += 60;
    metagame->Update();
    EXPECT_EQ(known(client).party().members_size(), 2);

    metagame->Leave(client.playerId);
    // This time the full minute passes without a return. The leader loses the place, and the
    // remaining member takes over the lead.
    now += 60;
    metagame->Update();
    EXPECT_EQ(known(party[1]).party().leader_id(), party[1].playerId);
    EXPECT_EQ(known(party[1]).party().members_size(), 1);
}

/// Their games only connect to the account again after the match.
TEST_F(PartyTest, MembersInAMatchKeepTheirPlaceForAMinuteAfterIt) {
    NewPlayer();
    std::vector<Client> party{client, NewPlayer()};
    // Asks the lobby itself, as the member is offline when this is checked. PartyOf gives null for
    // a player without a party.
    const auto isMember = [&] { return metagame->lobby.PartyOf(party[1].playerId) != nullptr; };
    const auto wait = [&](int seconds) {
        now += seconds;
        metagame->Update();
    };
    // Three ways in which a match can be over for the member. They read `room` when called, so
    // they reach the room of the current round.
    const std::function<void()> ends[] = {
        [&] { metagame->AnswerRoom(room, "endMatch", Protocol::Encode(protos::EndMatchArgs())); },
        [&] { metagame->AnswerRoom(room, "pilots", client.playerId); },  // the member has left the match
        [&] { metagame->EndRoom(room); },
    };
    for (auto& end : ends) {
        LookTogether(party);
        wait(8);
        // The room names the players who are in the match, separated by a space.
        metagame->AnswerRoom(room, "begin", client.playerId + " " + party[1].playerId);
        metagame->Leave(party[1].playerId);
        // Five times the usual minute, which must not cost the place while the match is running.
        wait(300);
        end();
        // The minute counts from the end of the match, not from the disconnect: after 59 seconds
        // the member is still there, after 60 no longer.
        wait(59);
        EXPECT_TRUE(isMember());
        wait(1);
        EXPECT_FALSE(isMember());
    }
}

TEST_F(PartyTest, PartyMembersNeedTheRankForTheMode) {
    protos::CreatePartyArgs create;
    protos::SetReadyDataArgs ready;
    ready.mutable_ready_data();
    create.set_game_mode("hideAndSeek");
    EXPECT_EQ(client.ErrorOf("partyHandler.createParty", create), Codes::BadRequest) << "there is no such mode";
    create.set_game_mode("freeForAll");
    // Founding the party succeeds even without the rank. The refusal comes when the player wants
    // to be ready.
    client.Ask<protos::CreatePartyResponse>("partyHandler.createParty", create);
    EXPECT_EQ(client.ErrorOf("partyHandler.setReadyData", ready), Codes::NotEnoughRank);
}

TEST_F(PartyTest, SeesChangedProfilesAtOnce) {
    std::vector<Client> party{client, NewPlayer(), NewPlayer()};
    protos::CreatePartyArgs create;
    create.set_game_mode("payload");
    protos::JoinPartyArgs join;
    join.set_party_id(client.Ask<protos::CreatePartyResponse>("partyHandler.createParty", create).party_id());
    for (int i : {1, 2}) party[size_t(i)].Ask<protos::JoinPartyResponse>("partyHandler.joinParty", join);

    // Refers into the vector, which must therefore not grow from here on.
    Client& ben = party[1];
    protos::ChangeNameArgs name;
    name.set_name("Ben");
    ben.Ask<protos::ChangeNameResponse>("playerHandler.changeName", name);
    protos::ChangeFlagArgs flag;
    flag.set_country_code("de");
    ben.Ask<protos::Response>("playerHandler.changeFlag", flag);
    PrepareFounder(ben);
    protos::CreateClanArgs clan;
    clan.set_name("Late birds");
    clan.set_tag("LTE");
    ben.Ask<protos::CreateClanResponse>("clanHandler.createClan", clan);
    for (int i : {0, 2}) {
        // Has to be a copy, since SeenBy returns a temporary and a reference to its profile would
        // dangle.
        const protos::PartyProfile seen = SeenBy(party[size_t(i)], ben).profile();
        EXPECT_EQ(seen.name(), "Ben");
        EXPECT_EQ(seen.flag(), "de");
        EXPECT_EQ(seen.clan_tag(), "LTE");
        EXPECT_GT(seen.xp(), 0);
    }
    // A request that changes nothing in the profile must not send the party another update.
    const size_t before = Updates(client);
    ben.Ask("playerHandler.getNewEconomyConfig");
    EXPECT_EQ(Updates(client), before) << "nothing is new";
}

TEST_F(PartyTest, InvitesReturningPlayersToTheMatchAgain) {
    NewPlayer();
    std::vector<Client> party{client, NewPlayer()};
    LookTogether(party);
    now += 8;
    metagame->Update();
    // Copied before comeBack clears the recorded pushes.
    const std::string invitation(LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute)->match_id());
    // Disconnects, forgets the earlier pushes and connects again, so an invitation found
    // afterwards was sent because of the return. Gives an empty string if there was none.
    const auto comeBack = [&] {
        metagame->Leave(client.playerId);
        pushes.clear();
        metagame->Return(client.playerId);
        const auto call = LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute);
        return call ? std::string(call->match_id()) : "";
    };
    EXPECT_EQ(comeBack(), invitation);
    // Names only the other member as present, so `client` has missed the start.
    metagame->AnswerRoom(room, "begin", party[1].playerId);
    EXPECT_EQ(comeBack(), "") << "the match has begun without the player";
}

TEST_F(PartyTest, AFailedRequestLeavesTheLobbyAsItWas) {
    NewPlayer();
    std::vector<Client> party{client, NewPlayer()};
    LookTogether(party);
    // Update is left out on purpose: the match is due, but has to start inside the request that
    // fails.
    now += 8;
    std::vector<std::string> closed;
    metagame->lobby.closeRoom = [&](const std::string& id) { closed.push_back(id); };
    // Changes the match, the party and a budget before it throws, so that each of them has
    // something to undo.
    const auto fail = [&](Request& request) {
        StopWaiting(request);  // starts the match
        LeavePartyAndTell(request, client.playerId);
        EXPECT_TRUE(request.budget.Allows(&ServerLimits::reports, client.playerId, 10));
        throw Refusal(Codes::BadRequest, "");
    };
    EXPECT_THROW(metagame->Change(fail), Refusal);
    // A room that was opened can't be rolled back like data, so it has to be closed, and exactly
    // once. This must be checked before the Update below, which opens another room and overwrites
    // `room`.
    EXPECT_EQ(closed, std::vector(1, room));
    EXPECT_FALSE(LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute));
    EXPECT_TRUE(metagame->budget.IsLeft(&ServerLimits::reports, client.playerId));
    EXPECT_EQ(metagame->lobby.PartyOf(client.playerId)->state.members_size(), 2);
    // The players are still searching and their time is already up, so the match starts now,
    // without moving the clock.
    metagame->Update();
    for (const Client& one : party) EXPECT_TRUE(LastPush<protos::MatchFoundPush>(one.playerId, MatchFoundRoute));
}

TEST_F(PartyTest, AMatchThatEndsWhileTheDiskIsFullIsPaidLater) {
    Client other = NewPlayer();
    protos::FindMatchArgs search;
    search.set_game_mode("skirmish");
    for (Client* one : {&client, &other}) one->Ask<protos::Response>("matchmakingHandler.findMatch", search);
    const auto found = *LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute);
    const auto allowPages = [&](const char* limit) {
        metagame->Change([&](Request& request) { request.database.Run(limit).Next(); });
    };
    // Stores a row of 500 characters to use up space.
    const auto say = [&] {
        metagame->Change([](Request& request) {
            request.database.Run("INSERT INTO chat(room, payload) VALUES('', ?)", std::string(500, 'x'));
        });
    };
    // Drops earlier entries, as the checks below expect an exact list.
    log.Take();
    allowPages("PRAGMA max_page_count = 1");  // no more than there are now
    // Pages that exist may still have free space, so rows are added until one no longer fits. The
    // loop has no other end than the exception.
    EXPECT_THROW(for (;;) say(), DatabaseUnavailable);
    protos::EndMatchArgs report = Report(found.match_info(), 300).result();
    report.mutable_teams(0)->mutable_players(0)->set_valid_match(true);
    const std::string result = Protocol::Encode(report);
    // The room may report the same result many times while nothing can be stored. Each attempt has
    // to fail visibly, so that the sender knows to repeat it.
    for (int i = 0; i < 300; ++i) EXPECT_THROW(metagame->AnswerRoom(room, "endMatch", result), DatabaseUnavailable);
    allowPages("PRAGMA max_page_count = 1000000");
    // Exactly one entry, although hundreds of attempts failed: the log must not fill up as well.
    EXPECT_THAT(log.Take(), testing::ElementsAre(testing::HasSubstr("The disk is full")));
    metagame->AnswerRoom(room, "endMatch", result);
    EXPECT_THAT(log.Take(), testing::ElementsAre(testing::HasSubstr("changes can be stored again")));
    // The failed attempts must leave nothing behind, so the match is paid once, however often it
    // was reported.
    EXPECT_EQ(client.LogIn().player_xp(), 300);
}

}  // namespace
}  // namespace Stratolance::Local
