/*
 * Checks how clans and clan wars behave when players join, lead, fight, leave and collect rewards,
 * by sending the requests a game would send and comparing the answers. Clients act through Ask and
 * LogIn, while metagame->Change edits stored records or counts match points directly, to reach
 * states that would take many requests. Time is the variable now, and the tests move it by hand; a
 * request follows before they look at what the new time has brought. A typical war test joins or
 * founds a clan, calls WaitForWar, counts points, sets now to the war's end_date and asks again.
 * Edits of a StoredClan are followed by Save within the same Change.
 */
#include <algorithm>
#include <set>

#include "data/progress/RankData.h"
#include "data/social/ClanData.h"
#include "data/social/ClanWarsData.h"
#include "engine/base/Files.h"
#include "engine/base/Uuid.h"
#include "protocol/account_match/change_flag.pb.h"
#include "protocol/account_match/change_name.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/social/approve_clan_member_application.pb.h"
#include "protocol/social/clan_war_info.pb.h"
#include "protocol/social/create_clan.pb.h"
#include "protocol/social/get_clan.pb.h"
#include "protocol/social/join_clan.pb.h"
#include "protocol/social/kick_member.pb.h"
#include "protocol/social/search_clan.pb.h"
#include "standins/metagame/Clans.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/MatchSettlement.h"
#include "standins/metagame/NeighbourClans.h"
#include "standins/metagame/Support.h"

namespace Stratolance::Local {
namespace {

// Each test gets its own fixture and so starts with one player, client; tests that need more call
// NewPlayer. The helpers return the server's answers unchecked, because some tests expect a
// refusal, so a test has to assert whatever its later steps depend on.
struct ClansTest : MetagameTest {
    Client client = NewPlayer();

