/*
 * Builds a match description around one real player and fills the remaining places with bots. The
 * game mode's key decides how many places there are, and the player's XP is the input from which
 * the calculator picks each bot's aircraft, upgrades, cosmetics and consumables. The player is
 * added first and therefore has jet index 0.
 */
#include "match/control/client/PracticeMatch.h"

#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/match/BotPowerCalculationData.h"
#include "data/match/GamemodesUtils.h"
#include "match/jets/bots/BotPowerCalculator.h"

namespace Stratolance::Match {

static void AddItems(const std::vector<BotConsumableConfig>& items, auto& carried) {
    for (const BotConsumableConfig& item : items) {
        auto& added = *carried.Add();
        added.set_item_id(item.itemID);
        added.set_amount(item.amount);
    }
}

static void FillBot(protos::MatchPlayer& bot, const BotPowerModifiers& modifiers) {
    bot.set_aircraft_id(modifiers.aircraftId);
    for (auto& [part, level] : modifiers.upgrades) {
        auto& upgrade = *bot.add_upgrades();
        upgrade.set_key(part);
        upgrade.set_value(level);
    }
    for (const std::string& decal : modifiers.decalIds) bot.add_decal_ids(decal);
    bot.set_paint_job_id(modifiers.paintJobId);
    AddItems(modifiers.missiles, *bot.mutable_missiles());
    AddItems(modifiers.countermeasures, *bot.mutable_countermeasures());
}

protos::MatchInfo DescribePractice(RemoteConfigCollection& configs, std::string gamemodeKey, std::string environmentKey,
                                   const protos::MatchPlayer& localPlayer, const std::vector<std::string>& botNames) {
    protos::MatchInfo match;
    match.set_gamemode_key(std::move(gamemodeKey));
    match.set_environment_key(std::move(environmentKey));
    *match.add_players() = localPlayer;

    const BotPowerCalculator calculator(configs.Aircrafts(), configs.Decals(), configs.PaintJobs(),
                                        configs.BotPowerCalculationData());
    const auto xp = float(localPlayer.xp());
    const int playerTeam = localPlayer.team_id(), enemyTeam = playerTeam == 1 ? 2 : 1;
    const auto [teams, teammates] = GamemodesUtils::GetGameModeNumberOfTeamsAndTeammates(match.gamemode_key());
    // One place is already taken by the player. With 2 teams of 3, this adds 5 bots.
    for (int i = 0; i < teams * teammates - 1; ++i) {
        protos::MatchPlayer& bot = *match.add_players();
        bot.set_id(BotPowerCalculationData::MatchBotPlayerId);
        bot.set_name(size_t(i) < botNames.size() ? botNames[size_t(i)] : "Bot" + std::to_string(i + 1));
        // Bots alternate, starting with the enemy team. Of 5 bots, numbers 0, 2 and 4 become
        // enemies and 1 and 3 allies, so with the player each team has 3 jets.
        bot.set_team_id(i % 2 == 0 ? enemyTeam : playerTeam);
        bot.set_xp(int64_t(xp));
        // Calling the mutable accessor is enough to mark this submessage as present, although it
        // stays empty.
        bot.mutable_mmr_breakdown();
        FillBot(bot, calculator.CalculateModifiers(xp));
    }
    return match;
}

}  // namespace Stratolance::Match
