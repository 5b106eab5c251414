/*
 * Checks how a rank table answers lookups by experience, position and tier, and which names a rank
 * builds for display. The fixture fills the table with four records before a test starts, so
 * expected results are positions 0 to 3 of that list. Two records share a threshold and two share
 * a tier, which pins down how ties are settled.
 */
#include "data/Support.h"
#include "data/progress/RankData.h"

using namespace Stratolance;

namespace {

class RankTest : public DataTest {
protected:
    RankTest() {
        ranks.SetDefault(Engine::ParseJson(R"([
            {"Id": "a", "XpNeeded": 10},
            {"Id": "b", "XpNeeded": 100, "Major": true, "TierUnlock": 3},
            {"Id": "c", "XpNeeded": 100, "TierUnlock": 2, "Abbreviation": "CPT", "GradeNumber": 2},
            {"Id": "d", "XpNeeded": 500, "Major": true, "TierUnlock": 3}])"));
    }
    static std::string Id(const Rank* rank) { return rank ? rank->id : "none"; }

    RankData ranks;
};

}  // namespace

TEST_F(RankTest, FindsTheRankForAnAmountOfExperience) {
    // The result is the last rank whose threshold is reached: 99 still gives 0, and 100 gives 2
    // because c ties with b and comes later.
    for (auto [xp, index] : {std::pair(9, -1), {10, 0}, {99, 0}, {100, 2}, {499, 2}, {500, 3}, {9999, 3}}) {
        EXPECT_EQ(ranks.GetIndexByXP(xp), index) << xp;
    }
    EXPECT_EQ(Id(ranks.GetByXp(9)), "none");
    EXPECT_EQ(Id(ranks.GetByIndex(4)), "none");
    EXPECT_EQ(RankData().GetIndexByXP(5), RankData::InvalidIndex);
    EXPECT_EQ(RankData().GetFirst(), nullptr);
}

TEST_F(RankTest, FindsNextAndPreviousRanks) {
    const Rank *a = ranks.GetByIndex(0), *b = ranks.GetByIndex(1), *c = ranks.GetByIndex(2), *d = ranks.GetByIndex(3);
    EXPECT_EQ(ranks.GetNext(*a), b);
    EXPECT_EQ(ranks.GetNext(*d), nullptr);
    EXPECT_EQ(ranks.GetNextMajor(*b), d);
    EXPECT_EQ(ranks.GetNextMajor(*d), nullptr);
    EXPECT_EQ(ranks.GetPrevMajor(*a), nullptr);
    EXPECT_EQ(ranks.GetPrevMajor(*c), b);
    // GetPrevMajor counts the given rank itself, unlike GetNextMajor, which skips it.
    EXPECT_EQ(ranks.GetPrevMajor(*d), d);
    EXPECT_EQ(ranks.GetRankThatUnlocksTier(3), b);
    EXPECT_EQ(ranks.GetRankThatUnlocksTier(9), nullptr);
    EXPECT_EQ(ranks.GetTierUnlockedByRank(a), 1);
    // c itself unlocks tier 2, but b before it has already unlocked 3, and the higher one counts.
    EXPECT_EQ(ranks.GetTierUnlockedByRank(c), 3);
    EXPECT_EQ(ranks.GetTierUnlockedByRank(nullptr), 1);
    // A rank whose id is not in the table is treated like null.
    Rank gone{.id = "gone"};
    EXPECT_EQ(ranks.GetTierUnlockedByRank(&gone), 1);
}

TEST_F(RankTest, ReturnsNamesOfRanks) {
    const Rank& rank = *ranks.GetByIndex(2);
    EXPECT_EQ(rank.FullName(), "rankName_CPT");
    EXPECT_EQ(rank.AbbreviationDisplay(), "rankAbbreviation_CPT (2)");
    EXPECT_EQ(rank.Sprite(), "Ranks/CPT");
}
