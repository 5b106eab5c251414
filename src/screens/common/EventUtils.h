#pragma once

#include <string>

#include "data/events/EventsData.h"
#include "data/events/StratoCupData.h"

/// How running events are announced on buttons and tabs. Their texts hold pictures.
namespace Stratolance {
class GameCollections;
}

namespace Stratolance::EventUtils {

/// "30% OFF", as the player's language says it. The words may be smaller than the number.
std::string DiscountText(int percentage, int offTextSize = 0);
/// What the jet rush takes off times and prices: "30% OFF"…
std::string GetJetRushTagText(const std::optional<JetRushConfig>& jetRush, bool hasLineBreak, bool hasOffText,
                              int offTextSize = 0);
/// Its name, with pictures of what is cheaper.
std::string GetCompactJetRushTagText(const std::optional<JetRushConfig>& jetRush);

struct BattleRushMultipliers {
    double xp = 1, soft = 1;
};
/// What matches pay now, compared to other days.
BattleRushMultipliers GetBattleRushMultipliers(const std::optional<BattleRushConfig>& battleRush);

/// What the cup is about, in a sentence.
std::string GetStratoCupMainDescription(const Cup& cup);
/// A line for everything that gives points, for each game mode.
std::string GetStratoCupBulletPointsDescription(const Cup& cup, const GameCollections& collections);
std::string GetGameModeStratoCupBulletPointsDescription(const Cup& cup, const std::string& gameModeKey,
                                                        const GameCollections& collections);

}  // namespace Stratolance::EventUtils
