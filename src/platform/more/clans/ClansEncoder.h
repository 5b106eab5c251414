#pragma once

#include "platform/more/clans/ClanMessages.h"

/// From what the clans service says to what the game gets.
namespace Harrowen::Platform::Clans::ClansEncoder {

PrivacySettings ToPrivacySettings(const API::FoundClan& clan);
ClansPlayer ToEntity(const API::Player& player);
ClanMembership ToEntity(const API::Membership& membership);
/// The config has the levels and limits of all clans.
Clan ToEntity(const API::GetClanByIdResponse& clan, const GameClanConfig& config);
ClanSummary ToEntity(const API::FoundClan& clan, const GameClanConfig& config);
ClanSummary ToEntity(const API::RecommendedClan& clan, const GameClanConfig& config);

}  // namespace Harrowen::Platform::Clans::ClansEncoder
