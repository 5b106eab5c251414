#pragma once

#include <string>

#include "data/match/Team.h"
#include "match/jets/GameplayJetData.h"
#include "match/jets/scene/GameComponent.h"

namespace Stratolance {
struct Rank;
}

namespace Stratolance::Match {

struct TeamExtension {
    static constexpr Team OpponentTeam(Team team) { return team == Team::TeamId1 ? Team::TeamId2 : Team::TeamId1; }
    static constexpr Team GetTeamById(int id) { return id >= 1 && id <= 6 ? Team(id) : Team::None; }
};

// Who flies a jet, for which team, and which aircraft. The match controller fills these in.

class IdComponent : public GameComponent<IdComponent> {
public:
    /// Position of the jet's player in the match's list of players.
    int32_t jetIndex = 0;
    void Describe(Engine::Fields& fields) override;
};

/// Team of a jet or a ship.
class TeamComponent : public GameComponent<TeamComponent> {
public:
    Team team = Team::None;
    void Describe(Engine::Fields& fields) override;
};

class JetDataComponent : public GameComponent<JetDataComponent> {
public:
    GameplayJetData gameplayJetData;
};

/// Marks the local player's jet.
class PlayerJetComponent : public GameComponent<PlayerJetComponent> {};

class NameComponent : public Engine::Component {
public:
    std::string playerName, clanTag;
    /// Name of the image of the player's national flag.
    std::string flag;
    const Rank* rank = nullptr;
    /// Name in the local player's language.
    std::string aircraftName;
    bool hasDivAduzPass = false;
};

}  // namespace Stratolance::Match
