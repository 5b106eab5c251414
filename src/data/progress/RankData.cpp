/*
 * Finds ranks in the configured table and builds their localized names. Most lookups turn a rank
 * or an amount of experience into an index, move along the table from there, and let GetByIndex
 * turn an index outside of it into null. The pointers they return point into the table itself.
 */
#include "data/progress/RankData.h"

#include <algorithm>

#include "data/Services.h"
#include "data/economy/Reward.h"
#include "engine/base/Text.h"

using Stratolance::Services::GetLocalizedString;

namespace Stratolance {

void Rank::Describe(Engine::Fields& fields) {
    fields("Id", id)("Name", name)("Abbreviation", abbreviation)("GradeNumber", gradeNumber)("XpNeeded", xpNeeded);
    fields("Major", major)("HardCurrencyReward", hardCurrencyReward)("SoftCurrencyReward", softCurrencyReward);
    fields("TierUnlock", tierUnlock);
}

Reward Rank::RewardForPromotion() const {
    Reward reward;
    reward.currency.hard = hardCurrencyReward;
    return reward;
}

std::string Rank::FullName() const {
    return Engine::Trim(GetLocalizedString("rankName_" + abbreviation, {gradeNumber}));
}
std::string Rank::DisplayName() const {
    // The empty text takes the place of the grade, and Trim removes a space left at either end.
    return Engine::Trim(GetLocalizedString("rankName_" + abbreviation, {""}));
}
std::string Rank::AbbreviationDisplay() const {
    return Engine::Format("{0} ({1})", AbbreviationDisplayNoGrade(), gradeNumber);
}
std::string Rank::AbbreviationDisplayNoGrade() const {
    return GetLocalizedString("rankAbbreviation_" + abbreviation);
}

const Rank* RankData::GetByIndex(int index) const {
    return index >= 0 && size_t(index) < Ranks().size() ? &Ranks()[size_t(index)] : nullptr;
}

// Finds the first rank that needs more than xp and steps back by one. If ranks need 0, 100 and
// 250, then 100 xp gives 2 - 1 = 1. Less xp than the first rank needs gives -1, which is
// InvalidIndex. The table must be sorted by xpNeeded.
int RankData::GetIndexByXP(int64_t xp) const {
    auto above = std::upper_bound(Ranks().begin(), Ranks().end(), xp,
                                  [](int64_t value, const Rank& rank) { return value < rank.xpNeeded; });
    return int(above - Ranks().begin()) - 1;
}

int RankData::IndexOf(const Rank& rank) const {
    auto found = std::find_if(Ranks().begin(), Ranks().end(), [&](const Rank& one) { return one.id == rank.id; });
    return found == Ranks().end() ? InvalidIndex : int(found - Ranks().begin());
}

const Rank* RankData::GetNext(const Rank& rank) const {
    int index = IndexOf(rank);
    return index == InvalidIndex ? nullptr : GetByIndex(index + 1);
}

const Rank* RankData::GetNextMajor(const Rank& rank) const {
    int index = IndexOf(rank);
    // Without this check, the search would start at -1 + 1 = 0 and return the first major rank.
    if (index == InvalidIndex) return nullptr;
    // Steps before it tests, so that a major rank isn't returned as its own successor.
    do ++index;
    while (size_t(index) < Ranks().size() && !Ranks()[size_t(index)].major);
    return GetByIndex(index);
}

const Rank* RankData::GetPrevMajor(const Rank& rank) const {
    // An unknown rank starts at -1, which skips the loop and gives null.
    int index = IndexOf(rank);
    while (index >= 0 && !Ranks()[size_t(index)].major) --index;
    return GetByIndex(index);
}

const Rank* RankData::GetRankThatUnlocksTier(int tier) const {
    auto found = std::find_if(Ranks().begin(), Ranks().end(), [&](const Rank& one) { return one.tierUnlock == tier; });
    return found == Ranks().end() ? nullptr : &*found;
}

int RankData::GetTierUnlockedByRank(const Rank* rank) const {
    int tier = 1;
    // Looks at all lower ranks too, because a rank that unlocks nothing keeps what they unlocked.
    // With unlocks 0, 2, 0, the third rank gives 2.
    for (int index = rank ? IndexOf(*rank) : InvalidIndex; index >= 0; --index) {
        tier = std::max(tier, Ranks()[size_t(index)].tierUnlock);
    }
    return tier;
}

}  // namespace Stratolance
