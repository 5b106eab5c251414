/*
 * Sorts the match's players into the local player's side and all others, then averages ratings
 * over people and counts bots per side.
 */
#include "match/control/client/MatchPopulation.h"

#include "match/jets/JetSystemsController.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

MatchPopulation MatchPopulation::Of(const protos::MatchInfo& match, int playerJetIndex) {
    struct Side {
        double mmr = 0;
        int people = 0, bots = 0;
    } ally, opponent;
    const protos::MatchPlayer& local = match.players(playerJetIndex);
    for (auto& player : match.players()) {
        Side& side = player.team_id() == local.team_id() ? ally : opponent;
        if (player.id() == JetSystemsController::BotPlayerId) {
            ++side.bots;
        } else {
            ++side.people;
            side.mmr += player.mmr();
        }
    }
    // The sums are doubles, so a side without people yields 0.0 / 0 = NaN. People rated 1000 and
    // 1400 plus one bot average 1200.
    return {.mmrPlayer = local.mmr(),
            .mmrAverageAlly = ally.mmr / ally.people,
            .mmrAverageOpponent = opponent.mmr / opponent.people,
            .botCountAlly = ally.bots,
            .botCountOpponent = opponent.bots};
}

}  // namespace Stratolance::Match
