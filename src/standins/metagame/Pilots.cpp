#include "standins/metagame/Pilots.h"

#include <functional>
#include <numeric>

#include "data/MissingEntry.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/EnergyData.h"
#include "data/game/ConstantsData.h"
#include "data/game/GameUtils.h"
#include "data/items/ConsumablesData.h"
#include "data/items/EnhancementData.h"
#include "data/match/BotPowerCalculationData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesData.h"
#include "data/match/GamemodesUtils.h"
#include "data/match/MissileData.h"
#include "engine/world/World.h"
#include "match/control/records/GamemodeOverride.h"
#include "match/jets/bots/BotPowerCalculator.h"
#include "protocol/Message.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/ServerContent.h"

namespace Stratolance::Local {
namespace {

void AddItem(google::protobuf::RepeatedPtrField<protos::Consumable>& slots, const std::string& id, int amount,
             int least = 1) {
    if (amount < least) return;
    protos::Consumable& item = *slots.Add();
    item.set_item_id(id);
    item.set_amount(amount);
}

/// Adds the requested items of one type that the player owns, each once. The missile that every jet carries is
/// unlimited. Enhancements that are used up keep their place, so that the others keep their keys.
void AddOwnedItems(const ServerContent& content, const Account& player,
                   const google::protobuf::RepeatedPtrField<std::string>& wishes, ConsumableType type,
                   const std::function<int(const std::string& id)>& mostOf,
                   google::protobuf::RepeatedPtrField<protos::Consumable>& slots) {
    const int least = type == ConsumableType::Enhancement ? 0 : 1;
    for (const std::string& id : wishes) {
        const ConsumableConfig* item = content.configs.Consumables().GetById(id);
        if (!item || item->ConsumableType() != type) continue;
        if (std::ranges::any_of(slots, [&](auto& slot) { return slot.item_id() == id; })) continue;
        const bool builtIn = id == ConstantsData::FixedConsumableMissile;
        AddItem(slots, id, builtIn ? mostOf(id) : std::min(mostOf(id), player.AmountOf(id)), least);
    }
}

std::string NewBotName(const std::vector<protos::MatchPlayer>& pilots) {
    while (true) {
        std::string name = GameUtils::GetRandomBotName();
        if (std::ranges::none_of(pilots, [&](const auto& pilot) { return pilot.name() == name; })) return name;
    }
}

/// Creates a bot for a match with these pilots. The first of them must be a player, whose experience decides how strong
/// the bot is.
protos::MatchPlayer DescribeBot(const ServerContent& content, const std::vector<protos::MatchPlayer>& pilots) {
    const protos::MatchPlayer& opponent = pilots.front();
    const RemoteConfigCollection& configs = content.configs;
    const Match::BotPowerCalculator powers(configs.Aircrafts(), configs.Decals(), configs.PaintJobs(),
                                           configs.BotPowerCalculationData());
    const Match::BotPowerModifiers power = powers.CalculateModifiers(float(opponent.xp()));
    Engine::Random& random = Engine::World::Current().Randoms();

    protos::MatchPlayer bot;
    bot.set_id(BotPowerCalculationData::MatchBotPlayerId);
    bot.set_name(NewBotName(pilots));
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

/// In free for all, everybody is an opponent.
bool AreOpponents(const protos::MatchInfo& match, const protos::MatchPlayer& one, const protos::MatchPlayer& other) {
    const bool inTeams = GamemodesUtils::IsGameModeTeamBased(match.gamemode_key());
    return inTeams ? one.team_id() != other.team_id() : one.id() != other.id();
}

std::vector<const protos::MatchPlayer*> PeopleIn(const protos::MatchInfo& match) {
    std::vector<const protos::MatchPlayer*> people;
    for (auto& pilot : match.players()) {
        if (!BotPowerCalculationData::IsMatchBot(&pilot)) people.push_back(&pilot);
    }
    return people;
}

/// A kind of battle, as one of its players sees it, and how strong their opponents may be there. A bot with strength 1
/// can take and deal as much damage as any other.
struct KindOfBattle {
    KindOfBattle(const protos::MatchInfo& match, const protos::MatchPlayer& player) {
        int own = 0, others = 0;
        for (auto pilot : PeopleIn(match)) ++(AreOpponents(match, player, *pilot) ? others : own);
        key = match.gamemode_key();
        const bool isPayload = key == GamemodesUtils::PayloadKey, attacks = player.team_id() == int(Team::Attacker);
        if (isPayload) key += attacks ? " attack" : " defence";
        key += " " + std::to_string(own) + ":" + std::to_string(others);
        if (!GamemodesUtils::IsGameModeTeamBased(match.gamemode_key())) {
            first = 0.5f;
        } else if (isPayload && attacks && others > 0) {
            // Here, only the cargo planes change. One player with two bots does more damage to them than three players.
            first = 1 - 0.175f * float(own - 1);
        } else {
            // Each friend takes the place of a bot, and bots fly better than most players.
            first = 0.65f - 0.15f * float(std::max(own - others, 0));
        }
        if (player.is_trial()) most = 1.15f;  // the last level adds 30%
    }

    float StrengthFor(const localserver::AccountRecord& record) const {
        const auto* known = Protocol::Find(record.opponents(), key);
        return known ? known->value() : first;
    }

    std::string key;  // key of AccountRecord::opponents
    float first, most = 1.5f;
};

/// Returns the strength that suits the players whom this bot fights: in free for all the weakest of them, otherwise
/// their mean. Empty if it fights only bots.
std::optional<float> StrengthAgainstPlayers(Request& request, const protos::MatchInfo& match,
                                            const protos::MatchPlayer& bot) {
    constexpr float MorePerTrial = 0.15f;
    std::vector<float> strengths;
    for (auto pilot : PeopleIn(match)) {
        const Account* player = request.Find(pilot->id());
        if (!player || !AreOpponents(match, bot, *pilot)) continue;
        const KindOfBattle kind(match, *pilot);
        const float level = pilot->is_trial() ? float(pilot->trial_index()) : 0;
        strengths.push_back(std::min(kind.StrengthFor(player->record), kind.most) * (1 + MorePerTrial * level));
    }
    if (strengths.empty()) return std::nullopt;
    if (!GamemodesUtils::IsGameModeTeamBased(match.gamemode_key())) return *std::ranges::min_element(strengths);
    return std::accumulate(strengths.begin(), strengths.end(), 0.f) / float(strengths.size());
}

/// Returns how the game mode differs for players with this experience. Null if it doesn't.
const protos::BotOverrideGamemode* RulesFor(const ServerContent& content, int64_t xp, const std::string& gamemode) {
    const protos::BotPowerCalculationClientParam* row = nullptr;
    for (auto& one : content.botGamemodes.params()) {
        if (xp >= one.min_xp()) row = &one;
    }
    const auto* rules = row ? Protocol::Find(row->override_gamemodes(), gamemode) : nullptr;
    return rules ? &rules->value() : nullptr;
}

/// Returns the keys of the maps on which matches take place. Throws MissingEntry if there are none.
std::vector<std::string> EnabledMaps(const ServerContent& content) {
    const EnvironmentData& environments = content.configs.EnvironmentData();
    std::vector<std::string> maps;
    for (auto& [key, map] : environments.RemoteConfig().maps) {
        if (map.enabled && !map.sceneName.empty() && !map.sceneNameServer.empty()) maps.push_back(key);
    }
    if (maps.empty()) throw MissingEntry(environments.Key(), "map that is enabled");
    return maps;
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
    AddOwnedItems(
        request.content, player, wishes.missiles(), ConsumableType::Missile,
        [&](auto&) { return configs.Missile().MaxPerMatch(); }, *pilot.mutable_missiles());
    AddOwnedItems(
        request.content, player, wishes.countermeasures(), ConsumableType::Countermeasure,
        [&](auto&) { return configs.PlayerCountermeasure().MaxPerMatch(); }, *pilot.mutable_countermeasures());
    const auto mostEnhancements = [&](const std::string& id) {
        const Enhancement* enhancement = configs.Enhancements().Enhancements().Find(id);
        return enhancement ? enhancement->maxPerMatch : 0;
    };
    AddOwnedItems(request.content, player, wishes.enhancements(), ConsumableType::Enhancement, mostEnhancements,
                  *pilot.mutable_enhancements());
    const EnergyData& energy = configs.Energy();
    // Unlimited energy pays for a match like any other. It just doesn't decrease. Without the feature, every match is
    // paid for.
    pilot.set_consume_energy(!energy.Enabled() || player.HasUnlimitedEnergy() ||
                             player.player.player_energy().charges() >= energy.ChargesPerMatch());
    pilot.set_is_trial(wishes.has_trial_index());
    if (pilot.is_trial()) {
        // Trials have to be won in their order.
        const int next = Protocol::ValueOf(player.player.combat_trial_save(), wishes.game_mode());
        const bool free = request.content.forTesters && wishes.trial_index() >= 0;
        pilot.set_trial_index(free ? wishes.trial_index() : std::clamp(wishes.trial_index(), 0, next));
    }
    const double matches = player.Battles();
    pilot.set_mmr(1000 + 15.0 * (player.player.wins() - player.player.losses()));
    pilot.mutable_mmr_breakdown()->set_mu(pilot.mmr());
    pilot.mutable_mmr_breakdown()->set_sigma(350 / (1 + matches / 10));
    return pilot;
}

protos::MatchInfo DescribeMatch(const ServerContent& content, const std::string& gamemodeKey,
                                std::vector<protos::MatchPlayer> pilots) {
    Engine::Random& random = Engine::World::Current().Randoms();
    const std::vector<std::string> maps = EnabledMaps(content);
    protos::MatchInfo match;
    match.set_gamemode_key(gamemodeKey);
    match.set_environment_key(maps[size_t(random.Range(0, int(maps.size())))]);
    match.set_is_new_economy(content.configs.IsNewEconomyOn());

    if (const auto* rules = RulesFor(content, pilots.front().xp(), gamemodeKey)) {
        *match.mutable_override_gamemode() = *rules;
    }
    using Match::ProtoMatchInfoExtensions;
    match.set_spawn_points_variant(
        ProtoMatchInfoExtensions::DrawSpawnPointVariant(GamemodeOf(content, match), match.environment_key())
            .value_or(gamemodeKey));
    const auto [teams, teammates] = GamemodesUtils::GetGameModeNumberOfTeamsAndTeammates(gamemodeKey);
    while (int(pilots.size()) < teams * teammates) pilots.push_back(DescribeBot(content, pilots));
    // Both teams get the same size, and the first pilot can be in either of them.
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
    // A jet's index decides where it starts.
    random.Shuffle(*match.mutable_players());
    return match;
}

Gamemode GamemodeOf(const ServerContent& content, const protos::MatchInfo& match) {
    return Match::ProtoMatchInfoExtensions::ResolveGamemodeWithOverrides(
        match, content.configs.GamemodesData().GetGamemode(match.gamemode_key()));
}

void SuitOpponents(Request& request, protos::MatchInfo& match) {
    const bool inTeams = GamemodesUtils::IsGameModeTeamBased(match.gamemode_key());
    for (auto& bot : *match.mutable_players()) {
        const auto isFriend = [&](auto pilot) { return !AreOpponents(match, bot, *pilot); };
        if (!BotPowerCalculationData::IsMatchBot(&bot) || std::ranges::any_of(PeopleIn(match), isFriend)) continue;
        const auto strength = StrengthAgainstPlayers(request, match, bot);
        if (!strength) continue;
        protos::DumbBotSetup& setup = *bot.mutable_dumb_bot_setup();
        setup.set_enabled(true);
        setup.set_can_shoot(true);
        setup.set_life_percent(*strength);
        // In free for all, weak bots would otherwise shoot each other down as quickly as strong ones, and win before a
        // weak player does.
        setup.set_damage_percent(*strength * (inTeams ? 1 : std::min(*strength, 1.f)));
    }
    if (match.gamemode_key() != GamemodesUtils::PayloadKey) return;
    protos::MatchPlayer cargoPlane;
    cargoPlane.set_team_id(int(Team::Defender));
    const auto strength = StrengthAgainstPlayers(request, match, cargoPlane);
    if (!strength) return;
    const Gamemode mode = GamemodeOf(request.content, match);
    protos::BotGamemodeOverride& rules = *match.mutable_override_gamemode()->mutable_override();
    rules.set_override_ship_max_health_multiplier(true);
    rules.set_ship_max_health_multiplier(mode.shipMaxHealthMultiplier * *strength);
}

void RememberResult(const protos::MatchInfo& match, Account& player, bool won) {
    constexpr float Step = 1.25f, Least = 0.1f;
    const protos::MatchPlayer* pilot = PilotOf(match, player.Id());
    if (!pilot) return;
    const KindOfBattle kind(match, *pilot);
    const float strength = kind.StrengthFor(player.record);
    // In a trial, the strength may already be above its limit, because of other battles. A victory doesn't lower it.
    const float stronger = std::max(strength, std::min(strength * Step, kind.most));
    Protocol::Set(*player.record.mutable_opponents(), kind.key, won ? stronger : std::max(strength / Step, Least));
}

const protos::MatchPlayer* PilotOf(const protos::MatchInfo& match, const std::string& playerId) {
    for (auto& pilot : match.players()) {
        if (pilot.id() == playerId) return &pilot;
    }
    return nullptr;
}

}  // namespace Stratolance::Local
