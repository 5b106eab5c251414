/*
 * Tells bots from human players in a match and selects the row of bot equipment for an experience
 * value. Both lookups share RowFor, which relies on rows sorted by increasing minXP.
 */
#include "data/match/BotPowerCalculationData.h"

#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance {

void BotPowerCalculationParams::Describe(Engine::Fields& fields) {
    fields("MinXP", minXP)("AircraftTier", aircraftTier)("Upgrades", upgrades)("PaintJobs", paintJobs);
    fields("Decals", decals)("Missiles", missiles)("Countermeasures", countermeasures);
}

bool BotPowerCalculationData::IsMatchBot(const protos::MatchPlayer* player) {
    // The null check must come first, because the id is read from the player.
    return !player || player->id() == MatchBotPlayerId;
}

int BotPowerCalculationData::CountHumanPlayers(const Players& players) {
    return int(std::count_if(players.begin(), players.end(), [](auto& player) { return !IsMatchBot(&player); }));
}

int64_t BotPowerCalculationData::GetMaxHumanPlayerXp(const Players& players) {
    int64_t most = 0;
    for (const protos::MatchPlayer& player : players) {
        if (!IsMatchBot(&player)) most = std::max(most, player.xp());
    }
    return most;
}

/// Returns the last row whose minimum the experience reaches, or the first row if it reaches none.
template <class Number>
static const BotPowerCalculationParams* RowFor(const std::vector<BotPowerCalculationParams>& rows, Number xp) {
    if (rows.empty()) return nullptr;
    // Starting at 1 makes the first row the fallback for values below its minimum.
    size_t next = 1;
    while (xp != 0 && next < rows.size() && xp >= Number(rows[next].minXP)) ++next;
    // The index is one past the chosen row. With minimums of 0, 100 and 500, an experience of 250
    // stops it at 2, which selects the row of 100.
    return &rows[next - 1];
}

const BotPowerCalculationParams* BotPowerCalculationData::GetBotParamsByRank(float xp) const {
    return RowFor(Params(), xp);
}

const BotPowerCalculationParams* BotPowerCalculationData::GetBotParamsByXp(int64_t xp) const {
    return RowFor(Params(), xp);
}

}  // namespace Stratolance
