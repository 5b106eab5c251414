#include <gmock/gmock.h>

#include "data/aircraft/AircraftData.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/social/arena.pb.h"
#include "protocol/social/arena_match.pb.h"
#include "protocol/social/clan_war_info.pb.h"
#include "protocol/social/create_clan.pb.h"
#include "standins/metagame/Account.h"
#include "standins/metagame/Request.h"
#include "standins/metagame/RichAccount.h"
#include "standins/metagame/ServerContent.h"
#include "standins/metagame/Support.h"
#include "support/ChangedContent.h"
#include "support/OperatorChanges.h"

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

TEST(ServerContent, NamesTheLineOfAWrongDay) {
    Support::ChangedContent content;
    content.Change("daily-login-rewards.json",
                   [](Engine::Json& tracks) { tracks[0]["rewardsPerDay"]["first"] = Engine::Json::object(); });
    Engine::World world({.content = content.folder});
    EXPECT_THAT([] { ServerContent(""); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(
                    "daily-login-rewards.json:1: 0.rewardsPerDay: \"first\" is not the number of a day")));
}

TEST(ServerContent, NamesTheLineOfAWrongWeekDay) {
    Support::ChangedContent content;
    content.ChangeSections([](Engine::Json& sections) {
        if (sections.contains("ClanWars")) sections["ClanWars"]["Events"][1]["WeekDay"] = 7;
    });
    Engine::World world({.content = content.folder});
    EXPECT_THAT([] { ServerContent(""); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(
                    "social.json:1: ClanWars.Events.1.WeekDay: a day of the week is a number from 0")));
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

/// A server whose operator changes the configuration while the players are away.
struct ChangedServerTest : MetagameTest {
    ChangedServerTest() {
        database = world.Options().data / "metagame.db";
        StartMetagame();
        client.CreateAccount();
    }
    ~ChangedServerTest() override { metagame.reset(); }

    protos::AuthenticateResponse LogInAfter(const std::function<void(Engine::Json& sections)>& change) {
        content.ChangeSections(change);
        metagame.reset();
        changed.reset();
        changed.emplace(Engine::WorldOptions{.content = content.folder});
        changed->Time().SetWallClock([this] { return Engine::DateTime::FromUnixSeconds(now); });
        StartMetagame();
        return client.LogIn();
    }

    Support::ChangedContent content;
    std::optional<Engine::World> changed;
    Client client{*this, {}, {}};
};

TEST_F(ChangedServerTest, DecalsBeyondALowerLimitAreTakenOffButKept) {
    metagame->Change([&](Request& request) {
        for (const char* id : {"bullseye", "clover"}) {
            protos::Decal& decal = *request.Find(client.playerId)->player.add_decals();
            decal.set_id(id);
            decal.set_aircraft_id("dart");
            decal.set_selected(true);
            decal.set_created_at_unix(now);
            decal.set_effect_time(Day);
        }
    });
    const auto player = LogInAfter([](Engine::Json& sections) {
        if (sections.contains("Decals")) sections["Decals"]["MaxEquipped"] = 1;
    });
    ASSERT_EQ(player.decals_size(), 2);
    EXPECT_TRUE(player.decals(0).selected());
    EXPECT_FALSE(player.decals(1).selected());
}

TEST_F(ChangedServerTest, LootboxesOfAWithdrawnQualityCanBeOpened) {
    std::string silver;
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        player.player.clear_lootboxes();
        silver = player.AddLootbox("Silver").lootbox_id();
        player.AddLootbox("Diamond");
        player.StartDelivery(silver, DeliveryType::Lootbox, 3600);
    });
    Engine::Json all;
    auto player = LogInAfter([&](Engine::Json& sections) {
        if (!sections.contains("Lootbox")) return;
        all = sections["Lootbox"]["Qualities"];
        for (const char* withdrawn : {"Silver", "Diamond"}) sections["Lootbox"]["Qualities"].erase(withdrawn);
    });
    ASSERT_EQ(player.lootboxes_size(), 2);
    EXPECT_EQ(player.lootboxes(0).quality(), "Gold") << "the next better one";
    EXPECT_EQ(player.lootboxes(1).quality(), "Platinum") << "the best one";
    EXPECT_EQ(player.pending_deliveries_size(), 1);

    const auto setQualities = [](const Engine::Json& qualities) {
        return [&qualities](Engine::Json& sections) {
            if (sections.contains("Lootbox")) sections["Lootbox"]["Qualities"] = qualities;
        };
    };
    player = LogInAfter(setQualities(Engine::Json::object()));
    EXPECT_EQ(player.lootboxes_size(), 0);
    EXPECT_EQ(player.pending_deliveries_size(), 0) << "it would block all others";
    EXPECT_EQ(LogInAfter(setQualities(all)).lootboxes_size(), 2) << "they were only set aside";
}

