#pragma once

#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// Debug options for developers.
struct CheatData {
    bool loadTerrain = true;
    bool showTargetSphere = false;
    /// If true, data of the player's jet is shown on the screen.
    bool showJetDebugText = false;
    /// Index of the combat trial to fly. If it is negative, the player chooses.
    int trialIndex = -1;

    void Describe(Engine::Fields& fields) {
        fields("LoadTerrain", loadTerrain)("ShowTargetSphere", showTargetSphere)("ShowJetDebugText", showJetDebugText);
    }

    /// Returns the options, which are kept as long as the application runs.
    static CheatData& Instance();
    static void SetInstance(const CheatData& value) { Instance() = value; }
};

/// Sets the debug options when the scene that contains this component is loaded.
class CheatDataLoader : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("cheatData", cheatData); }
    void OnCreate() override { CheatData::SetInstance(cheatData); }

private:
    CheatData cheatData;
};

}  // namespace Stratolance::Match
