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
/// Returns by how much the jet rush reduces times and prices, for example "30% OFF" after a picture of a clock. Returns
/// "expired" if the event isn't running.
std::string GetJetRushTagText(const std::optional<JetRushConfig>& jetRush, bool hasLineBreak, bool hasOffText,
                              int offTextSize = 0);
/// Returns the event's name, preceded by pictures of what the event makes cheaper. Returns "expired" if the event isn't
/// running.
std::string GetCompactJetRushTagText(const std::optional<JetRushConfig>& jetRush);

struct BattleRushMultipliers {
    double xp = 1, soft = 1;
};
/// Returns the factors by which the battle rush multiplies the rewards of matches. Both are 1 if the event isn't
/// running.
BattleRushMultipliers GetBattleRushMultipliers(const std::optional<BattleRushConfig>& battleRush);

/// Returns a sentence that says what the Strato Cup is about.
std::string GetStratoCupMainDescription(const Cup& cup);
/// Returns a list of everything that scores points in the cup, for all its game modes, one line each.
std::string GetStratoCupBulletPointsDescription(const Cup& cup, const GameCollections& collections);
std::string GetGameModeStratoCupBulletPointsDescription(const Cup& cup, const std::string& gameModeKey,
                                                        const GameCollections& collections);

}  // namespace Stratolance::EventUtils
