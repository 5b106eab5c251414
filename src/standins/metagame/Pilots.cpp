#include "standins/metagame/Pilots.h"

#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/EnergyData.h"
#include "data/game/GameUtils.h"
#include "data/items/EnhancementData.h"
#include "data/match/BotPowerCalculationData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesData.h"
#include "data/match/MissileData.h"
#include "engine/world/World.h"
#include "match/jets/bots/BotPowerCalculator.h"
#include "protocol/Message.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/ServerContent.h"

namespace Stratolance::Local {
namespace {

constexpr int JetsInMatch = 6;

void AddItem(google::protobuf::RepeatedPtrField<protos::Consumable>& slots, const std::string& id, int amount) {
    if (amount <= 0) return;
    protos::Consumable& item = *slots.Add();
    item.set_item_id(id);
    item.set_amount(amount);
}

/// What comes with every jet is never counted.
int AmountToCarry(const Account& player, const std::string& id, int most) {
    const bool builtIn = id.find("default") != std::string::npos;
    return builtIn ? most : std::min(most, player.AmountOf(id));
}

protos::MatchPlayer DescribeBot(const ServerContent& content, const protos::MatchPlayer& opponent) {
    const RemoteConfigCollection& configs = content.configs;
    const Match::BotPowerCalculator powers(configs.Aircrafts(), configs.Decals(), configs.PaintJobs(),
                                           configs.BotPowerCalculationData());
    const Match::BotPowerModifiers power = powers.CalculateModifiers(float(opponent.xp()));
    Engine::Random& random = Engine::World::Current().Randoms();

    protos::MatchPlayer bot;
    bot.set_id(BotPowerCalculationData::MatchBotPlayerId);
    bot.set_name(GameUtils::GetRandomBotName());
    bot.set_xp(int64_t(float(opponent.xp()) * random.Range(0.7f, 1.3f)) + random.Range(0, 300));
    bot.set_country_code(content.collections.flags.GetRandomFlag().CountryCode());
    bot.set_aircraft_id(power.aircraftId);
    for (auto& [part, level] : power.upgrades) Protocol::Set(*bot.mutable_upgrades(), part, level);
    for (auto& item : power.missiles) AddItem(*bot.mutable_missiles(), item.itemID, item.amount);
    for (auto& item : power.countermeasures) AddItem(*bot.mutable_countermeasures(), item.itemID, item.amount);
    for (auto& decal : power.decalIds) bot.add_decal_ids(decal);
    bot.set_paint_job_id(power.paintJobId);
    bot.mutable_mmr_breakdown();
    return bot;
}

}  // namespace

protos::MatchPlayer DescribePilot(Request& request, Account& player, const protos::FindMatchArgs& wishes) {
    const RemoteConfigCollection& configs = request.content.configs;
    const protos::Aircraft& aircraft = player.SelectedAircraft();
    protos::MatchPlayer pilot;
    pilot.set_id(player.Id());
    pilot.set_name(player.player.player_name());
    pilot.set_xp(player.XP());
    pilot.set_country_code(player.player.player_flag_id());
    pilot.set_clan_tag(ClanTagOf(request, player));
    pilot.set_has_div_aduz_pass(player.HasDivAduzPass());
    pilot.set_aircraft_id(aircraft.aircraft_id());
    pilot.set_aircraft_star_fragments(aircraft.star_fragments());
    for (auto& part : aircraft.upgrades()) Protocol::Set(*pilot.mutable_upgrades(), part.key(), part.value());
    for (auto& decal : player.player.decals()) {
        if (decal.selected() && decal.aircraft_id() == aircraft.aircraft_id()) pilot.add_decal_ids(decal.id());
    }
    for (auto& paintJob : player.player.paint_jobs()) {
        if (paintJob.selected() && paintJob.aircraft_id() == aircraft.aircraft_id()) {
            pilot.set_paint_job_id(paintJob.id());
        }
    }
    for (auto& id : wishes.missiles()) {
        AddItem(*pilot.mutable_missiles(), id, AmountToCarry(player, id, configs.Missile().MaxPerMatch()));
    }
    for (auto& id : wishes.countermeasures()) {
        const int most = configs.PlayerCountermeasure().MaxPerMatch();
        AddItem(*pilot.mutable_countermeasures(), id, AmountToCarry(player, id, most));
    }
    for (auto& id : wishes.enhancements()) {
        const Enhancement* enhancement = configs.Enhancements().Enhancements().Find(id);
        const int most = enhancement ? enhancement->maxPerMatch : 0;
        AddItem(*pilot.mutable_enhancements(), id, AmountToCarry(player, id, most));
    }
    const EnergyData& energy = configs.Energy();
    pilot.set_consume_energy(energy.Enabled() && !player.HasUnlimitedEnergy() &&
                             player.player.player_energy().charges() >= energy.ChargesPerMatch());
    pilot.set_is_trial(wishes.has_trial_index());
    pilot.set_trial_index(wishes.has_trial_index() ? std::max(wishes.trial_index(), 0) : 0);
    const double matches = player.player.wins() + player.player.losses();
    pilot.set_mmr(1000 + 15.0 * (player.player.wins() - player.player.losses()));
    pilot.mutable_mmr_breakdown()->set_mu(pilot.mmr());
    pilot.mutable_mmr_breakdown()->set_sigma(350 / (1 + matches / 10));
    return pilot;
}

protos::MatchInfo DescribeMatch(const ServerContent& content, const std::string& gamemodeKey,
                                std::vector<protos::MatchPlayer> pilots) {
    Engine::Random& random = Engine::World::Current().Randoms();
    const RemoteConfigCollection& configs = content.configs;
    std::vector<std::string> maps;
    for (auto& [key, map] : configs.EnvironmentData().RemoteConfig().maps) {
        if (map.enabled) maps.push_back(key);
    }
    protos::MatchInfo match;
    match.set_gamemode_key(gamemodeKey);
    match.set_environment_key(maps.at(size_t(random.Range(0, int(maps.size())))));
    match.set_spawn_points_variant(configs.GamemodesData()
                                       .GetGamemode(gamemodeKey)
                                       .GetRandomSpawnPointVariantForMap(match.environment_key())
                                       .value_or(gamemodeKey));
    match.set_is_new_economy(content.clientConfig.new_economy().enabled());

    while (pilots.size() < JetsInMatch) pilots.push_back(DescribeBot(content, pilots.front()));
    // Teams are equally strong, and either of them has the first pilot.
    int members[2] = {};
    for (auto& pilot : pilots) {
        if (pilot.team_id() != 0) ++members[pilot.team_id() - 1];
    }
    const bool swapTeams = random.Range(0, 2) == 1;
    for (auto& pilot : pilots) {
        if (pilot.team_id() == 0) pilot.set_team_id(members[0] <= members[1] ? 1 : 2), ++members[pilot.team_id() - 1];
        if (swapTeams) pilot.set_team_id(3 - pilot.team_id());
        *match.add_players() = std::move(pilot);
    }
    return match;
}

const protos::MatchPlayer* PilotOf(const protos::MatchInfo& match, const std::string& playerId) {
    for (auto& pilot : match.players()) {
        if (pilot.id() == playerId) return &pilot;
    }
    return nullptr;
}

}  // namespace Stratolance::Local
