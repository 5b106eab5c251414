#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct Reward;

/// A rank. A player's rank isn't stored, but calculated from their experience.
struct Rank {
    std::string id, name;
    /// Part of the rank's localization keys and of the name of its picture.
    std::string abbreviation;
    int16_t gradeNumber = 0;
    /// Minimum experience of the rank.
    int64_t xpNeeded = 0;
    /// Whether this is the first grade of a rank. The entries that follow are its higher grades.
    bool major = false;
    int hardCurrencyReward = 0, softCurrencyReward = 0;
    /// Tier of aircraft that the rank unlocks. 0 if it unlocks none.
    int tierUnlock = 0;

    void Describe(Engine::Fields& fields);

    /// Returns what players get when they reach the rank.
    Reward RewardForPromotion() const;
    /// Returns the name with the grade.
    std::string FullName() const;
    std::string DisplayName() const;
    /// Returns the abbreviation with the grade, such as "CPT (2)".
    std::string AbbreviationDisplay() const;
    std::string AbbreviationDisplayNoGrade() const;
    /// Returns the name of the insignia's picture.
    std::string Sprite() const { return "Ranks/" + abbreviation; }
    /// Returns the name of the picture that is drawn over the insignia to show the grade.
    std::string GradeSprite() const { return "Ranks/Grade" + std::to_string(gradeNumber); }
};

/// The table of all ranks, ordered by their minimum experience.
class RankData : public RemoteConfigurableData<std::vector<Rank>> {
public:
    static constexpr int InvalidIndex = -1;

    const std::vector<Rank>& Ranks() const { return RemoteConfig(); }

    // The following functions return null or InvalidIndex if there is no such rank.

    const Rank* GetByIndex(int index) const;
    const Rank* GetFirst() const { return GetByIndex(0); }
    int GetIndexByXP(int64_t xp) const;
    const Rank* GetByXp(int64_t xp) const { return GetByIndex(GetIndexByXP(xp)); }
    const Rank* GetNext(const Rank& rank) const;
    const Rank* GetNextMajor(const Rank& rank) const;
    /// Returns the rank itself if it is a major one.
    const Rank* GetPrevMajor(const Rank& rank) const;
    const Rank* GetRankThatUnlocksTier(int tier) const;

    /// Returns the highest tier of aircraft that players of this rank can get. Returns 1 if the rank is null.
    int GetTierUnlockedByRank(const Rank* rank) const;

private:
    /// Searches by id, so that it also finds a rank from an earlier version of the table.
    int IndexOf(const Rank& rank) const;
};

}  // namespace Stratolance
