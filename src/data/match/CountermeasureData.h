#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "data/KnownNames.h"
#include "data/RemoteConfigurableData.h"
#include "data/items/UpgradeInfo.h"

namespace Stratolance {

/// What countermeasures do. Decides how they look and sound, and when players can use them.
enum class CountermeasureEffect {
    /// Deflects the missiles that follow the jet. Can be used only while there is one.
    Deflect,
    /// Hides the jet from missiles for as long as its immunity lasts.
    Hide
};

/// Types of countermeasures. They are archetypes of consumables.
struct CountermeasureType {
    static constexpr const char* None = "";
    static constexpr const char* Flare = "flare";
    static constexpr const char* Chaff = "chaff";

    static KnownNames All();
    /// Returns what countermeasures of this type do. Empty if the type is unknown.
    static std::optional<CountermeasureEffect> EffectOf(std::string_view type);
};

struct Countermeasure {
    std::string id;
    /// Seconds from the end of the immunity until the next countermeasure can be used.
    float cooldown = 0;
    /// Seconds during which missiles can't target the jet.
    float immunityTime = 0;
    /// Distance up to which missiles are deflected.
    float maxDistance = 0;
    /// Distance of a missile at which bots use the countermeasure.
    float minDistance = 0;
    Stratolance::UpgradeInfo upgradeInfo;
    int tier = 0;

    void Describe(Engine::Fields& fields);
};

struct CountermeasureConfig {
    /// Countermeasures by consumable id.
    Engine::OrderedMap<std::string, Countermeasure> countermeasures;
    /// Maximum number that a player can take into a match.
    int maxPerMatch = 0;

    void Describe(Engine::Fields& fields);
    /// Replaces the countermeasures with flares, the only type in the tutorial.
    void ResetCountermeasures();
};

class CountermeasureData : public RemoteConfigurableData<CountermeasureConfig> {
public:
    const Engine::OrderedMap<std::string, Countermeasure>& Countermeasures() const {
        return RemoteConfig().countermeasures;
    }
    int MaxPerMatch() const { return RemoteConfig().maxPerMatch; }
    /// Null if the id is unknown.
    const Countermeasure* Get(std::string_view id) const { return Countermeasures().Find(id); }
    void ResetCountermeasures() {
        ChangeConfig([](CountermeasureConfig& config) { config.ResetCountermeasures(); });
    }
};

}  // namespace Stratolance
