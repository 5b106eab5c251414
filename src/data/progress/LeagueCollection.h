#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"

namespace Stratolance {

/// The looks of a league's tier.
class LeagueData {
public:
    void Describe(Engine::Fields& fields);

    const std::string& Id() const { return id; }
    /// The name of a picture.
    const std::string& Sprite() const { return sprite; }
    const std::string& LocalizationKey() const { return localizationKey; }
    std::string NameLocalized() const;

private:
    std::string id, sprite, localizationKey;
};

/// The looks of all leagues.
class LeagueCollection {
public:
    void Describe(Engine::Fields& fields);

    /// In the order of the configured tiers.
    const std::vector<LeagueData>& Leagues() const { return leagues; }
    /// Null for an unknown id.
    const LeagueData* GetById(std::string_view tierId) const;
    /// Empty when there is none.
    std::string GetDivisionSprite(int division) const;

private:
    std::vector<LeagueData> leagues;
    std::vector<std::string> divisionImages;
};

}  // namespace Stratolance
