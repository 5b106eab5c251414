#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace protos {
class ConsumablesConfig;
}

namespace Stratolance {

enum class ConsumableType { None, Missile, Countermeasure, Enhancement, Decal, PaintJob, MetaItem, Shard };

/// An item that players hold in amounts.
struct ConsumableConfig {
    /// With the tier at its end if there are several: "flare_2".
    std::string id;
    std::string type, rarity;
    bool inLootbox = false;
    int tier = 0;
    /// The id that all tiers share: "flare".
    std::string archetype;

    void Describe(Engine::Fields& fields);
    /// None for an unknown type.
    Stratolance::ConsumableType ConsumableType() const;
    bool IsTiered() const;
};

struct ConsumablesConfig {
    std::vector<ConsumableConfig> consumables;

    void Describe(Engine::Fields& fields);
    /// To what a jet carries when no server has said anything yet.
    void ResetConsumables();
};

/// The items of the game, from the login.
class ConsumablesData : public RemoteConfigurableData<ConsumablesConfig> {
public:
    ConsumablesData() { MutableConfig().ResetConsumables(); }

    /// Null for an unknown id.
    const ConsumableConfig* GetById(std::string_view id) const;
    /// Null, for a login without consumables, changes nothing.
    void LoadFromProto(const protos::ConsumablesConfig* message);
};

}  // namespace Stratolance
