/*
 * Turns the server's shard message into a map by currency id and derives ids, colours and icon
 * names from it. SetCurrenciesConfig replaces the whole map, and lookups read only the newest one.
 * The id of a generic shard is built from its rarity, so it is found only if the server uses the
 * same form as the key.
 */
#include "data/economy/CurrenciesData.h"

#include <stdexcept>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "libs/logging/Logger.h"
#include "protocol/economy/currency.pb.h"

namespace Stratolance {

Shard::Shard(const protos::Shard& message)
    : id(message.id()), aircraftId(message.aircraft_id()), rarity(ShardRarityFromString(message.rarity())) {
    // A bad colour is logged and the shard is kept. An unknown rarity throws earlier, in the
    // initializer list, and so never reaches this block.
    try {
        Engine::ReadJson(Engine::Json(message.color_hex()), rarityColor);
    } catch (const Engine::JsonError& error) {
        Logger::LogError("Shard {0} has an invalid colour: {1}", id, error.what());
    }
}

ShardRarity Shard::ShardRarityFromString(std::string_view rarity) {
    if (auto known = Engine::EnumFromName<ShardRarity>(rarity)) return *known;
    throw std::invalid_argument("unknown shard rarity: " + std::string(rarity));
}

std::string Shard::GetShardIconName() const {
    return IsGenericShard() ? Engine::ToLower(Engine::EnumName(rarity)) : aircraftId;
}

std::string Shard::ShardRarityToShardId() const {
    return CurrenciesData::RarityToCurrencyID(rarity);
}

void CurrenciesData::SetCurrenciesConfig(const protos::Currencies& message) {
    // Keeps the previous shards alive for one more update, for code that still holds pointers to
    // them, and frees those from the update before.
    shardsBefore = std::exchange(shards, {});
    for (auto& entry : message.shards()) {
        try {
            // The right side is evaluated first, so a shard that throws leaves no empty entry
            // under its key.
            shards[entry.key()] = Shard(entry.value());
        } catch (const std::invalid_argument& error) {
            Logger::LogError("Shard {0} is left out: {1}", entry.key(), error.what());
        }
    }
}

std::vector<std::string> CurrenciesData::GetCurrencyIds() const {
    std::vector<std::string> ids;
    for (auto& [id, shard] : shards) ids.push_back(id);
    return ids;
}

Engine::Color CurrenciesData::RarityColor(ShardRarity rarity) const {
    const Shard* shard = TryGetShard(RarityToCurrencyID(rarity));
    return shard ? shard->rarityColor : Engine::Color::White;
}

// Epic gives "epic_shard". A value without a name falls back to its number, so 7 would give
// "7_shard".
std::string CurrenciesData::RarityToCurrencyID(ShardRarity rarity) {
    std::string_view name = Engine::EnumName(rarity);
    return (name.empty() ? std::to_string(int(rarity)) : Engine::ToLower(name)) + "_shard";
}

// A generic epic shard gives "shard_generic_epic"; one for an aircraft gives "shard_" and the
// aircraft's id.
std::string CurrenciesData::GetShardIcon(const Shard& shard) const {
    return (shard.IsGenericShard() ? "shard_generic_" : "shard_") + shard.GetShardIconName();
}

std::string CurrenciesData::TryGetShardIcon(std::string_view shardId) const {
    const Shard* shard = TryGetShard(shardId);
    return shard ? GetShardIcon(*shard) : "";
}

}  // namespace Stratolance
