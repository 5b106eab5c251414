#pragma once

#include <string_view>

#include "protocol/economy/rewards.pb.h"

namespace Stratolance::Local {

class Account;
class ServerContent;

/// What is in a box of that quality for the player.
protos::Rewards DrawLootbox(const ServerContent& content, const Account& player, std::string_view quality);
/// Gives it to him.
protos::Rewards OpenLootbox(const ServerContent& content, Account& player, std::string_view quality);

}  // namespace Stratolance::Local
