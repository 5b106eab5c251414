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

/// Configuration of an item that players own in amounts.
struct ConsumableConfig {
    /// Ends with the tier if the item has several, such as "flare_2".
    std::string id;
    std::string type, rarity;
    bool inLootbox = false;
    int tier = 0;
    /// Id that all tiers of the item share, such as "flare".
    std::string archetype;

    void Describe(Engine::Fields& fields);
    /// Returns None if the type is unknown.
    Stratolance::ConsumableType ConsumableType() const;
    bool IsTiered() const;
};

struct ConsumablesConfig {
    std::vector<ConsumableConfig> consumables;

    void Describe(Engine::Fields& fields);
    /// Sets the items that jets carry before a server has sent a configuration.
    void ResetConsumables();
};

/// Configuration of all consumables, which comes with the login.
class ConsumablesData : public RemoteConfigurableData<ConsumablesConfig> {
public:
    ConsumablesData() { MutableConfig().ResetConsumables(); }

    /// Null if the id is unknown.
    const ConsumableConfig* GetById(std::string_view id) const;
    /// Does nothing if the message is null because the login contained no consumables.
    void LoadFromProto(const protos::ConsumablesConfig* message);
};

}  // namespace Stratolance
