/*
 * Converts the login's message into item configurations, interprets their types and ranks
 * rarities. LoadFromProto collects the items in a new configuration and passes it to Load as a
 * whole, so no item is changed in place. Until then, the items from ResetConsumables apply.
 */
#include "data/items/ConsumablesData.h"

#include <algorithm>

#include "data/items/Rarity.h"
#include "engine/base/Text.h"
#include "protocol/economy/consumables.pb.h"

namespace Stratolance {

int Rarity::GetRarityIndex(std::string_view rarity) {
    const KnownNames all = All();
    const auto found = std::ranges::find(all, rarity);
    // Ranks start at 1, so an unknown rarity gets 0 and sorts before the known ones.
    return found == all.end() ? 0 : int(found - all.begin()) + 1;
}

int Rarity::CompareRarityAsc(std::string_view a, std::string_view b) {
    int first = GetRarityIndex(a), second = GetRarityIndex(b);
    return first < second ? -1 : first > second ? 1 : 0;
}

void ConsumableConfig::Describe(Engine::Fields& fields) {
    fields("Id", id)("Type", type)("Rarity", rarity)("InLootbox", inLootbox)("Tier", tier)("Archetype", archetype);
}

ConsumableType ConsumableConfig::ConsumableType() const {
    using Type = Stratolance::ConsumableType;
    std::string name = Engine::FirstToUpper(type);
    auto known = Engine::EnumFromName<Type>(name);
    // The name must equal the enum's spelling exactly, apart from the first letter: "missile" is
    // accepted, but "MISSILE" gives None.
    return known && Engine::EnumName(*known) == name ? *known : Type::None;
}

bool ConsumableConfig::IsTiered() const {
    using enum Stratolance::ConsumableType;
    auto kind = ConsumableType();
    // ConsumableCollection finds the display data of these types by archetype instead of id.
    return kind == Missile || kind == Countermeasure || kind == Enhancement;
}

void ConsumablesConfig::ResetConsumables() {
    // The values follow the member order of ConsumableConfig, so a reordered member requires
    // changes here and in LoadFromProto.
    consumables = {{"missile_default", "Missile", Rarity::Common, false, 0, "missile_default"},
                   {"missile_strong", "Missile", Rarity::Common, false, 1, "missile_strong"},
                   {"flare", "Countermeasure", Rarity::Common, false, 1, "flare"}};
}

const ConsumableConfig* ConsumablesData::GetById(std::string_view id) const {
    for (const ConsumableConfig& consumable : RemoteConfig().consumables) {
        // If an id occurs twice, the first entry wins.
        if (consumable.id == id) return &consumable;
    }
    return nullptr;
}

void ConsumablesData::LoadFromProto(const protos::ConsumablesConfig* message) {
    if (!message) return;
    ConsumablesConfig config;
    for (const protos::ConsumableInfo& info : message->consumables()) {
        config.consumables.push_back(
            {info.id(), info.type(), info.rarity(), info.in_lootbox(), info.tier(), info.archetype()});
    }
    Load(std::move(config));
}

void ConsumablesConfig::Describe(Engine::Fields& fields) {
    fields("Consumables", consumables);
}

}  // namespace Stratolance
