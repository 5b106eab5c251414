#pragma once

#include "platform/more/clans/ClanMessages.h"

/// Converts answers of the clans service to the types that games use.
namespace Harrowen::Platform::Clans::ClansEncoder {

PrivacySettings ToPrivacySettings(const API::FoundClan& clan);
ClansPlayer ToEntity(const API::Player& player);
ClanMembership ToEntity(const API::Membership& membership);
/// config contains the levels and limits that apply to all clans.
Clan ToEntity(const API::GetClanByIdResponse& clan, const GameClanConfig& config);
ClanSummary ToEntity(const API::FoundClan& clan, const GameClanConfig& config);
ClanSummary ToEntity(const API::RecommendedClan& clan, const GameClanConfig& config);

}  // namespace Harrowen::Platform::Clans::ClansEncoder
