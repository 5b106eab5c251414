/*
 * Checks the rules of clans: rights by role, the weekly war, the boxes a war earns, leagues and
 * badges. Roles, leagues and badge parts are loaded from short JSON texts, and some lookups are
 * also made before loading to fix what an empty collection returns. The war reads the current time
 * itself, so its test sets the clock before each case.
 */
#include <gtest/gtest.h>

#include "data/Support.h"
#include "data/social/ClanBadgeCollection.h"
#include "data/social/ClanData.h"
#include "data/social/ClanWarsData.h"

using namespace Stratolance;

using ClanTest = DataTest;

TEST_F(ClanTest, GrantsRightsByRole) {
    ClanData clans;
    // Before the roles are loaded, a role without a name is returned.
    EXPECT_EQ(clans.GetRoleByIndex(1).name, "");
    clans.Load(Engine::FromJson<ClanConfig>(
        R"({"Roles": [{"Name": "Member"}, {"Name": "Advisor"}, {"Name": "Vice"}, {"Name": "Owner"}]})"));
    // Matches the order of the roles above, whose index is their rank.
    enum { Member, Advisor, Vice, Owner };
    // A vice may act on lower roles only, and can't promote an advisor, who would then be a vice
    // too. An owner may act on anyone, even on another owner. Advisors and members have none of
    // the three rights.
    struct {
        int role, other;
        bool bans, promotes, demotes;
    } cases[] = {{Owner, Vice, true, true, true},      {Owner, Owner, true, true, true},
                 {Vice, Member, true, true, true},     {Vice, Advisor, true, false, true},
                 {Vice, Vice, false, false, false},    {Advisor, Member, false, false, false},
                 {Member, Member, false, false, false}};
    for (auto& [role, other, bans, promotes, demotes] : cases) {
        EXPECT_EQ(clans.CanRoleBanOther(role, other), bans) << role << other;
        EXPECT_EQ(clans.CanRolePromoteOther(role, other), promotes) << role << other;
        EXPECT_EQ(clans.CanRoleDemoteOther(role, other), demotes) << role << other;
    }
    EXPECT_FALSE(clans.CanRoleApproveNewMembers(Member));
    EXPECT_TRUE(clans.CanRoleApproveNewMembers(Advisor));
    EXPECT_TRUE(clans.IsNextRoleOwner(Vice));
    EXPECT_FALSE(clans.IsNextRoleOwner(Owner));
    EXPECT_FALSE(clans.HasNextRole(Owner));
    // Indexes outside the list are moved to its nearest end.
    EXPECT_EQ(clans.GetRoleByIndex(-5).name, "Member");
    EXPECT_EQ(clans.GetRoleByIndex(9).name, "Owner");
}

TEST_F(ClanTest, SchedulesAWarEveryWeek) {
    using Engine::DateTime;
    // Every Monday at minute 1200 of the day, 20:00, for 120 minutes, so until 22:00.
    ClanWar war{.weekDay = 1, .startTime = 1200, .duration = 120};
    struct {
        DateTime now, start, next, lastEnd;
    } cases[] = {
        {DateTime(2024, 3, 6, 10), DateTime(2024, 3, 4, 20), DateTime(2024, 3, 11, 20), DateTime(2024, 3, 4, 22)},
        {DateTime(2024, 3, 4, 19), DateTime(2024, 3, 4, 20), DateTime(2024, 3, 4, 20), DateTime(2024, 2, 26, 22)},
        {DateTime(2024, 3, 4, 21), DateTime(2024, 3, 4, 20), DateTime(2024, 3, 11, 20), DateTime(2024, 3, 4, 22)},
        {DateTime(2024, 3, 3, 12), DateTime(2024, 3, 4, 20), DateTime(2024, 3, 4, 20), DateTime(2024, 2, 26, 22)}};
    // StartDate is the start in the current week, which begins on Sunday: on Sunday, 3 March it
    // already gives Monday, 4 March. While a war runs, as on Monday at 21:00, NextStartDate is a
    // week later and LastEndDate is the coming end of the running war.
    for (auto& [now, start, next, lastEnd] : cases) {
        SetTime(now);
        EXPECT_EQ(war.StartDate(), start) << now.ToString();
        EXPECT_EQ(war.NextStartDate(), next) << now.ToString();
        EXPECT_EQ(war.LastEndDate(), lastEnd) << now.ToString();
    }
}

TEST_F(ClanTest, WarBoxesDependOnTheShareOfPoints) {
    // More than double the opponent's points earns 3 boxes, at least as many 2, at least half 1.
    // Without any points there are none, though 0:0 is a draw, and a single point against 0 earns
    // 3.
    const std::tuple<int64_t, int64_t, int> cases[] = {{201, 100, 3}, {200, 100, 2}, {100, 100, 2}, {50, 100, 1},
                                                       {49, 100, 0},  {0, 0, 0},     {1, 0, 3}};
    for (auto& [score, opponentScore, boxes] : cases) {
        EXPECT_EQ(ClanWarBoxes(score, opponentScore), boxes) << score << ":" << opponentScore;
    }
}

TEST_F(ClanTest, FindsTheLeagueOfAClan) {
    ClanWarsData wars;
    wars.Load(Engine::FromJson<ClanWarsConfig>(
        R"({"Leagues": {"bronze": {"Level": 1}, "gold": {"Level": 3, "Bonus": 0.5}, "elite": {"Level": 3}}})"));
    // A clan without a league is on level 1, but a league that isn't configured has level 0.
    EXPECT_EQ(wars.GetClanLeagueLevel(""), 1);
    EXPECT_EQ(wars.GetClanLeagueBonus("gold"), 0.5f);
    EXPECT_EQ(wars.GetClanLeagueLevel("tin"), 0);
    // Two leagues share level 3, and gold is the one expected. No league has level 2, which gives
    // an empty name.
    EXPECT_EQ(wars.GetClanLeague(3), "gold");
    EXPECT_EQ(wars.GetClanLeague(2), "");
}

TEST_F(ClanTest, ReplacesUnknownPartsOfBadges) {
    ClanBadgeCollection badges;
    EXPECT_EQ(badges.GetShape("shape-1"), "");
    Engine::ReadJson(R"({"shapeSprites": ["shape-1", "shape-2"], "symbolSprites": ["symbol-1"]})", badges);
    EXPECT_EQ(badges.GetShape("shape-2"), "shape-2");
    // An unknown part is replaced by the first one of its list.
    EXPECT_EQ(badges.GetSymbol("dragon"), "symbol-1");
    EXPECT_EQ(badges.Colors().size(), 12u) << "the content doesn't replace them";
    // Reading into the same collection again overwrites only the fields that the JSON contains.
    Engine::ReadJson(R"({"Colors": ["00ff00"]})", badges);
    EXPECT_EQ(badges.Colors(), std::vector<std::string>{"00ff00"});
}
