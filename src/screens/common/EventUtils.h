#pragma once

#include <string>

#include "data/events/EventsData.h"
#include "data/events/StratoCupData.h"

/// Texts that announce running events on buttons and tabs. They contain tags for pictures.
namespace Stratolance {
class GameCollections;
}

namespace Stratolance::EventUtils {

/// Returns for example "30% OFF" in the player's language. An offTextSize above 0 sets the font size of the words after
/// the number.
std::string DiscountText(int percentage, int offTextSize = 0);
/// Returns by how much the jet rush reduces times and prices, for example "30% OFF" behind a picture of a clock.
/// Returns "expired" if the event isn't running.
std::string GetJetRushTagText(const std::optional<JetRushConfig>& jetRush, bool hasLineBreak, bool hasOffText,
                              int offTextSize = 0);
/// Returns the event's name after pictures of what it makes cheaper. Returns "expired" if the event isn't running.
std::string GetCompactJetRushTagText(const std::optional<JetRushConfig>& jetRush);

struct BattleRushMultipliers {
    double xp = 1, soft = 1;
};
/// Returns how much more matches pay during the battle rush: 1 means as much as on other days.
BattleRushMultipliers GetBattleRushMultipliers(const std::optional<BattleRushConfig>& battleRush);

/// Returns a sentence that says what the cup is about.
std::string GetStratoCupMainDescription(const Cup& cup);
/// Returns one line for everything that scores points in the cup, for all its game modes.
std::string GetStratoCupBulletPointsDescription(const Cup& cup, const GameCollections& collections);
std::string GetGameModeStratoCupBulletPointsDescription(const Cup& cup, const std::string& gameModeKey,
                                                        const GameCollections& collections);

}  // namespace Stratolance::EventUtils
