#pragma once

#include <optional>
#include <string_view>

#include "data/items/LootboxQuality.h"
#include "protocol/economy/rewards.pb.h"

namespace Stratolance::Local {

class Account;
class ServerContent;

/// Returns the quality itself, or the closest one that the server has: a better one if possible. Empty if the server
/// has no lootboxes.
std::optional<LootboxQuality> OfferedQuality(const ServerContent& content, std::string_view quality);
/// Draws the contents of a lootbox at random, by its quality and the player's tier. Doesn't give them to the player.
protos::Rewards DrawLootbox(const ServerContent& content, const Account& player, std::string_view quality);
/// Draws the contents and gives them to the player.
protos::Rewards OpenLootbox(const ServerContent& content, Account& player, std::string_view quality);
/// Changes paint jobs that the aircraft already has, that wait in an unclaimed letter, or that are listed twice: they
/// are for another of the player's aircraft then. If all have them, other paint jobs or decals take their place. Pass
/// the aircraft if the player has just chosen it: it gets the paint job even if a letter contains the same one.
protos::Rewards WithNewLooks(const ServerContent& content, const Account& player, protos::Rewards rewards,
                             std::string_view chosenAircraft = {});

}  // namespace Stratolance::Local
