#include "match/jets/GameplayJetData.h"

#include "core/utilities/FormatUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/Services.h"
#include "data/aircraft/AircraftBonuses.h"
#include "data/aircraft/AircraftData.h"
#include "engine/base/Text.h"
#include "match/jets/model/AircraftVisual.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

std::string GameplayJetData::GetFormattedPower() const {
    return FormatUtils::FormatInteger(totalAttributes.GetAircraftPower());
}

std::string GameplayJetData::GetLocalizedAircraftTierOrRarity() const {
    if (!isNewEconomy) return Services::GetLocalizedString("tierX", {aircraftTier});
    return Services::GetLocalizedString(Engine::ToLower(Engine::EnumName(rarity)));
}

GameplayJetData GameplayJetDataFactory::CreateGameplayJetData(const protos::MatchPlayer& player,
                                                              bool newEconomy) const {
    const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(player.aircraft_id());
    if (!aircraft) throw std::invalid_argument("there is no aircraft \"" + player.aircraft_id() + "\"");

    AircraftLevels levels = AircraftData::DefaultAircraftUpgrades();
    for (auto& upgrade : player.upgrades()) levels[upgrade.key()] = upgrade.value();
    AircraftExtras extras{player.paint_job_id(), {player.decal_ids().begin(), player.decal_ids().end()}, {}};
    if (newEconomy) extras.starFragments = player.aircraft_star_fragments();
    return {.aircraftNameKey = aircraft->LocalizationKey(),
            .aircraftTier = aircraft->tier,
            .aircraftVisual = &visuals.GetAircraftVisual(aircraft->prefabIdentifier),
            .totalAttributes = AddBonuses(aircraft->GetCurrentLevelAttributes(levels), extras, configs),
            .isNewEconomy = newEconomy,
            .rarity = aircraft->rarity};
}

}  // namespace Stratolance::Match