TEST_F(ChangedServerTest, NobodyLosesARankOrItsReward) {
    const auto setRanks = [&](std::map<std::string, int64_t> xpNeeded) {
        content.Change("rankdata.json", [&](Engine::Json& ranks) {
            for (auto& rank : ranks) {
                if (xpNeeded.contains(rank["Id"])) rank["XpNeeded"] = xpNeeded[rank["Id"]];
            }
        });
        return LogInAfter([](auto&) {});
    };
    const auto letters = [&] {
        std::vector<int64_t> coins;
        const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
        for (auto& letter : inbox.inboxes()) {
            if (letter.title() == "promoted") coins.push_back(letter.rewards().soft());
        }
        return coins;
    };
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        player.AddExperience(5500);
        player.RememberRank();
    });
    EXPECT_EQ(setRanks({{"wingman", 6000}}).player_xp(), 6000) << "ranks need more now";
    EXPECT_THAT(letters(), testing::IsEmpty());
    EXPECT_EQ(setRanks({{"wingman2", 6000}}).player_xp(), 6000) << "ranks need less now";
    EXPECT_THAT(letters(), testing::ElementsAre(1000));

    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        player.AddExperience(300'000 - player.XP());
        player.record.clear_rank();  // like an account from an earlier version, in which this was the rank "ace3"
    });
    EXPECT_EQ(client.LogIn().player_xp(), 300'000);
    client.LogIn();
    EXPECT_THAT(letters(), testing::UnorderedElementsAre(1000, 15'000 + 8000)) << "for colonel and colonel2, once";
}

TEST_F(ChangedServerTest, ClansKeepTheirOwnerAndTheirWar) {
    metagame->Change([&](Request& request) { request.Find(client.playerId)->AddExperience(5000); });
    protos::CreateClanArgs args;
    args.set_name("Constant");
    args.set_tag("CST");
    args.set_auto_join(true);
    client.Ask<protos::CreateClanResponse>("clanHandler.createClan", args);
    const auto setRoles = [](int count) {
        return [count](Engine::Json& sections) {
            if (!sections.contains("Clan")) return;
            Engine::Json& roles = sections["Clan"]["Roles"];
            while (int(roles.size()) > count) roles.erase(size_t(1));
            while (int(roles.size()) < count) roles.insert(roles.begin() + 1, roles[1]);
        };
    };
    for (const int roles : {5, 3, 4}) {
        const auto clan = LogInAfter(setRoles(roles)).clan();
        EXPECT_TRUE(clan.is_owner_player()) << roles;
        const auto isOwner = [&](auto& member) { return member.role_index() >= roles - 1; };
        EXPECT_EQ(std::ranges::count_if(clan.members(), isOwner), 1) << roles;
    }

    const auto war = [&] { return client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo"); };
    while (war().status() != "ongoing") now += 3600;
    const protos::ClanWarInfo running = war();
    for (const int minutes : {60, -120}) {
        LogInAfter([&](Engine::Json& sections) {
            if (!sections.contains("ClanWars")) return;
            for (auto& event : sections["ClanWars"]["Events"]) {
                event["StartTime"] = event["StartTime"].get<int>() + minutes;
            }
        });
        now += 3 * 3600;
        EXPECT_EQ(war().war_id(), running.war_id()) << minutes;
    }
    now = running.end_date() + 60;
    EXPECT_EQ(war().war_id(), running.war_id()) << "the next war begins on another day";
}

TEST_F(ChangedServerTest, BoughtArenaAttemptsCountWhenThereAreFewerFreeOnes) {
    protos::SimulateArenaMatchRequest fight;
    auto arena = client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    fight.set_defender_player_id(std::string(arena.challenge_lineup(0).player_id()));
    for (int i = 0; i < arena.match_daily_limit(); ++i)
        client.Ask<protos::ArenaMatchResponse>("arenaHandler.simulateMatch", fight);
    content.Change("server/arena.json", [](Engine::Json& rules) { rules["freeAttempts"] = 3; });
    LogInAfter([](auto&) {});
    arena = client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    EXPECT_EQ(arena.daily_match_count_data().free_match_count(), 0);
}

TEST_F(ChangedServerTest, WithoutFreeItemsThereIsNone) {
    EXPECT_FALSE(client.LogIn().free_item().type().empty());
    content.Change("server/free-items.json", [](Engine::Json& items) { items = Engine::Json::array(); });
    EXPECT_TRUE(LogInAfter([](auto&) {}).free_item().type().empty());
    EXPECT_EQ(client.ErrorOf("freeItemHandler.claim", protos::Response()), Codes::BadRequest);
}

/// Counts what the player owns and would miss.
std::map<std::string, int64_t> PossessionsOf(const localserver::AccountRecord& record) {
    const protos::AuthenticateResponse& player = record.player();
    std::map<std::string, int64_t> owned{
        {"coins", player.player_soft_currency()},    {"diamonds", player.player_hard_currency()},
        {"experience", player.player_xp()},          {"tier", player.tier()},
        {"lootboxes", player.lootboxes_size()},      {"club", player.div_aduz_pass_until()},
        {"piggy bank", record.piggy_bank().points()}};
    for (auto& one : player.player_currencies()) owned[std::string(one.key())] += one.value();
    for (auto& item : player.consumables()) owned[std::string(item.item_id())] += item.amount();
    for (auto& aircraft : player.aircrafts()) {
        int64_t& levels = owned["aircraft " + std::string(aircraft.aircraft_id())];
        levels = 1;
        for (auto& part : aircraft.upgrades()) levels += part.value();
    }
    for (auto& decal : player.decals()) owned["decal " + std::string(decal.id())] += decal.effect_time();
    for (auto& paint : player.paint_jobs()) {
        ++owned["paint job " + std::string(paint.id()) + " of " + std::string(paint.aircraft_id())];
    }
    for (auto& contract : record.contracts()) {
        owned["contract " + std::string(contract.key())] = 1 + contract.value().level();
    }
    for (auto& pass : record.battle_passes()) {
        owned["battle pass " + std::to_string(pass.id())] = pass.experience() + pass.premium();
    }
    for (auto& track : record.reward_tracks()) {
        owned["calendar " + std::string(track.track_id())] = track.daily_rewards_size();
    }
    for (auto& letter : record.inbox().inboxes()) owned["letter " + std::string(letter.inbox_id())] = 1;
    return owned;
}

/// Lets an operator change any of the configuration files while a rich player is away, and restore it later.
struct OperatorTest : ChangedServerTest {
    OperatorTest() {
        metagame->Change([this](Request& request) { GiveEverything(request, *request.Find(client.playerId)); });
        client.LogIn();
        client.VisitTheHangar();
        metagame.reset();
        std::filesystem::copy_file(database, saved);
        Return();
        before = Possessions();
    }

    void Return() {
        LogInAfter([](auto&) {});
        client.VisitTheHangar();
    }

    std::map<std::string, int64_t> Possessions() {
        std::map<std::string, int64_t> owned;
        metagame->Change([&](Request& request) { owned = PossessionsOf(request.Find(client.playerId)->record); });
        return owned;
    }

    /// Returns what is wrong. Empty if the server names the file and the line of a mistake, or if the player loses
    /// nothing.
    std::string Try(const std::vector<Support::OperatorChange>& changes) {
        metagame.reset();
        std::filesystem::copy_file(saved, database, std::filesystem::copy_options::overwrite_existing);
        std::string problem;
        bool isMistake = false;
        for (const auto& change : changes) content.Change(change.file, change.apply);
        try {
            Return();
            NewPlayer().VisitTheHangar();
        } catch (const std::exception& error) {
            isMistake = !metagame && std::ranges::any_of(changes, [&](auto& change) {
                const std::string file = (content.folder / "configuration" / change.file).string();
                return std::string(error.what()).starts_with(file + ":");
            });
            if (!isMistake) problem = error.what();
        }
        for (const auto& change : changes) content.Restore(change.file);
        if (isMistake || !problem.empty()) return problem;
        Return();
        const auto now = Possessions();
        for (const auto& [name, amount] : before) {
            const auto left = now.find(name);
            const int64_t rest = left == now.end() ? 0 : left->second;
            if (rest < amount) problem += name + ": " + std::to_string(rest) + " of " + std::to_string(amount) + "; ";
        }
        return problem;
    }

    const std::filesystem::path saved = world.Options().data / "saved.db";
    std::map<std::string, int64_t> before;
};

TEST_F(OperatorTest, NobodyLosesAnythingThroughAChange) {
    constexpr size_t Some = 10;
    for (const Support::OperatorChange& change : Support::OperatorChanges::Chosen(Some)) {
        EXPECT_EQ(Try({change}), "") << change.name;
    }
}

TEST_F(OperatorTest, NumbersMayBeInQuotes) {
    for (const auto& change : Support::OperatorChanges::QuotedNumbers()) content.Change(change.file, change.apply);
    EXPECT_NO_THROW(Return());
    EXPECT_EQ(Possessions(), before);
    EXPECT_NO_THROW(NewPlayer().VisitTheHangar());
}

}  // namespace
}  // namespace Stratolance::Local