    /// Returns the id of a clan that everybody can join.
    static std::string OpenNeighbourClan() {
        // The result of find is dereferenced without a check, so the table must contain at least
        // one open clan. It is the first such entry each time, which lets tests call this
        // repeatedly to put several players into the same clan.
        return std::ranges::find(NeighbourClans, true, &NeighbourClan::takesEverybody)->id;
    }
    // The answer may mean a membership, a pending application or a refusal. Callers tell them
    // apart by approved(), success() and the clan in the answer.
    static protos::JoinClanResponse Join(Client& player, const std::string& clanId) {
        protos::JoinClanArgs args;
        args.set_clan_id(clanId);
        return player.Ask<protos::JoinClanResponse>("clanHandler.joinClan", args);
    }
    /// Founds a clan that everybody can join, or apply to if it isn't open.
    protos::CreateClanResponse Found(Client& founder, const std::string& name, bool isOpen = true) {
        // Runs before each founding, so one client can found clan after clan, as the test with 70
        // foundings does.
        PrepareFounder(founder);
        protos::CreateClanArgs args;
        args.set_name(name);
        args.set_tag("OLD");
        args.set_auto_join(isOpen);
        // Stays true when isOpen is false: such a clan gets applications in place of members,
        // which the approval steps of a later test rely on.
        args.set_allow_application(true);
        return founder.Ask<protos::CreateClanResponse>("clanHandler.createClan", args);
    }
    /// Lets days pass while the player looks at the wars of their clan.
    void Live(Client& player, int days) {
        // The first request is sent at the current time and the last one six hours before the end.
        // With a day of 86400 seconds, 4 days make 16 requests. The steps are short enough for the
        // server to be asked several times a day, instead of once after a long gap.
        for (const int64_t end = now + days * Day; now < end; now += 6 * 3600) {
            player.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
        }
    }
    // Counts by a login, which is itself a request that can change the clan: pending applications,
    // for example, are answered by then.
    static int SizeOf(Client& member) { return member.LogIn().clan().members_size(); }
    /// Settles a match in which the player has scored.
    void Fight(const Client& player) {
        // Goes through SettleMatch, unlike the tests that call CountMatchForClanWar, so the match
        // brings experience as well as 1000 points for the war. result refers to a message inside
        // report, so report has to outlive the call.
        metagame->Change([&](Request& request) {
            protos::EndMatchArgs report;
            report.set_game_mode("deathmatch");
            protos::PlayerEndMatchResult& result = *report.add_teams()->add_players();
            result.set_player_id(player.playerId);
            result.set_score(1000);
            SettleMatch(request, *request.Find(player.playerId), {}, report, result);
        });
    }
    /// Advances the clock until a war of the player's clan has just begun.
    protos::ClanWarInfo WaitForWar(Client& player) {
        protos::ClanWarInfo war;
        // The clock moves an hour before the first request, and a war counts as new only if it
        // began within that last hour. If one has run since 8:00 and it is now 11:00, its start is
        // before 10:00, so the loop goes on to the next war. There is no upper limit: a clan that
        // gets no wars would keep it running forever.
        do {
            now += 3600;
            war = player.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
        } while (war.status() != "ongoing" || war.start_date() < now - 3600);
        return war;
    }
};

TEST_F(ClansTest, NeighboursBelongToOneClanEach) {
    const auto found = client.Ask<protos::SearchClanResponse>("clanHandler.getClanSuggestions");
    // No player has founded a clan here, so the suggestions have to be exactly the neighbours.
    ASSERT_EQ(found.clans_size(), int(std::size(NeighbourClans)));
    std::set<std::string> known;
    for (auto& clan : found.clans()) {
        EXPECT_GT(clan.members_size(), 3);
        // insert reports false for an id that is already in the set, and the set is shared by all
        // clans, so a player listed twice fails the test, be it within one clan or in two.
        for (auto& member : clan.members()) EXPECT_TRUE(known.insert(std::string(member.player_id())).second);
    }
}

// Applying and being accepted are separate steps: the answer to joinClan holds a clan without
// membership, and the login that follows shows the player as a member.
TEST_F(ClansTest, NeighbourClansAcceptApplicationsAtTheNextLogin) {
    const auto careful = std::ranges::find(NeighbourClans, false, &NeighbourClan::takesEverybody);
    protos::JoinClanArgs args;
    args.set_clan_id(careful->id);
    const auto applied = client.Ask<protos::JoinClanResponse>("clanHandler.joinClan", args);
    EXPECT_FALSE(applied.approved());
    EXPECT_FALSE(applied.clan().has_clan()) << "only members have it";
    EXPECT_TRUE(client.LogIn().clan().has_clan());
}

TEST_F(ClansTest, AnOpenGameLearnsThatTheClanHasAnswered) {
    // Asks for the inbox anew on each call. That request also gives the server an occasion to
    // answer pending applications, so the first count below already sees the welcome without a
    // login.
    const auto letters = [&](const std::string& text) {
        const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
        return std::ranges::count(inbox.inboxes(), text, &protos::InboxMessage::message);
    };
    // Applies to each clan that doesn't take everybody, so several applications are open at once.
    // The single letter expected below shows that the first acceptance settles them all.
    for (auto& clan : NeighbourClans) {
        if (!clan.takesEverybody) Join(client, clan.id);
    }
    EXPECT_EQ(letters("clanWelcome"), 1);
    // The result may be empty, hence the check of told before its clan is read. The push matters
    // because a game that is already open doesn't log in again.
    const auto told = LastPush<protos::GetClanResponse>(client.playerId, "client.clanHandler.clanStatusUpdate");
    ASSERT_TRUE(told && told->clan().has_clan());
    client.Ask("clanHandler.leaveClan");
    EXPECT_EQ(letters("clanWelcome"), 1) << "the applications to other clans were withdrawn";
    // An application that was still open would bring the player into another clan at this login.
    EXPECT_FALSE(client.LogIn().clan().has_clan());

    Client leader = NewPlayer();
    metagame->Change([&](Request& request) {
        // Starts from an empty record, so the clan has just the two members added here and their
        // roles are known: the leader may kick, and client has role 0.
        StoredClan clan(request, localserver::ClanRecord());
        clan.Clan().set_id("clan");
        clan.Clan().set_name("Red Aces");
        clan.AddMember(*request.Find(leader.playerId), clan.OwnerRole());
        clan.AddMember(*request.Find(client.playerId), 0);
        clan.Save();
    });
    protos::KickMemberArgs kick;
    kick.set_kicked_player_id(client.playerId);
    leader.Ask<protos::KickMemberResponse>("clanHandler.kickMember", kick);
    EXPECT_EQ(letters("clanKickToast"), 1);
}

// The clan's honor has to follow the clock in both directions: it falls when the war ends, returns
// when the clock goes back to the middle of the war, and falls again when the end is reached a
// second time.
TEST_F(ClansTest, ABeatenClanLosesHonor) {
    Join(client, OpenNeighbourClan());
    const auto war = WaitForWar(client);
    // Fetches the opponent again on each call, so before keeps the state during the war while
    // later calls show the current one.
    const auto rival = [&] {
        protos::GetClanArgs args;
        args.set_clan_id(std::string(war.opponent_id()));
        return client.Ask<protos::GetClanResponse>("clanHandler.getClan", args).clan();
    };
    const auto before = rival();
    EXPECT_EQ(war.opponent_members(), before.members_size());
    // The 90'000 points are there to make the client's clan win, so that the rival is the beaten
    // one.
    metagame->Change([&](Request& request) { CountMatchForClanWar(request, *request.Find(client.playerId), 90'000); });
    const int64_t start = now;
    // The order is end, start, end. The middle step checks that a result reached too early is
    // taken back, and the last one that the real end still counts.
    for (const bool isOver : {true, false, true}) {
        now = isOver ? war.end_date() : start;
        client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
        if (isOver) {
            EXPECT_LT(rival().score(), before.score());
        } else {
            EXPECT_EQ(rival().score(), before.score()) << "the clock was ahead";
        }
    }
    // The war has ended twice by now, but a second result would make this "ll".
    EXPECT_EQ(rival().war_retrospective(), "l") << "the war counts once";
}

// The clan takes no one automatically but allows applications, so whoever wants to join stays
// visible in the list of applicants.
TEST_F(ClansTest, SomebodyAppliesToAClanWhenAWarBegins) {
    PrepareFounder(client);
    protos::CreateClanArgs args;
    args.set_name("Patient ones");
    args.set_tag("PAT");
    args.set_allow_application(true);
    const std::string clanId(client.Ask<protos::CreateClanResponse>("clanHandler.createClan", args).clan().id());
    Client second = NewPlayer(), third = NewPlayer();
    // A clan with its founder alone gets no wars, so two players are added directly, without the
    // applications that would disturb the count.
    metagame->Change([&](Request& request) {
        StoredClan clan(request, clanId);
        for (Client* member : {&second, &third}) clan.AddMember(*request.Find(member->playerId), 0);
        clan.Save();
    });
    // Collects the ids in a set and compares its size with the length of the list, so a repeated
    // applicant is noticed at each count.
    const auto applicants = [&] {
        std::set<std::string> ids;
        const auto clan = client.LogIn().clan();
        for (auto& one : clan.members_applications()) ids.insert(std::string(one.player_id()));
        EXPECT_EQ(int(ids.size()), clan.members_applications_size()) << "nobody applies twice";
        return ids.size();
    };
    // Applicants may have come already when the clan was founded, so the loop compares with this
    // number instead of zero.
    const size_t first = applicants();
    for (size_t wars = 1; wars <= 3; ++wars) {
        // The two others log in before each war, so that the clan doesn't depend on its leader
        // alone for being active.
        for (Client* member : {&second, &third}) member->LogIn();
        // Jumping to the end of the war leaves one beginning per round. The list therefore has to
        // grow by one each time: first + 1, first + 2, first + 3.
        now = WaitForWar(client).end_date();
        EXPECT_EQ(applicants(), first + wars);
    }
}

// The refusal isn't reported as an error here; it shows in the answer, which still holds the clan
// with as many members as before the request.
TEST_F(ClansTest, MembersWithoutTheRoleCantKickOthers) {
    const auto open = std::ranges::find(NeighbourClans, true, &NeighbourClan::takesEverybody);
    protos::JoinClanArgs args;
    args.set_clan_id(open->id);
    const auto joined = client.Ask<protos::JoinClanResponse>("clanHandler.joinClan", args);
    protos::KickMemberArgs kick;
    kick.set_kicked_player_id(joined.clan().members(0).player_id());
    const auto answer = client.Ask<protos::KickMemberResponse>("clanHandler.kickMember", kick);
    EXPECT_EQ(answer.clan().members_size(), joined.clan().members_size());
}

/// Games take the clan in most answers for the player's own.
TEST_F(ClansTest, AnswersContainAClanEvenIfNothingWasDone) {
    // Three requests that can't do anything, for an unknown clan, with empty arguments and by a
    // player without a clan, still have to be answered with a clan message.
    protos::GetClanArgs unknown;
    unknown.set_clan_id("unknown");
    EXPECT_TRUE(client.Ask<protos::GetClanResponse>("clanHandler.getClan", unknown).has_clan());
    EXPECT_TRUE(client.Ask<protos::KickMemberResponse>("clanHandler.kickMember", protos::KickMemberArgs()).has_clan());
    EXPECT_TRUE(Join(client, "unknown").has_clan());
    const std::string own = OpenNeighbourClan();
    ASSERT_TRUE(Join(client, own).approved());
    // The loop includes the player's own clan, so joining it a second time has to be refused too.
    // Each refusal carries the own clan and not the one asked for, since the game would otherwise
    // show the player as a member of the other.
    for (const NeighbourClan& other : NeighbourClans) {
        const auto refused = Join(client, other.id);
        EXPECT_FALSE(refused.success());
        EXPECT_EQ(refused.clan().id(), own);
    }
}

TEST_F(ClansTest, AWarShowsTheOpponentsBadge) {
    Join(client, OpenNeighbourClan());
    const auto war = WaitForWar(client);
    // The badge changes after the war has begun, so the answer has to take it from the rival's
    // present record and not from a copy made at the start.
    metagame->Change([&](Request& request) {
        StoredClan rival(request, std::string(war.opponent_id()));
        rival.Clan().mutable_badge()->set_shape("star");
        rival.Save();
    });
    protos::GetClanWarInfoArgs current;
    // The nil id asks for the current war, as the comparison of the war ids below confirms.
    current.set_war_id(std::string(Engine::NilUuid));
    const auto seen = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfoByID", current);
    EXPECT_EQ(seen.war_id(), war.war_id());
    EXPECT_EQ(seen.opponent_badge().shape(), "star");
}

TEST_F(ClansTest, NewMembersAndClansWaitForTheNextWar) {
    const auto open = std::ranges::find(NeighbourClans, true, &NeighbourClan::takesEverybody);
    Client member = NewPlayer();
    // ASSERT_TRUE leaves only the lambda, which therefore has to return nothing; the test itself
    // goes on after a failure.
    const auto join = [&](Client& player) {
        protos::JoinClanArgs args;
        args.set_clan_id(open->id);
        ASSERT_TRUE(player.Ask<protos::JoinClanResponse>("clanHandler.joinClan", args).approved());
    };
    // Counts 500 points and returns what the war shows for the player afterwards. The player has
    // to be listed among the contributions, because the result of find is used unchecked.
    const auto fight = [&](Client& player) {
        metagame->Change([&](Request& request) { CountMatchForClanWar(request, *request.Find(player.playerId), 500); });
        const auto war = player.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
        EXPECT_EQ(war.status(), "ongoing");
        return std::ranges::find(war.contributions(), player.playerId, &protos::ClanWarPlayerInfo::id)->score();
    };
    join(member);
    // The first loop below leaves a war that may already be running, the second finds the
    // beginning of the next. So member has belonged to the clan since before the war, while client
    // joins a minute after it began.
    const auto isAtWar = [&] {
        return member.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo").status() == "ongoing";
    };
    while (isAtWar()) now += 3600;
    while (!isAtWar()) now += 3600;
    now += 60;
    join(client);
    EXPECT_EQ(fight(member), 500);
    // A score of -1 marks a member who waits for the next war. The 500 points just counted don't
    // change it.
    EXPECT_EQ(fight(client), -1);
    member.Ask("clanHandler.leaveClan");
    join(member);
    // The 500 points from before leaving are kept and 500 are added, so leaving and returning
    // costs a player nothing.
    EXPECT_EQ(fight(member), 1000) << "players who return in the same war fight on";

    Client founder = NewPlayer();
    PrepareFounder(founder);
    protos::CreateClanArgs args;
    args.set_name("Late birds");
    args.set_tag("LTE");
    args.set_auto_join(true);
    founder.Ask<protos::CreateClanResponse>("clanHandler.createClan", args);
    // The other clan is in the middle of its war at this time, but a clan founded now isn't put
    // into one.
    EXPECT_EQ(founder.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo").status(), "none");
}

TEST_F(ClansTest, ALostWarBringsTheLootboxThatWasShown) {
    // Applies an edit to the clan that client belongs to and saves it. The clan is looked up by
    // the player's clan_id on each call, so the helper can be used only once the clan is founded.
    const auto change = [&](const std::function<void(StoredClan&)>& change) {
        metagame->Change([&](Request& request) {
            StoredClan clan(request, request.Find(client.playerId)->player.clan_id());
            change(clan);
            clan.Save();
        });
    };
    PrepareFounder(client);
    protos::CreateClanArgs args;
    args.set_name("Unlucky ones");
    args.set_tag("OUT");
    args.set_auto_join(true);
    client.Ask<protos::CreateClanResponse>("clanHandler.createClan", args);
    // With exactly the honor that silver needs, any loss drops the clan to bronze. The league thus
    // changes at the same moment as the war ends.
    const int silver = metagame->Content().clanLeagues[1].honor;
    change([&](StoredClan& clan) {
        clan.Clan().set_score(silver);
        clan.Clan().set_league("silver");
    });
    // Before a war begins, the answer already tells its start. The clock jumps to a minute after
    // it, and the next request is sent at that time.
    now = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo").start_date() + 60;
    client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    const auto& rewards = metagame->Content().configs.ClanWars().RemoteConfig().rewards;
    // The score counted below is exactly the least that earns this level, so the level shown
    // during the war is known in advance.
    const auto platinum = std::ranges::find(rewards, "PlatinumWar", &ClanWarRewardConfig::type);
    metagame->Change([&](Request& request) {
        CountMatchForClanWar(request, *request.Find(client.playerId), int(platinum->minScore));
    });
    // Gives the opponent far more points than the clan has, so that the war is lost although the
    // clan has reached a high reward level.
    change([](StoredClan& clan) { clan.record.mutable_wars(0)->set_opponent_best_score(1'000'000); });
    const auto war = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    EXPECT_EQ(war.status(), "ongoing");
    EXPECT_EQ(war.reward_level(), "PlatinumWar");
    now = war.end_date();
    const auto result = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    EXPECT_EQ(result.status(), "defeat");
    EXPECT_EQ(client.LogIn().clan().league(), "bronze");
    // The league is bronze by now, but the reward level must still be the one shown while the war
    // ran; working it out again from the new league could promise another lootbox.
    EXPECT_EQ(result.reward_level(), "PlatinumWar");
}

/// The game shows every clan the lootboxes of the highest league.
TEST_F(ClansTest, AnAverageClanReachesTheHighestLeague) {
    Found(client, "Patient ones");
    const auto& leagues = metagame->Content().clanLeagues;
    metagame->Change([&](Request& request) {
        StoredClan clan(request, request.Find(client.playerId)->player.clan_id());
        // Starts with the least honor of the second highest league, so that only the last step up
        // has to be won.
        clan.Clan().set_score(leagues[leagues.size() - 2].honor);
        clan.Save();
    });
    std::string league;
    // Ends when the highest league is reached or after 730 days, so a clan that doesn't climb
    // fails the check below instead of running forever. Outside a war, continue still moves the
    // clock by half a day.
    for (const int64_t end = now + 730 * Day; league != leagues.back().league && now < end; now += Day / 2) {
        const auto war = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
        if (war.status() != "ongoing") continue;
        // The opponents are about as strong as the clan was in its last wars, so it wins half of them.
        metagame->Change(
            [&](Request& request) { CountMatchForClanWar(request, *request.Find(client.playerId), 9000); });
        now = war.end_date();
        league = client.LogIn().clan().league();
    }
    EXPECT_EQ(league, leagues.back().league);
}

TEST_F(ClansTest, UnclaimedLootboxesOfWarsAreSentToTheInbox) {
    Join(client, OpenNeighbourClan());
    // Returns the id of a war that has just ended, with the clock at its end, so the caller
    // decides whether the player claims in time.
    const auto fight = [&] {
        const protos::ClanWarInfo war = WaitForWar(client);
        metagame->Change(
            [&](Request& request) { CountMatchForClanWar(request, *request.Find(client.playerId), 9000); });
        now = war.end_date();
        return std::string(war.war_id());
    };
    const auto letters = [&] {
        const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
        return std::ranges::count(inbox.inboxes(), "clanWars", &protos::InboxMessage::title);
    };
    protos::ClaimRewardsClanWarsArgs claim;
    claim.set_clan_war_id(fight());
    EXPECT_EQ(letters(), 0) << "the hangar still offers them";
    // For a day after the war the lootboxes can be claimed in the hangar; then the letter replaces
    // that offer. The claim below brings nothing, so the player doesn't get them twice.
    now += Day;
    EXPECT_EQ(letters(), 1);
    EXPECT_EQ(client.Ask<protos::ClanWarRewards>("clanWarsHandler.claimRewards", claim).lootboxes_size(), 0);

    // The opposite order: claimed at once, the lootboxes produce no letter a day later, so the
    // count stays at 1.
    claim.set_clan_war_id(fight());
    EXPECT_GT(client.Ask<protos::ClanWarRewards>("clanWarsHandler.claimRewards", claim).lootboxes_size(), 0);
    now += Day;
    EXPECT_EQ(letters(), 1) << "the player has claimed them";

    // Leaving doesn't wait for the day to pass: the letter comes right away and makes 2.
    fight();
    client.Ask<protos::Response>("clanHandler.leaveClan");
    EXPECT_EQ(letters(), 2) << "former members can't claim them in the clan";

    Join(client, OpenNeighbourClan());
    // Here the player leaves while the war still runs. Nothing is sent until its end, then the
    // count rises to 3, and asking again doesn't send a second letter.
    const int64_t end = WaitForWar(client).end_date();
    metagame->Change([&](Request& request) { CountMatchForClanWar(request, *request.Find(client.playerId), 9000); });
    client.Ask<protos::Response>("clanHandler.leaveClan");
    EXPECT_EQ(letters(), 2);
    now = end;
    EXPECT_EQ(letters(), 3) << "the player fought for the clan before leaving it";
    EXPECT_EQ(letters(), 3) << "once";
}

TEST_F(ClansTest, AWarGoesOnIfTheClockWasAhead) {
    Join(client, OpenNeighbourClan());
    const protos::ClanWarInfo war = WaitForWar(client);
    // Honor and past results are noted before any clock error, as the state to which each
    // correction has to return.
    const auto clan = client.LogIn().clan();
    metagame->Change([&](Request& request) { CountMatchForClanWar(request, *request.Find(client.playerId), 500); });
    // Each round shifts the clock, lets the server see the wrong time through a login and a war
    // request, and shifts it back. The errors go both ways, and those of 40 days are far longer
    // than the ones of 3 days, so the war would be over or not begun at the wrong time.
    for (const int64_t error : {3 * Day, -3 * Day, 40 * Day, -40 * Day}) {
        now += error;
        client.LogIn();
        client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
        now -= error;
        const auto running = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
        EXPECT_EQ(running.war_id(), war.war_id()) << error;
        EXPECT_EQ(running.status(), "ongoing") << error;
        EXPECT_EQ(client.LogIn().clan().score(), clan.score()) << error;
        EXPECT_EQ(client.LogIn().clan().war_retrospective(), clan.war_retrospective()) << error;
    }
    metagame->Change([&](Request& request) { CountMatchForClanWar(request, *request.Find(client.playerId), 9000); });
    now = war.end_date();
    const auto result = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    // 500 points from before the clock errors and 9000 from after them. Fewer would mean that the
    // first ones were lost when the war was ended too early.
    EXPECT_EQ(result.contributions(0).score(), 9500);
}

TEST_F(ClansTest, MatchesCountEvenIfTheClockWasSetBackToBeforeTheWar) {
    Join(client, OpenNeighbourClan());
    const protos::ClanWarInfo war = WaitForWar(client);
    Fight(client);
    // The clock now says that the war hasn't begun, though a match was already fought in it. The
    // second match still has to count, which gives 2 x 1000 points.
    now = war.start_date() - 3600;
    Fight(client);
    EXPECT_EQ(client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo").contributions(0).score(), 2000);
}

TEST_F(ClansTest, WarsGoOnSoonAfterOneWasFoughtWhileTheClockWasAhead) {
    Join(client, OpenNeighbourClan());
    WaitForWar(client);
    const int64_t start = now;
    // A war is fought 30 days ahead and leaves a record that lies in the future once the clock is
    // corrected. It must not keep the clan from new wars until that date.
    now += 30 * Day;
    WaitForWar(client);
    metagame->Change([&](Request& request) { CountMatchForClanWar(request, *request.Find(client.playerId), 500); });
    const auto isAtWar = [&] {
        client.LogIn();
        const auto war = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
        // The war fought ahead could still be reported after the correction, so its start has to
        // be in the past for it to count as a current one.
        return war.status() == "ongoing" && war.start_date() <= now;
    };
    // Ten days limit the search, and the check below asks for less than four. The clock is set
    // back to start before the first request.
    for (now = start; !isAtWar() && now < start + 10 * Day;) now += 3600;
    EXPECT_LT(now, start + 4 * Day);
}

TEST_F(ClansTest, MembersWhoJoinedWhileTheClockWasAheadFightInTheNextWar) {
    Client founder = NewPlayer();
    PrepareFounder(founder);
    // Joining and founding happen 200 days ahead, so the dates stored with them lie far in the
    // future after the correction. Compared naively, they would make both players look like
    // latecomers in each war of the next months.
    now += 200 * Day;
    Join(client, OpenNeighbourClan());
    protos::CreateClanArgs args;
    args.set_name("Early birds");
    args.set_tag("ERL");
    args.set_auto_join(true);
    founder.Ask<protos::CreateClanResponse>("clanHandler.createClan", args);
    now -= 200 * Day;
    const int64_t corrected = now;
    for (Client* player : {&client, &founder}) {
        const protos::ClanWarInfo war = WaitForWar(*player);
        // WaitForWar has no limit of its own, so this catches a war that came only after a long
        // wait. Both players share the bound, since the clock isn't reset between them.
        EXPECT_LT(now, corrected + 10 * Day);
        const auto own = std::ranges::find(war.contributions(), player->playerId, &protos::ClanWarPlayerInfo::id);
        ASSERT_NE(own, war.contributions().end());
        EXPECT_EQ(own->score(), 0) << "-1 would mean that they wait for another war";
    }
}

TEST_F(ClansTest, WhoIsAwayForMonthsStillGetsTheirLootboxes) {
    Client other = NewPlayer();
    for (Client* player : {&client, &other}) Join(*player, OpenNeighbourClan());
    const auto war = WaitForWar(other);
    metagame->Change([&](Request& request) { CountMatchForClanWar(request, *request.Find(client.playerId), 9000); });
    // Only other sends requests during these 100 days. The wars go on and old ones drop out of the
    // history, while client, who has earned a reward, isn't heard of.
    for (int day = 0; day < 100; ++day, now += Day) other.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    protos::GetClanWarsHistoryArgs args;
    args.set_clan_id(OpenNeighbourClan());
    const auto history = other.Ask<protos::ClanWarsHistory>("clanWarsHandler.getHistory", args);
    // A precondition of the test: the war must be gone from the history, or the letter below would
    // prove nothing about long absences.
    ASSERT_EQ(std::ranges::count(history.entries(), war.war_id(), &protos::ClanWarsHistoryEntry::war_id), 0);
    const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
    EXPECT_EQ(std::ranges::count(inbox.inboxes(), "clanWars", &protos::InboxMessage::title), 1);
}

// Simulated members are shared among the clans of players. The test follows where they come from:
// new clans get them at once, players' clans keep theirs, and applicants can be approved only
// while nothing ties them to their present clan.
TEST_F(ClansTest, EveryClanOfPlayersFindsMembersForItsWars) {
    Found(client, "First");
    Live(client, 70);
    EXPECT_EQ(SizeOf(client), 20);
    Client second = NewPlayer(), third = NewPlayer(), fourth = NewPlayer();
    // The founder and four others, present in the answer to the founding itself.
    EXPECT_EQ(Found(second, "Second").clan().members_size(), 5);
    EXPECT_EQ(Found(third, "Third").clan().members_size(), 5);
    EXPECT_EQ(Found(fourth, "Fourth").clan().members_size(), 5);
    Client careful = NewPlayer();
    // The clan isn't open, so the four who would have joined apply instead, and the founder is its
    // only member until one is approved.
    const auto applications = Found(careful, "Careful", false).clan().members_applications();
    ASSERT_EQ(applications.size(), 4);
    protos::ApproveClanMemberApplicationArgs approval;
    approval.set_applicant_player_id(applications[0].player_id());
    careful.Ask<protos::ApproveClanMemberApplicationResponse>("clanHandler.approveClanMemberApplication", approval);
    EXPECT_EQ(SizeOf(careful), 2);
    const std::string next(applications[1].player_id());
    Client friendOfNext = NewPlayer();
    // Applicants still belong to another clan while they wait. A player is put into that clan
    // here, so the applicant can't be taken from it any more and the approval below has no effect.
    metagame->Change([&](Request& request) {
        StoredClan clan(request, request.Find(next)->player.clan_id());
        clan.AddMember(*request.Find(friendOfNext.playerId), 0);
        clan.Save();
    });
    approval.set_applicant_player_id(next);
    careful.Ask<protos::ApproveClanMemberApplicationResponse>("clanHandler.approveClanMemberApplication", approval);
    EXPECT_EQ(SizeOf(careful), 2) << "a player has joined the applicant's clan meanwhile";
    const std::string late(applications[2].player_id());
    // Fills the clan to its limit with ids that belong to no account. An approval must then fail
    // before the applicant is taken out of the old clan, or they would end up in none.
    metagame->Change([&](Request& request) {
        StoredClan clan(request, request.Find(careful.playerId)->player.clan_id());
        while (clan.Clan().members_size() < request.content.configs.Clans().MaxMembers()) {
            clan.Clan().add_members()->set_player_id(Engine::NewUuid());
        }
        clan.Save();
    });
    approval.set_applicant_player_id(late);
    careful.Ask<protos::ApproveClanMemberApplicationResponse>("clanHandler.approveClanMemberApplication", approval);
    metagame->Change([&](Request& request) {
        EXPECT_NE(request.Find(late)->player.clan_id(), "") << "the clan is full, so the applicant stays in theirs";
    });
    EXPECT_EQ(SizeOf(client), 20) << "no clan loses members to another player's";
    // Eight days are enough for two wars, and the clan has to keep its five members through them.
    Live(second, 8);
    EXPECT_EQ(SizeOf(second), 5);
    protos::GetClanWarsHistoryArgs args;
    args.set_clan_id(second.LogIn().clan().id());
    EXPECT_GE(second.Ask<protos::ClanWarsHistory>("clanWarsHandler.getHistory", args).entries_size(), 2);

    // In earlier versions, other clans didn't find enough members.
    metagame->Change([&](Request& request) {
        // Removes the member at index 2 until two are left, so the first two entries stay. The id
        // is copied into a string before the removal, because the entry it comes from goes away.
        StoredClan small(request, std::string(args.clan_id()));
        while (small.Clan().members_size() > 2) small.RemoveMember(std::string(small.Clan().members(2).player_id()));
        small.Save();
    });
    Live(second, 4);
    EXPECT_EQ(SizeOf(second), 5);
}

TEST_F(ClansTest, AClanWithoutPlayersWaitsForOneToReturn) {
    const std::string oldClan(Found(client, "First").clan().id());
    const auto war = WaitForWar(client);
    now += 3600;
    // The clan's score one hour into the war, before client adds any points. It serves below to
    // tell whether the simulated members fought on.
    const int64_t before = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo").score(), own = 9000;
    metagame->Change([&](Request& request) { CountMatchForClanWar(request, *request.Find(client.playerId), own); });
    client.Ask("clanHandler.leaveClan");
    std::vector<Client> founders;
    // Six clans take four members each, 24 in all, so there is a strong demand for the members of
    // the clan that has no player left.
    for (int i = 0; i < 6; ++i) {
        founders.push_back(NewPlayer());
        EXPECT_EQ(Found(founders.back(), "Clan " + std::to_string(i)).clan().members_size(), 5);
    }
    now = war.end_date();
    const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
    EXPECT_EQ(std::ranges::count(inbox.inboxes(), "clanWars", &protos::InboxMessage::title), 1);
    // The old clan has no player who could send requests, so another founder's requests have to
    // bring it up to date.
    Live(founders[0], 14);
    metagame->Change([&](Request& request) {
        StoredClan clan(request, oldClan);
        EXPECT_EQ(clan.Clan().members_size(), 1) << "the others have changed to the new clans";
        int64_t total = 0;
        for (auto& player : clan.record.wars(0).scores()) total += player.value();
        // Without client's 9000 points, the rest must be more than ten times the score after the
        // first hour. That holds only if the simulated members stayed until the war was over and
        // didn't leave when the new clans were founded.
        EXPECT_GT(total - own, 10 * before) << "but only after the war";
        // With automatic joining off, the return goes through an application, which nobody in the
        // clan could answer as a player.
        clan.Clan().set_auto_join(false);
        clan.Save();
    });

    Join(client, oldClan);
    client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");  // an open game learns of the answer by this
    const auto told = LastPush<protos::GetClanResponse>(client.playerId, "client.clanHandler.clanStatusUpdate");
    // The returning player is accepted and leads the clan, because only a simulated member was
    // left in it.
    EXPECT_TRUE(told && told->clan().is_owner_player());
    metagame->Change([&](Request& request) {
        StoredClan clan(request, oldClan);
        // Opened again so that new members can join by themselves; four days later there are at
        // least five.
        clan.Clan().set_auto_join(true);
        clan.Save();
    });
    Live(client, 4);
    EXPECT_GE(SizeOf(client), 5);
}

TEST_F(ClansTest, AClanFindsMembersEvenIfManyOthersWereLeft) {
    Found(client, "First");
    const auto war = WaitForWar(client);
    metagame->Change([&](Request& request) { CountMatchForClanWar(request, *request.Find(client.playerId), 9000); });
    client.Ask("clanHandler.leaveClan");
    now = war.end_date();
    Client founder = NewPlayer();
    // Each round founds a clan and abandons it, leaving four simulated members behind, 280 by the
    // end. The next founding must still find four. The names are numbered because a name in use is
    // refused.
    for (int i = 0; i < 70; ++i) {
        ASSERT_EQ(Found(founder, "Clan " + std::to_string(i)).clan().members_size(), 5) << i;
        founder.Ask("clanHandler.leaveClan");
    }
    const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
    // The clan that client fought for was left as well, and 70 others came after it, but its
    // lootboxes still arrive.
    EXPECT_EQ(std::ranges::count(inbox.inboxes(), "clanWars", &protos::InboxMessage::title), 1);
}

TEST_F(ClansTest, EveryActiveClanCanBeFoundAmongManyOthers) {
    constexpr int Active = 60, Dead = 60;
    const int64_t lastWar = now - 3 * Day;
    metagame->Change([&](Request& request) {
        // The active clans have a war of three days ago and the others none, at the same age of
        // 100 days. The language differs too, so that a filter can ask for the inactive ones
        // alone.
        for (int i = 0; i < Active + Dead; ++i) {
            localserver::ClanRecord record;
            record.mutable_clan()->set_id(Engine::NewUuid());
            record.mutable_clan()->set_name(i < Active ? "Active" : "Dead");
            record.mutable_clan()->set_language(i < Active ? "de" : "fr");
            record.mutable_clan()->set_created_at(now - 100 * Day);
            record.mutable_clan()->add_members()->set_player_id(client.playerId);
            if (i < Active) record.add_wars()->set_start(lastWar);
            StoredClan(request, std::move(record)).Save();
        }
    });
    std::set<std::string> seen;
    for (int search = 0; search < 50; ++search) {
        const auto found = client.Ask<protos::SearchClanResponse>("clanHandler.getClanSuggestions");
        // An answer shows 50 of the 60 active clans. None of these places may go to a neighbour or
        // an inactive clan.
        ASSERT_EQ(std::ranges::count(found.clans(), "Active", &protos::Clan::name), 50);
        for (auto& clan : found.clans()) seen.insert(std::string(clan.id()));
    }
    // As one answer leaves out ten clans, the set reaches 60 only if the choice differs between
    // searches.
    EXPECT_EQ(seen.size(), size_t(Active));
    protos::SearchClanArgs french;
    french.set_language_filter("fr");
    // Clans without wars are ranked behind others but not hidden: a search that fits only them
    // still fills 50 places.
    EXPECT_EQ(std::ranges::count(client.Ask<protos::SearchClanResponse>("clanHandler.searchClan", french).clans(),
                                 "Dead", &protos::Clan::name),
              50);
    Client founder = NewPlayer();
    Found(founder, "New");
    const auto found = client.Ask<protos::SearchClanResponse>("clanHandler.getClanSuggestions");
    // A clan just founded has no war to show yet, and must be suggested all the same.
    EXPECT_EQ(std::ranges::count(found.clans(), "New", &protos::Clan::name), 1);
}

TEST_F(ClansTest, AClanIsLedByAPlayerWhoCanDoSo) {
    Client friendOfThem = NewPlayer(), third = NewPlayer();
    // Uses the same name each time on purpose: whether the founding is refused tells whether the
    // old clan still holds the name.
    const auto found = [&](Client& founder) { return Found(founder, "Old friends"); };
    const std::string clanId(found(client).clan().id());
    ASSERT_FALSE(clanId.empty());
    Join(friendOfThem, clanId);
    client.Ask("clanHandler.leaveClan");
    EXPECT_TRUE(friendOfThem.LogIn().clan().is_owner_player()) << "not one of the simulated members";

    EXPECT_FALSE(found(third).error_code().empty()) << "the name is taken";
    friendOfThem.Ask("clanHandler.leaveClan");
    // A player who joins a clan of simulated members leads it immediately, without waiting for a
    // login or a war.
    EXPECT_TRUE(Join(client, clanId).clan().is_owner_player()) << "only simulated members were left";
    Join(friendOfThem, clanId);
    // Disabling an account removes its owner from the clan, so the leadership passes on as if they
    // had left.
    client.Ask("playerHandler.disableAccount");
    const auto clan = friendOfThem.LogIn().clan();
    EXPECT_TRUE(clan.is_owner_player());
    EXPECT_EQ(std::ranges::count(clan.members(), client.playerId, &protos::ClanMember::player_id), 0);

    // In earlier versions, simulated players and deleted accounts could lead a clan.
    Join(third, clanId);
    // Writes a state directly that requests no longer produce: the leader's account is disabled
    // but still in the clan with the owner's role. The next login of another player has to repair
    // it.
    metagame->Change([&](Request& request) {
        StoredClan stored(request, clanId);
        for (auto& member : *stored.Clan().mutable_members()) member.set_role_index(0);
        stored.FindMember(friendOfThem.playerId)->set_role_index(stored.OwnerRole());
        request.Find(friendOfThem.playerId)->record.set_disabled(true);
        stored.Save();
    });
    EXPECT_TRUE(third.LogIn().clan().is_owner_player());
    third.Ask("clanHandler.leaveClan");
    // With the last usable player gone, the name is free again. The new clan gets an id of its own
    // and doesn't revive the old one.
    const auto again = found(third);
    EXPECT_TRUE(again.error_code().empty()) << "the clan was abandoned: " << again.error_code();
    EXPECT_NE(again.clan().id(), clanId);
}

TEST_F(ClansTest, EnoughPlayersTakeOverAClanOfNeighbours) {
    Client second = NewPlayer(), third = NewPlayer(), stranger = NewPlayer();
    const std::string careful = std::ranges::find(NeighbourClans, false, &NeighbourClan::takesEverybody)->id;
    // The check at the top of the loop runs before each join, so it covers zero, one and two
    // players in the clan. Only with the third does the leadership pass, and it goes to client,
    // who came first.
    for (Client* player : {&client, &second, &third}) {
        EXPECT_FALSE(client.LogIn().clan().is_owner_player()) << "the founder still leads it";
        Join(*player, careful);
        EXPECT_TRUE(player->LogIn().clan().has_clan());
    }
    EXPECT_TRUE(client.LogIn().clan().is_owner_player()) << "the oldest member";
    Join(stranger, careful);
    // With a player as leader, the clan no longer accepts applications by itself, so the login
    // that sufficed for the three others brings nothing here.
    EXPECT_FALSE(stranger.LogIn().clan().has_clan()) << "the new leader decides";
    client.Ask("clanHandler.leaveClan");
    EXPECT_TRUE(second.LogIn().clan().is_owner_player()) << "players inherit first";
}

TEST_F(ClansTest, AClockThatWasAheadCostsNoClanItsLeaderOrHonor) {
    Client second = NewPlayer(), third = NewPlayer();
    metagame->Change([&](Request& request) {
        StoredClan clan(request, localserver::ClanRecord());
        clan.Clan().set_id("clan");
        clan.Clan().set_score(500);
        clan.AddMember(*request.Find(client.playerId), clan.OwnerRole());
        for (Client* member : {&second, &third}) clan.AddMember(*request.Find(member->playerId), 0);
        clan.Save();
    });
    // Visits the hangar before the login, so both kinds of request get the chance to change the
    // leader or the honor at the corrected time.
    const auto clan = [&] {
        client.VisitTheHangar();
        return client.LogIn().clan();
    };
    // The two others log in at each step, so the clan keeps enough active members for wars while
    // the clock advances.
    const auto isAtWar = [&] {
        for (Client* member : {&second, &third}) member->LogIn();
        return client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo").status() == "ongoing";
    };
    // Checks both a running war and the time between wars. The honor is read only after the clock
    // has reached that state, since a war on the way may have changed it.
    for (const bool duringWar : {true, false}) {
        while (isAtWar() != duringWar) now += 3600;
        const int honor = clan().score();
        // The errors reach from an hour to just over a year. Only second is seen at the wrong
        // time, so after the correction the leader seems to have been away much longer than
        // second, and must still keep the role.
        for (const int64_t error : {Day / 24, 7 * Day, 70 * Day, 365 * Day, 367 * Day}) {
            now += error;
            second.LogIn();
            second.VisitTheHangar();
            now -= error;
            EXPECT_TRUE(clan().is_owner_player()) << duringWar << " " << error;
            EXPECT_EQ(clan().score(), honor) << duringWar << " " << error;
        }
    }
}

TEST_F(ClansTest, AClanIsNotLedByAPlayerWhoIsBannedForGood) {
    const std::filesystem::path bans = world.Options().data / "shut-out.txt";
    // Replaces the server with one that reads its bans from this file and uses the same database.
    // The two players are created afterwards.
    metagame.emplace(database, "", ServerLimits(), bans);
    Client founder = NewPlayer(), member = NewPlayer();
    metagame->Change([&](Request& request) {
        StoredClan clan(request, localserver::ClanRecord());
        clan.Clan().set_id("clan");
        clan.AddMember(*request.Find(founder.playerId), clan.OwnerRole());
        clan.AddMember(*request.Find(member.playerId), 0);
        clan.Save();
    });
    // The file is replaced as a whole, so each call leaves a single ban in force. Refresh has to
    // report the change before the login, or the old ban would still decide.
    const auto leadsAfter = [&](const std::string& ban) {
        Engine::ReplaceFile(bans, founder.playerId + ban);
        EXPECT_TRUE(metagame->shutOut.Refresh());
        return member.LogIn().clan().is_owner_player();
    };
    // A ban with a date or one for the chat leaves the leader in place; only the bare id, a ban
    // without limits, passes the clan on.
    EXPECT_FALSE(leadsAfter(" 2024-03-08"));
    EXPECT_FALSE(leadsAfter(" chat"));
    EXPECT_TRUE(leadsAfter(""));
}

TEST_F(ClansTest, PlayersLearnAfterALostConnectionWhetherTheyHaveAClan) {
    // Plays a restored connection and reads the push it causes. An empty clan id is sent as well,
    // so that a game learns that it has no clan.
    const auto told = [&] {
        metagame->Return(client.playerId);
        return LastPush<protos::GetClanResponse>(client.playerId, "client.clanHandler.clanStatusUpdate")->clan();
    };
    EXPECT_EQ(told().id(), "");
    // Adds the member directly, without a request by the player, so the game can't know of it
    // until the connection returns.
    metagame->Change([&](Request& request) {
        StoredClan clan(request, OpenNeighbourClan());
        clan.AddMember(*request.Find(client.playerId), 0);
        clan.Save();
    });
    EXPECT_EQ(told().id(), OpenNeighbourClan());
    EXPECT_TRUE(told().has_clan());
}

TEST_F(ClansTest, TheirChatTellsOfNewRanksAndLeagues) {
    std::vector<std::pair<std::string, Engine::Json>> news;
    // Captures what would go to the chat rooms, as pairs of room and message. news is cleared
    // before each part, so that messages from the preparation don't count.
    metagame->say = [&](const std::string& room, const Engine::Json& message) { news.emplace_back(room, message); };
    const std::string room = "clan/" + OpenNeighbourClan();
    Join(client, OpenNeighbourClan());
    const auto war = WaitForWar(client);
    metagame->Change([&](Request& request) {
        StoredClan clan(request, OpenNeighbourClan());
        const auto& leagues = metagame->Content().clanLeagues;
        // One point of honor below the highest league, and the million points make sure of the
        // victory that crosses the line.
        clan.Clan().set_score(leagues.back().honor - 1);
        clan.Clan().set_league(leagues[leagues.size() - 2].league);
        clan.Save();
        CountMatchForClanWar(request, *request.Find(client.playerId), 1'000'000);
    });
    news.clear();
    now = war.end_date();
    client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    ASSERT_EQ(news.size(), 1u);
    EXPECT_EQ(news[0].first, room);
    EXPECT_EQ(news[0].second, Engine::Json({{"type", 107}, {"message", "gold"}}));

    news.clear();
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        // Leaves the player one point short of the next rank: if it needs 1000 and the player has
        // 300, 699 are added, which makes 999. The match that follows then brings exactly the one
        // promotion.
        player.AddExperience(request.content.configs.Ranks().GetByIndex(1)->xpNeeded - player.XP() - 1);
    });
    Fight(client);
    ASSERT_EQ(news.size(), 1u);
    EXPECT_EQ(news[0].second["type"], 105);
    EXPECT_EQ(news[0].second["actor"]["publicID"], client.playerId);
    const auto clan = std::ranges::find(NeighbourClans, OpenNeighbourClan(), &NeighbourClan::id);
    EXPECT_EQ(news[0].second["actor"]["clanTag"], "[" + std::string(clan->tag) + "]");
}

TEST_F(ClansTest, MembersSeeEachOthersProgressAndLooks) {
    Client reader = NewPlayer();
    for (Client* player : {&reader, &client}) Join(*player, OpenNeighbourClan());
    // Reads the last push to reader, who sends no request in between. New values can therefore
    // only come from what client's actions sent to the other members.
    const auto seen = [&] {
        const auto clan =
            LastPush<protos::GetClanResponse>(reader.playerId, "client.clanHandler.clanStatusUpdate")->clan();
        return *std::ranges::find(clan.members(), client.playerId, &protos::ClanMember::player_id);
    };
    const int64_t before = seen().xp();
    Fight(client);
    EXPECT_GT(seen().xp(), before);

    protos::ChangeNameArgs name;
    name.set_name("Falcon");
    client.Ask<protos::ChangeNameResponse>("playerHandler.changeName", name);
    EXPECT_EQ(seen().name(), "Falcon");

    protos::ChangeFlagArgs flag;
    const auto wave = [&](const char* country) {
        flag.set_country_code(country);
        client.Ask<protos::Response>("playerHandler.changeFlag", flag);
    };
    wave("it");
    EXPECT_EQ(seen().flag_id(), "it");
    pushes.clear();
    // The flags alternate and the last one, for i = 199, is "it". Fewer than 100 pushes may reach
    // the reader, but the player's own flag must still be stored at each change.
    for (int i = 0; i < 200; ++i) wave(i % 2 ? "it" : "fr");
    EXPECT_LT(std::ranges::count(pushes, reader.playerId, &SentPush::player), 100) << "too many are bad for the others";
    EXPECT_EQ(client.LogIn().player_flag_id(), "it");
}

TEST_F(ClansTest, OnlyClansWithEnoughActiveMembersFight) {
    // Neither automatic joining nor applications are allowed, so the founder stays the only
    // member.
    PrepareFounder(client);
    protos::CreateClanArgs args;
    args.set_name("Lone wolves");
    args.set_tag("LNE");
    client.Ask<protos::CreateClanResponse>("clanHandler.createClan", args);
    metagame->Change([&](Request& request) {
        StoredClan clan(request, request.Find(client.playerId)->player.clan_id());
        clan.Clan().set_score(100);
        clan.Save();
    });
    const auto status = [&] { return client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo").status(); };
    // Asks 28 times in seven days, and the status has to be "none" each time. The requests also
    // let the server notice each war that is missed.
    for (int hour = 0; hour < 7 * 24; hour += 6, now += 6 * 3600) EXPECT_EQ(status(), "none");
    EXPECT_LT(client.LogIn().clan().eligible_until(), now);
    // Each missed war costs the penalty once, however often the status was asked: with a penalty
    // of 10, the 100 points would become 70.
    EXPECT_EQ(client.LogIn().clan().score(), 100 - 3 * metagame->Content().configs.ClanWars().RemoteConfig().penalty)
        << "three wars were missed";
}

}  // namespace
}  // namespace Stratolance::Local
