#pragma once

#include <string>

#include "engine/base/Math.h"

namespace Stratolance {

class ConsumableDisplayInfo;
class RemoteConfigCollection;
struct DecalConfig;
struct PaintJobConfig;
struct UpgradeIncrement;

/// Why an aircraft can't wear something.
enum class CustomizationNotAllowedReason { NotEnoughStars = 0, NoAvailableDecalSlot = 1 };
std::string GetReasonLocalizedMessage(CustomizationNotAllowedReason reason);

/// What screens say of decals and paint jobs.
namespace CustomizationUtils {

std::string BuildDurationLabel(const DecalConfig& decal);
std::string BuildTierLabel(const PaintJobConfig& paintJob);

/// "+5% Firepower". Several bonuses have short names, and a line each if they are to break.
std::string BuildDecalBonusLabel(const UpgradeIncrement& bonus, bool breakLine = false);
/// With the attributes' icons instead of their names.
std::string BuildDecalBonusLabelWithIcons(const UpgradeIncrement& bonus, Engine::Color iconsColor,
                                          bool breakLine = false);
/// With full names, a line for each.
std::string BuildPaintJobBonusLabel(const PaintJobConfig& paintJob);

/// How long it lasts, and what it adds.
std::string GetDecalDescriptionLocalized(const DecalConfig& decal);
/// Its grade, and what it adds.
std::string GetPaintJobDescriptionLocalized(const PaintJobConfig& paintJob);

/// Of a reward: what a decal or a paint job adds, or the item's own words.
std::string GetConsumableDescription(const ConsumableDisplayInfo& item, const RemoteConfigCollection& configs);

/// The first word of its name. Empty for an unknown aircraft.
std::string GetShortAircraftName(const RemoteConfigCollection& configs, std::string_view aircraftId);
/// Of a part that can be improved.
std::string GetUpgradeLocalizedName(std::string_view upgradePart);

}  // namespace CustomizationUtils
}  // namespace Stratolance
