/*
 * Builds the catalogue of items by id and answers queries about it. Initialize first fills it from
 * the display data alone, and ConfigLoaded later rebuilds it from the server's configuration. Both
 * fill a fresh catalogue and swap it in with Replace as the last step, which keeps the previous
 * one in "before" so that pointers into it survive one more rebuild. Display data are shared
 * between the list, the catalogues and all tiers of an item.
 */
#include "data/items/ConsumableCollection.h"

#include "data/RemoteConfigCollection.h"
#include "data/cosmetics/PaintJob.h"
#include "engine/base/Format.h"
#include "libs/logging/Logger.h"

namespace Stratolance {

std::string Consumable::AddTierToId(std::string_view id, int tier) {
    return Engine::Format("{0}_{1}", id, tier);
}

/// Returns the position of the tier in an id, such as 5 for "flare_2". npos if the id has no tier.
static size_t TierIn(std::string_view id) {
    // Finds the last character that isn't a digit, which must be an underscore with at least one
    // digit after it. "flare_2" gives 5, while "flare2" and "flare_" have no tier.
    const size_t last = id.find_last_not_of("0123456789");
    return last != id.npos && id[last] == '_' && last + 1 < id.size() ? last : id.npos;
}

bool Consumable::HasTierFromId(std::string_view id) {
    return TierIn(id) != id.npos;
}
std::string Consumable::RemoveTierFromId(std::string_view id) {
    // Without a tier, TierIn returns npos and substr keeps the whole id.
    return std::string(id.substr(0, TierIn(id)));
}

void ConsumableCollection::Describe(Engine::Fields& fields) {
    fields("consumableDisplayInfos", consumableDisplayInfos)("rarityBackgrounds", rarityBackgrounds);
}

void ConsumableCollection::Initialize(RemoteConfigCollection& configs) {
    // Runs before the subscription, so that it can't replace a catalogue that ConfigLoaded has
    // built.
    LoadVariablesUsingDisplayInfos();
    onLoad = configs.Consumables().ExecuteWhenLoaded([this](const ConsumablesConfig& config) { ConfigLoaded(config); });
}

void ConsumableCollection::LoadVariablesUsingDisplayInfos() {
    Catalogue fresh;
    for (auto& info : consumableDisplayInfos) {
        // Throws before Replace, so the current catalogue stays as it was.
        if (fresh.contains(info->Id())) throw std::invalid_argument("There are two items with the id " + info->Id());
        fresh[info->Id()] = {info->Id(), 0, info, info->Id()};
    }
    Replace(std::move(fresh));
}

void ConsumableCollection::ConfigLoaded(const ConsumablesConfig& config) {
    Catalogue fresh;
    // Paint jobs are entered first, so they stay in the catalogue even if the configuration
    // doesn't list them.
    for (auto& info : consumableDisplayInfos) {
        if (dynamic_cast<PaintJob*>(info.get())) fresh[info->Id()] = {info->Id(), 0, info, info->Id()};
    }
    for (const ConsumableConfig& one : config.consumables) {
        // Tiers are found by what they share: "flare_2" with the archetype "flare" uses the
        // display data of "flare". Other items use their own id.
        auto info = FindDisplayInfo(one.IsTiered() ? one.archetype : one.id);
        if (one.ConsumableType() == ConsumableType::None) {
            Logger::LogError("The consumable {0} has the unknown type {1}", one.id, one.type);
        } else if (!info) {
            Logger::LogError("There is no display info for the consumable {0}", one.id);
        } else {
            // Keeps an entry that exists already, such as that of a paint job, and only updates
            // its display data.
            if (!fresh.contains(one.id)) fresh[one.id] = {one.id, one.tier, info, one.archetype};
            // The tiers share this object, so it holds the configuration of the tier that was
            // processed last.
            fresh[one.id].consumableDisplayInfo->Initialize(*this, one);
        }
    }
    Replace(std::move(fresh));
}

const Consumable* ConsumableCollection::GetByIdAndTryWithTier(std::string_view id, int playerTier) const {
    const Consumable* consumable = GetById(id);
    // The exact id has priority. For "flare" and tier 2, "flare_2" is tried only if there is no
    // "flare".
    return consumable ? consumable : GetById(Consumable::AddTierToId(id, playerTier));
}

std::shared_ptr<ConsumableDisplayInfo> ConsumableCollection::FindDisplayInfo(std::string_view id) const {
    for (auto& info : consumableDisplayInfos) {
        if (info->Id() == id) return info;
    }
    // All tiers of an item share their display data.
    const Consumable* item = GetById(id);
    return item ? item->consumableDisplayInfo : nullptr;
}

template <class Condition>
ConsumableCollection::ConsumableList ConsumableCollection::ItemsWhose(Condition condition) const {
    ConsumableList list;
    for (auto& [id, consumable] : consumables) {
        const ConsumableDisplayInfo& info = *consumable.consumableDisplayInfo;
        // Items without a configuration are skipped, as they would otherwise report the default
        // rarity Common and match it.
        if (info.Initialized() && condition(info)) list.push_back(&consumable);
    }
    return list;
}

ConsumableCollection::ConsumableList ConsumableCollection::GetConsumableListByType(ConsumableType type) const {
    return ItemsWhose([&](const ConsumableDisplayInfo& info) { return info.Type() == type; });
}
ConsumableCollection::ConsumableList ConsumableCollection::GetConsumableListByRarity(std::string_view rarity) const {
    return ItemsWhose([&](const ConsumableDisplayInfo& info) { return info.Rarity() == rarity; });
}

std::vector<ConsumableDisplayInfo*> ConsumableCollection::GetConsumableDisplayInfoListByRarity(
    std::string_view rarity) const {
    std::vector<ConsumableDisplayInfo*> list;
    // Goes through the display data and not the catalogue, so an item with several tiers appears
    // once.
    for (auto& info : consumableDisplayInfos) {
        if (info->Initialized() && info->Rarity() == rarity) list.push_back(info.get());
    }
    return list;
}

const RarityBackground& ConsumableCollection::OfRarity(std::string_view rarity) const {
    // Static, because the function returns a reference that must outlive the call.
    static const RarityBackground None{{}, {}, {}, Engine::Color::Clear};
    for (const RarityBackground& one : rarityBackgrounds) {
        if (one.rarity == rarity) return one;
    }
    return None;
}

void RarityBackground::Describe(Engine::Fields& fields) {
    fields("Rarity", rarity)("Background", background)("Sprite", sprite)("Color", color);
}

}  // namespace Stratolance
