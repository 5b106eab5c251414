#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/match/Team.h"
#include "engine/base/Describe.h"

namespace Stratolance {

struct Cutscene {
    /// By the team's number; the first belongs to no team.
    std::vector<Engine::Vector3> positionByTeam;
    void Describe(Engine::Fields& fields) { fields("PositionByTeam", positionByTeam); }
};

/// Where the scenes before and after a match play on one map.
class CutscenesData {
public:
    void Describe(Engine::Fields& fields) {
        fields("introCutscenes", introCutscenes)("victoryCutscenes", victoryCutscenes);
    }

    // Zero, with a log line, when there is no such place
    Engine::Vector3 GetIntroPosition(std::string_view gamemodeKey, Team team) const;
    Engine::Vector3 GetVictoryPosition(std::string_view gamemodeKey, Team team) const;

private:
    /// By game mode.
    using CutsceneDictionary = Engine::OrderedMap<std::string, Cutscene>;
    static Engine::Vector3 Position(const CutsceneDictionary& cutscenes, std::string_view gamemodeKey, Team team);

    CutsceneDictionary introCutscenes, victoryCutscenes;
};

}  // namespace Stratolance
