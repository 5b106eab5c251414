/*
 * Turns item configuration into display text and finds the delivery that a time-skipping item acts
 * on. Both consumable functions end in StatTextOf, which picks a config table by the consumable's
 * kind and hands the entry to the formatter for that kind. The formatters build labelled lines
 * with StatLine and put line breaks between them, with none after the last. A lookup that finds
 * nothing gives an empty result instead of an error. No state is kept between calls.
 */
#include "screens/common/ItemUtils.h"

#include "core/utilities/FormatUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/items/ConsumableCollection.h"
#include "data/items/EnhancementData.h"
#include "data/items/MetaItemsData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/MissileData.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/localization/WithColon.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/purchases/Discounts.h"
#include "screens/customization/CustomizationUtils.h"

namespace Stratolance {
namespace {

// The name is only the end of a localization key: "cooldown" looks up
// "consumableStatName_cooldown". A new stat therefore needs a text under such a key.
std::string StatLine(const char* name, const std::string& value) {
    return Dravo::WithColon(Dravo::LocalizationManager::GetLocalizedString("consumableStatName_" + std::string(name))) +
           " " + value;
}

std::string StatNumber(float value) {
    return FormatUtils::FormatDecimal(value, 2);
}

std::string TimesStat(float value) {
    return StatNumber(value) + "x";
}

// The result begins with a line break, so it must be appended to a text that already has a line.
std::string EffectTimes(const Enhancement& enhancement) {
    return "\n" + StatLine("effectTime", FormatUtils::AddSecondsAbbreviation(double(enhancement.effectTime))) + "\n" +
           StatLine("cooldown", FormatUtils::AddSecondsAbbreviation(double(enhancement.cooldownTime)));
}

std::string GetMissileStatText(const Missile& missile, const std::string& type) {
    // extraMissile counts the missiles beyond the first, so a value of 2 is shown as 3 missiles
    // fired. The damage of this type applies to each missile, which is why it has a label of its
    // own.
    std::string text = type == MissileType::RapidFire
                           ? StatLine("damagePerMissile", TimesStat(missile.damage)) + "\n" +
                                 StatLine("missilesFired", std::to_string(missile.extraMissile + 1))
                           : StatLine("damage", TimesStat(missile.damage));
    // At most one line is added here. A type without a branch, such as RapidFire, keeps just the
    // text built above.
    if (type == MissileType::Fast) {
        text += "\n" + StatLine("reloadTime", FormatUtils::AddSecondsAbbreviation(missile.reloadDelay));
    } else if (type == MissileType::Cluster) {
        text += "\n" + StatLine("cargoDamageMultiplier", TimesStat(missile.cargoDamageMultiplier));
    } else if (type == MissileType::LongRange) {
        text += "\n" + StatLine("maxDistanceMultiplier", TimesStat(missile.maxDistanceMultiplier));
    }
    return text;
}

std::string GetCountermeasureStatText(const Countermeasure& countermeasure, const std::string& type) {
    std::string text = StatLine("cooldown", FormatUtils::AddSecondsAbbreviation(countermeasure.cooldown));
    // The archetype decides whether immunityTime means anything to the player. For effects other
    // than Hide the text stays at the cooldown line.
    if (CountermeasureType::EffectOf(type) == CountermeasureEffect::Hide) {
        text += "\n" + StatLine("immunityTime", FormatUtils::AddSecondsAbbreviation(countermeasure.immunityTime));
    }
    return text;
}

std::string GetEnhancementStatText(const Enhancement& enhancement, const std::string& type) {
    const std::optional<EnhancementEffect> effect = EnhancementType::EffectOf(type);
    // Without a known effect there is no specific label to choose, so the plain modifier is shown.
    // The early return also leaves out the effect time and cooldown.
    if (!effect) return StatLine("modifier", StatNumber(enhancement.modifier));
    std::string text;
    // Each effect needs a case here. One without a case would leave the text empty, and the result
    // would start with the line break from EffectTimes.
    switch (*effect) {
        case EnhancementEffect::StrengthenMissiles:
            text = StatLine("damageAmplifier", TimesStat(enhancement.modifier));
            break;
        case EnhancementEffect::ReduceDamage:
            // The modifier isn't a percentage yet in this case, so Enhancement converts it. For
            // Heal below it is one already: a modifier of 25 is shown as 25 percent.
            text = StatLine("damageAbsorption", Enhancement::GetDefensePercentage(enhancement.modifier) + "%");
            break;
        case EnhancementEffect::Heal:
            text = StatLine("healAmount", StatNumber(enhancement.modifier) + "%");
            break;
    }
    return text + EffectTimes(enhancement);
}

/// Returns the values of the item with this id. consumable is that item or its previous tier, and tells its kind.
std::string StatTextOf(const std::string& id, const Consumable& consumable, const RemoteConfigCollection& configs) {
    // Kind and archetype come from the consumable, but the values come from the entry with the
    // given id. This lets a successor be described without its own Consumable, and it relies on
    // both tiers having the same kind and archetype. consumableDisplayInfo must be set, since it
    // is read without a test.
    const std::string& type = consumable.archetype;
    switch (consumable.consumableDisplayInfo->Type()) {
        case ConsumableType::Missile: {
            const Missile* missile = configs.Missile().RemoteConfig().missiles.Find(id);
            return missile ? GetMissileStatText(*missile, type) : "";
        }
        case ConsumableType::Countermeasure: {
            const Countermeasure* countermeasure = configs.PlayerCountermeasure().Get(id);
            return countermeasure ? GetCountermeasureStatText(*countermeasure, type) : "";
        }
        case ConsumableType::Enhancement: {
            const Enhancement* enhancement = configs.Enhancements().Enhancements().Find(id);
            return enhancement ? GetEnhancementStatText(*enhancement, type) : "";
        }
        default:
            return "";
    }
}

}  // namespace

Engine::OrderedMap<std::string, std::string> ItemUtils::BuildMetadataArgs(const MetaItemConfig& metaItem,
                                                                          const MetagameCacheCollection& caches) {
    // Stays null for item types that don't skip time, so they share the empty result with a skip
    // item that has no delivery to shorten.
    const MetagamePendingDelivery* delivery = nullptr;
    if (metaItem.type == MetaItemConfig::SkipLootboxTimeType) {
        delivery = caches.pendingDeliveries->GetLootboxPendingDelivery();
    } else if (metaItem.type == MetaItemConfig::SkipUpgradeTimeType) {
        // Looks at the aircraft that is selected at the time of the call, so the arguments should
        // be built when the item is used and not kept across a change of selection.
        delivery = caches.pendingDeliveries->GetAircraftPendingDelivery(caches.aircrafts->SelectedAircraftId());
    }
    if (!delivery) return {};
    return {{MetaItemConfig::DeliveryItemMetadata, delivery->itemId}};
}

std::string ItemUtils::DescribeUpgrade(const std::string& upgradeId, const RemoteConfigCollection& configs) {
    const auto info = AircraftUpgradeInfo::FromId(upgradeId);
    // An id that can't be parsed skips the aircraft lookup, so the test below covers both
    // failures. After that test info is known to hold a value.
    const Aircraft* aircraft = info ? configs.Aircrafts().GetAircraftById(info->aircraftId) : nullptr;
    if (!aircraft) return {};
    return CustomizationUtils::GetShortAircraftName(configs, info->aircraftId) + " · " +
           CustomizationUtils::GetUpgradeLocalizedName(info->aircraftPart) + " · " +
           Dravo::LocalizationManager::GetLocalizedString("levelX", info->level);
}

std::string ItemUtils::GetConsumableStatText(const Consumable& consumable, const RemoteConfigCollection& configs) {
    return StatTextOf(consumable.id, consumable, configs);
}

std::string ItemUtils::GetConsumableSuccessorStatText(const Consumable& consumable,
                                                      const RemoteConfigCollection& configs) {
    // The upgrade entry supplies just the successor's id. The current consumable is still passed
    // on to tell the kind.
    const UpgradeInfo* upgrade = FindItemUpgrade(configs, consumable.id);
    return upgrade ? StatTextOf(upgrade->successorId, consumable, configs) : "";
}

}  // namespace Stratolance
