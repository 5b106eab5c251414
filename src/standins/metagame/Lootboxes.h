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
/// The same, but nothing that is there twice or that the player's aircraft wear already: another look comes instead.
protos::Rewards WithNewLooks(const ServerContent& content, const Account& player, protos::Rewards rewards);

}  // namespace Stratolance::Local
