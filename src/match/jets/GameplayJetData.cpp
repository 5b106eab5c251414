/*
 * Builds a jet's match data from the player's message and formats some of it for display. The
 * factory looks up the aircraft, derives its attributes from the upgrade levels, then adds the
 * bonuses of decals, paint job and, in the new economy, star fragments. An unknown aircraft raises
 * an exception, whereas unknown decals or paint jobs just add nothing.
 */
#include "match/jets/GameplayJetData.h"

#include "core/utilities/FormatUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/Services.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/StarTierData.h"
#include "engine/base/Text.h"
#include "match/jets/model/AircraftVisual.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

std::string GameplayJetData::GetFormattedPower() const {
    return FormatUtils::FormatDecimal(
        isNewEconomy ? float(totalAttributes.GetAircraftPower()) : totalAttributes.firePower, 2);
}

std::string GameplayJetData::GetLocalizedAircraftTierOrRarity() const {
    if (!isNewEconomy) return Services::GetLocalizedString("tierX", {std::to_string(aircraftTier)});
    // The rarity's name in lower case serves as the localization key, such as "rare" for Rare.
    return Services::GetLocalizedString(Engine::ToLower(Engine::EnumName(rarity)));
}

GameplayJetData GameplayJetDataFactory::CreateGameplayJetData(const protos::MatchPlayer& player,
                                                              bool newEconomy) const {
    const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(player.aircraft_id());
    if (!aircraft) throw std::invalid_argument("there is no aircraft \"" + player.aircraft_id() + "\"");

    AircraftLevels levels = AircraftData::DefaultAircraftUpgrades();
    // Parts that the message doesn't mention keep their default level.
    for (auto& upgrade : player.upgrades()) levels[upgrade.key()] = upgrade.value();
    AircraftAttributes attributes = aircraft->GetCurrentLevelAttributes(levels);

    // Each bonus is a fraction of the attributes including the bonuses before it.
    UpgradeIncrement decals;
    // Decals are summed first and count as one bonus. Two decals of 0.1 give a factor of 1.2, not
    // 1.21; a paint job of 0.1 then raises it to 1.32.
    for (const std::string& id : player.decal_ids()) {
        if (const DecalConfig* decal = configs.Decals().GetById(id)) decals = decals + decal->attributesIncrement;
    }
    attributes = attributes + attributes * decals;
    if (const PaintJobConfig* paintJob = configs.PaintJobs().GetById(player.paint_job_id())) {
        attributes = attributes + attributes * paintJob->attributesIncrement;
    }
    if (newEconomy) {
        auto& tiers = configs.StarTier().StarTierConfig().tiers;
        const size_t fragments = size_t(player.aircraft_star_fragments());
        // The number of fragments is the index of the tier. A negative number, or one beyond the
        // last tier, gives no bonus.
        if (player.aircraft_star_fragments() >= 0 && fragments < tiers.size()) {
            const float share = tiers[fragments].statIncrement;
            attributes =
                attributes + attributes * UpgradeIncrement{.durabilityIncrease = share, .attackIncrease = share};
        }
    }
    // The result keeps only a pointer to the visual, so the collection's visual must outlive it.
    return {.aircraftNameKey = aircraft->LocalizationKey(),
            .aircraftTier = aircraft->tier,
            .aircraftVisual = &visuals.GetAircraftVisual(aircraft->prefabIdentifier),
            .totalAttributes = attributes,
            .isNewEconomy = newEconomy,
            .rarity = aircraft->rarity};
}

}  // namespace Stratolance::Match
