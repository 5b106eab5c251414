#pragma once

#include <string>
#include <string_view>

#include "data/RemoteConfigurableData.h"
#include "data/items/UpgradeInfo.h"

namespace Stratolance {

/// The kinds of countermeasures: archetypes of consumables.
struct CountermeasureType {
    static constexpr const char* None = "";
    static constexpr const char* Flare = "flare";
    static constexpr const char* Chaff = "chaff";
};

struct Countermeasure {
    std::string id;
    /// Seconds after the immunity until the next one.
    float cooldown = 0;
    /// Seconds for which missiles can't choose the jet.
    float immunityTime = 0;
    /// Missiles nearer than this are deflected.
    float maxDistance = 0;
    /// How near a bot lets missiles come.
    float minDistance = 0;
    Stratolance::UpgradeInfo upgradeInfo;
    int tier = 0;

    void Describe(Engine::Fields& fields);
};

struct CountermeasureConfig {
    /// By consumable id.
    Engine::OrderedMap<std::string, Countermeasure> countermeasures;
    /// That a player may take along.
    int maxPerMatch = 0;

    void Describe(Engine::Fields& fields);
    /// The one flare of the tutorial.
    void ResetCountermeasures();
};

class CountermeasureData : public RemoteConfigurableData<CountermeasureConfig> {
public:
    const Engine::OrderedMap<std::string, Countermeasure>& Countermeasures() const {
        return RemoteConfig().countermeasures;
    }
    int MaxPerMatch() const { return RemoteConfig().maxPerMatch; }
    /// Null for an unknown id.
    const Countermeasure* Get(std::string_view id) const { return Countermeasures().Find(id); }
    void ResetCountermeasures() {
        ChangeConfig([](CountermeasureConfig& config) { config.ResetCountermeasures(); });
    }
};

}  // namespace Stratolance
