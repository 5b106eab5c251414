#pragma once

#include <string_view>

#include "protocol/economy/rewards.pb.h"

namespace Stratolance::Local {

class Account;
class ServerContent;

/// Draws what is in a box of that quality and gives it to the player.
protos::Rewards OpenLootbox(const ServerContent& content, Account& player, std::string_view quality);

}  // namespace Stratolance::Local
