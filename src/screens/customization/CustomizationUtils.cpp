/*
 * Builds the localized texts for cosmetic items and looks up names of aircraft. The bonus labels
 * share JoinBonuses, which walks a fixed set of attributes and leaves it to the caller how each is
 * named: by full name, short name or icon. The description functions put a duration or grade line
 * above such a label. Nothing here keeps state between calls.
 */
#include "screens/customization/CustomizationUtils.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/items/ConsumableDisplayInfo.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

using Dravo::LocalizationManager;

std::string GetReasonLocalizedMessage(CustomizationNotAllowedReason reason) {
    switch (reason) {
        case CustomizationNotAllowedReason::NotEnoughStars:
            return LocalizationManager::GetLocalizedString("customizationNotEnoughStars");
        case CustomizationNotAllowedReason::NoAvailableDecalSlot:
            return LocalizationManager::GetLocalizedString("customizationNoSelectionSlotsAvailable");
    }
    // Reached only by a value that has no case above. A new reason needs its own case, or its
    // message is empty.
    return "";
}

namespace CustomizationUtils {
namespace {

// Ties a field of UpgradeIncrement to its texts and icon through a pointer to member, so that one
// loop can read all the attributes. A new attribute needs a constant below and an entry in the
// loop of JoinBonuses.
struct BonusAttribute {
    float UpgradeIncrement::* increase;
    const char *key, *shortKey, *icon;
};
constexpr BonusAttribute Firepower{&UpgradeIncrement::attackIncrease, "aircraftAttributeFirepower",
                                   "aircraftAttributeFirepowerShort", "icon-firepower"};
// The localization keys differ from the field names: durability appears as armor, speed as thrust
// and maneuverability as mobility.
constexpr BonusAttribute Durability{&UpgradeIncrement::durabilityIncrease, "aircraftAttributeArmor",
                                    "aircraftAttributeArmorShort", "icon-armor"};
constexpr BonusAttribute Speed{&UpgradeIncrement::speedIncrease, "aircraftAttributeThrust",
                               "aircraftAttributeThrustShort", "icon-speed"};
constexpr BonusAttribute Maneuverability{&UpgradeIncrement::maneuverabilityIncrease, "aircraftAttributeMobility",
                                         "aircraftAttributeMobilityShort", "icon-mobility"};

// Calls name with each attribute that has a bonus, and puts its result after the percentage. The
// order is that of the list in the loop. The text is empty if there is no positive bonus.
template <class Name>
std::string JoinBonuses(const UpgradeIncrement& bonus, std::string_view separator, Name name) {
    std::string text;
    for (const BonusAttribute* one : {&Firepower, &Durability, &Speed, &Maneuverability}) {
        // Skips zero and negative values. The arrow binds tighter than the member access, so this
        // reads the field that one->increase points to.
        if (bonus.*one->increase <= 0) continue;
        // Goes between entries only. Increases of 0.05 for attack and 0.1 for speed give +5% with
        // its name, one separator, then +10% with its name, and nothing for the two attributes in
        // between and after.
        if (!text.empty()) text += separator;
        text += Engine::Format("+{0}% {1}", bonus.*one->increase * 100, name(*one));
    }
    return text;
}

}  // namespace

std::string BuildDurationLabel(const DecalConfig& decal) {
    // effectTime is counted in seconds.
    return LocalizationManager::GetLocalizedString(
        "duration", FormatUtils::TimeSpanShort(Engine::TimeSpan::FromSeconds(double(decal.effectTime))));
}

std::string BuildTierLabel(const PaintJobConfig& paintJob) {
    return LocalizationManager::GetLocalizedString("gradeX", paintJob.tierToUnlock);
}

std::string BuildDecalBonusLabel(const UpgradeIncrement& bonus, bool breakLine) {
    // One changed attribute leaves room for the full name; from two on, the short keys are used.
    const bool single = bonus.CountAttributesModified() < 2;
    return JoinBonuses(bonus, breakLine ? "\n" : " ", [&](const BonusAttribute& one) {
        return LocalizationManager::GetLocalizedString(single ? one.key : one.shortKey);
    });
}

std::string BuildDecalBonusLabelWithIcons(const UpgradeIncrement& bonus, Engine::Color iconsColor, bool breakLine) {
    return JoinBonuses(bonus, breakLine ? "\n" : " ", [&](const BonusAttribute& one) {
        return TextUtils::GetIconMeshWithColor(one.icon, iconsColor);
    });
}

std::string BuildPaintJobBonusLabel(const PaintJobConfig& paintJob) {
    return JoinBonuses(paintJob.attributesIncrement, "\n",
                       [](const BonusAttribute& one) { return LocalizationManager::GetLocalizedString(one.key); });
}

std::string GetDecalDescriptionLocalized(const DecalConfig& decal) {
    return BuildDurationLabel(decal) + "\n" + BuildDecalBonusLabel(decal.attributesIncrement);
}

std::string GetPaintJobDescriptionLocalized(const PaintJobConfig& paintJob) {
    return BuildTierLabel(paintJob) + "\n" + BuildPaintJobBonusLabel(paintJob);
}

std::string GetConsumableDescription(const ConsumableDisplayInfo& item, const RemoteConfigCollection& configs) {
    // Decals are looked up first, so an id found in both collections is described as a decal. An
    // id found in neither falls back to the item's own short description.
    if (const DecalConfig* decal = configs.Decals().GetById(item.Id())) return GetDecalDescriptionLocalized(*decal);
    if (const PaintJobConfig* paintJob = configs.PaintJobs().GetById(item.Id())) {
        return GetPaintJobDescriptionLocalized(*paintJob);
    }
    return item.GetShortDescriptionLocalized();
}

std::string GetShortAircraftName(const RemoteConfigCollection& configs, std::string_view aircraftId) {
    const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(aircraftId);
    return aircraft ? TextUtils::GetFirstWord(aircraft->GetNameLocalized()) : "";
}

std::string GetAircraftModel(const RemoteConfigCollection& configs, std::string_view aircraftId) {
    const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(aircraftId);
    return aircraft ? aircraft->prefabIdentifier : std::string(aircraftId);
}

std::string GetUpgradeLocalizedName(std::string_view upgradePart) {
    // The key needs a capital after its prefix: a part called wing becomes upgradablePartWing.
    return LocalizationManager::GetLocalizedString("upgradablePart" + FormatUtils::FirstCharToUpper(upgradePart));
}

}  // namespace CustomizationUtils
}  // namespace Stratolance
