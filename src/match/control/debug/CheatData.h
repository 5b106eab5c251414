#pragma once

#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// What developers switch in the debug options.
struct CheatData {
    bool loadTerrain = true;
    bool showTargetSphere = false;
    /// Numbers of the player's jet on the screen.
    bool showJetDebugText = false;
    /// Of the combat trial that is flown; below 0 the one that the player has chosen.
    int trialIndex = -1;

    void Describe(Engine::Fields& fields) {
        fields("LoadTerrain", loadTerrain)("ShowTargetSphere", showTargetSphere)("ShowJetDebugText", showJetDebugText);
    }

    /// Stays for the life of the application.
    static CheatData& Instance();
    static void SetInstance(const CheatData& value) { Instance() = value; }
};

/// Sets them as its scene says.
class CheatDataLoader : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("cheatData", cheatData); }
    void OnCreate() override { CheatData::SetInstance(cheatData); }

private:
    CheatData cheatData;
};

}  // namespace Stratolance::Match
