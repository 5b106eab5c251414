#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"

namespace Stratolance {

/// Display data of a league.
class LeagueData {
public:
    void Describe(Engine::Fields& fields);

    const std::string& Id() const { return id; }
    /// Name of the picture.
    const std::string& Sprite() const { return sprite; }
    const std::string& LocalizationKey() const { return localizationKey; }
    std::string NameLocalized() const;

private:
    std::string id, sprite, localizationKey;
};

/// Display data of all leagues.
class LeagueCollection {
public:
    void Describe(Engine::Fields& fields);

    /// Returns the leagues in the same order as LeaguesData::Leagues.
    const std::vector<LeagueData>& Leagues() const { return leagues; }
    /// Null if the id is unknown.
    const LeagueData* GetById(std::string_view tierId) const;
    /// Returns the name of the picture for a division. Empty if there is none.
    std::string GetDivisionSprite(int division) const;

private:
    std::vector<LeagueData> leagues;
    std::vector<std::string> divisionImages;
};

}  // namespace Stratolance
