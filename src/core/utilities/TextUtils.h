#pragma once

#include <string>
#include <string_view>

#include "engine/base/Format.h"
#include "engine/base/Math.h"

namespace Stratolance {

struct Shard;

/// Builds markup for text widgets: icons, colours and sizes. Pass text from outside, such as player names, through
/// Engine::WithoutTags first.
namespace TextUtils {

// Names of icons
constexpr const char* IconAim = "icon-aim";
constexpr const char* IconDeath = "icon-death";
constexpr const char* IconGas = "icon-gas";
constexpr const char* IconSoft = "icon-soft";
constexpr const char* IconHard = "icon-hard";
constexpr const char* IconMissile = "icon-missile";
constexpr const char* IconScore = "icon-score";
constexpr const char* IconLock = "icon-lock";
constexpr const char* IconObjective = "icon-objective";
constexpr const char* IconHeart = "icon-heart";
constexpr const char* IconAircraft = "icon-aircraft";
constexpr const char* IconUpgrade = "icon-upgrade";
constexpr const char* IconStore = "icon-store";
constexpr const char* IconMachineGun = "icon-machinegun";
constexpr const char* IconClock = "icon-clock";
constexpr const char* IconLootbox = "icon-chest";
constexpr const char* IconBonusRewards = "icon-bonusrewards";
constexpr const char* IconHourglass = "icon-hourglass";
constexpr const char* IconXp = "icon-xp";
constexpr const char* IconTimeBoost = "icon-time-boost";
constexpr const char* IconCustomizations = "icon-custom";
constexpr const char* IconChat = "icon-chat";
constexpr const char* IconHonor = "icon-honor";
constexpr const char* IconMembers = "icon-members";
constexpr const char* IconDogTag = "icon-dogtag";
constexpr const char* IconItemsBonus = "icon-items-bonus";
constexpr const char* IconDivAduzBlue = "icon-ace-club-blue";
constexpr const char* IconDivAduzGold = "icon-ace-club-gold";
constexpr const char* IconDivAduzPlane = "icon-ace-club-plane";
constexpr const char* IconDivAduzBronze = "icon-ace-club-bronze";
constexpr const char* IconInfo = "icon-info";
constexpr const char* IconStratoCup = "icon-strato-cup";
constexpr const char* IconStar = "icon-star";
constexpr const char* IconChestWhite = "icon-chest-white";
constexpr const char* IconTrophy = "icon-trophy";
constexpr const char* IconMissileRound = "icon-missile-round";
constexpr const char* IconCountermeasure = "icon-countermeasure";
constexpr const char* IconEnhancement = "icon-enhancement";
constexpr const char* IconMetaItem = "icon-meta-item";
constexpr const char* IconDecal = "icon-decal";
constexpr const char* IconController = "icon-controller";
constexpr const char* IconFirepower = "icon-firepower";
constexpr const char* IconArmor = "icon-armor";
constexpr const char* IconMobility = "icon-mobility";
constexpr const char* IconSpeed = "icon-speed";
constexpr const char* GenericRareShard = "shard_generic_rare";

/// Returns markup for an icon within the text. If tint is set, the icon takes the text's colour.
std::string GetIconMesh(std::string_view name, bool tint = false);
std::string GetIconMeshWithColor(std::string_view name, Engine::Color color);
/// type is "soft", "hard" or the name of the currency's icon.
std::string GetCurrencyIcon(std::string_view type);
std::string GetShardIconName(const Shard& shard);
std::string GetShardIcon(const Shard& shard);

/// colorHex may begin with "#".
std::string SetColor(std::string_view phrase, std::string_view colorHex);
std::string SetSize(std::string_view phrase, Engine::FormatValue size);
/// Reduces the space between letters.
std::string SetCharSpacing(std::string_view phrase, Engine::FormatValue pixelsToSubtract);
std::string GetFirstWord(std::string_view phrase);

/// Returns "5 an hour", or "1 every 3 hours" if the rate is below one an hour.
std::string DisplayRateInHours(double ratePerSeconds);

}  // namespace TextUtils
}  // namespace Stratolance
