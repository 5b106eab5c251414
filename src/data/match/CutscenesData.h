#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/match/Team.h"
#include "engine/base/Describe.h"

namespace Stratolance {

struct Cutscene {
    /// Positions, indexed by Team. The first position is for Team::None and isn't used.
    std::vector<Engine::Vector3> positionByTeam;
    void Describe(Engine::Fields& fields) { fields("PositionByTeam", positionByTeam); }
};

/// Places of the cutscenes before and after a match on one map.
class CutscenesData {
public:
    void Describe(Engine::Fields& fields) {
        fields("introCutscenes", introCutscenes)("victoryCutscenes", victoryCutscenes);
    }

    // Return the position for a team. Log an error and return zero if there is none.
    Engine::Vector3 GetIntroPosition(std::string_view gamemodeKey, Team team) const;
    Engine::Vector3 GetVictoryPosition(std::string_view gamemodeKey, Team team) const;

private:
    /// Cutscenes by game mode.
    using CutsceneDictionary = Engine::OrderedMap<std::string, Cutscene>;
    static Engine::Vector3 Position(const CutsceneDictionary& cutscenes, std::string_view gamemodeKey, Team team);

    CutsceneDictionary introCutscenes, victoryCutscenes;
};

}  // namespace Stratolance
