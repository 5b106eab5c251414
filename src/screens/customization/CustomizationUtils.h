#pragma once

#include <string>

#include "engine/base/Math.h"

namespace Stratolance {

class ConsumableDisplayInfo;
class RemoteConfigCollection;
struct DecalConfig;
struct PaintJobConfig;
struct UpgradeIncrement;

/// Reasons why an aircraft can't wear an item.
enum class CustomizationNotAllowedReason { NotEnoughStars = 0, NoAvailableDecalSlot = 1 };
std::string GetReasonLocalizedMessage(CustomizationNotAllowedReason reason);

/// Texts that describe decals and paint jobs.
namespace CustomizationUtils {

std::string BuildDurationLabel(const DecalConfig& decal);
std::string BuildTierLabel(const PaintJobConfig& paintJob);

/// Returns for example "+5% Firepower". If there are several bonuses, their names are shortened. breakLine puts each
/// bonus on a line of its own.
std::string BuildDecalBonusLabel(const UpgradeIncrement& bonus, bool breakLine = false);
/// Returns for example "+5%" and the icon of the attribute.
std::string BuildDecalBonusLabelWithIcons(const UpgradeIncrement& bonus, Engine::Color iconsColor,
                                          bool breakLine = false);
/// Returns the paint job's bonuses with full names, one per line.
std::string BuildPaintJobBonusLabel(const PaintJobConfig& paintJob);

/// Returns how long the decal lasts, and its bonuses.
std::string GetDecalDescriptionLocalized(const DecalConfig& decal);
/// Returns the paint job's grade, and its bonuses.
std::string GetPaintJobDescriptionLocalized(const PaintJobConfig& paintJob);

/// Returns the description of an item. For a decal or a paint job, this is its duration or grade, and its bonuses.
std::string GetConsumableDescription(const ConsumableDisplayInfo& item, const RemoteConfigCollection& configs);

/// Returns the first word of the aircraft's name. Empty if the aircraft is unknown.
std::string GetShortAircraftName(const RemoteConfigCollection& configs, std::string_view aircraftId);
/// Returns the name of the aircraft's 3D model and pictures, which several aircraft can share. Returns the id itself if
/// the aircraft is unknown.
std::string GetAircraftModel(const RemoteConfigCollection& configs, std::string_view aircraftId);
/// Returns the localized name of a part of the aircraft that can be upgraded.
std::string GetUpgradeLocalizedName(std::string_view upgradePart);

}  // namespace CustomizationUtils
}  // namespace Stratolance
