#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// A rank of the ladder. Players have no rank of their own: their experience tells it.
struct Rank {
    std::string id, name;
    /// Part of the keys of the rank's texts and of its picture's name.
    std::string abbreviation;
    int16_t gradeNumber = 0;
    /// The experience at which the rank begins.
    int64_t xpNeeded = 0;
    /// A step of the ladder; the ranks after it are its further grades.
    bool major = false;
    int hardCurrencyReward = 0, softCurrencyReward = 0;
    /// The tier of aircraft that the rank unlocks; 0 for none.
    int tierUnlock = 0;

    void Describe(Engine::Fields& fields);

    /// With the grade.
    std::string FullName() const;
    std::string DisplayName() const;
    /// "CPT (2)"
    std::string AbbreviationDisplay() const;
    std::string AbbreviationDisplayNoGrade() const;
    /// The name of the insignia's picture.
    std::string Sprite() const { return "Ranks/" + abbreviation; }
    /// Lies on that one and tells the grades of a rank apart.
    std::string GradeSprite() const { return "Ranks/Grade" + std::to_string(gradeNumber); }
};

/// The table of ranks, ordered by the experience that they need.
class RankData : public RemoteConfigurableData<std::vector<Rank>> {
public:
    static constexpr int InvalidIndex = -1;

    const std::vector<Rank>& Ranks() const { return RemoteConfig(); }

    // Null, or InvalidIndex, when there is no such rank

    const Rank* GetByIndex(int index) const;
    const Rank* GetFirst() const { return GetByIndex(0); }
    int GetIndexByXP(int64_t xp) const;
    const Rank* GetByXp(int64_t xp) const { return GetByIndex(GetIndexByXP(xp)); }
    const Rank* GetNext(const Rank& rank) const;
    const Rank* GetNextMajor(const Rank& rank) const;
    /// The rank itself if it is a major one.
    const Rank* GetPrevMajor(const Rank& rank) const;
    const Rank* GetRankThatUnlocksTier(int tier) const;

    /// The highest tier of aircraft that a player of this rank may have. At least 1, also without a rank.
    int GetTierUnlockedByRank(const Rank* rank) const;

private:
    /// Also of a rank from an earlier table.
    int IndexOf(const Rank& rank) const;
};

}  // namespace Stratolance
