/*
 * Turns facts about the player, parameters and amounts into single strings of the form
 * "name:value|name:value", so that a whole group fits into one parameter.
 */
#include "analytics/AnalyticsEvent.h"

#include "analytics/AnalyticsFacts.h"
#include "data/progress/RankData.h"

namespace Stratolance {

AnalyticsEvent& AnalyticsEvent::AddUserInformation() {
    const IAnalyticsFacts* facts = AnalyticsManager::Facts();
    // Before Setup there are no facts, and the event goes out without this parameter.
    if (!facts) return *this;
    const IPlayerState& player = facts->Player();
    // A player without a rank gets an empty last value, as in
    // "Tier:3|ClanId:c1|XpPoints:120|LeagueIndex:2|RankId:".
    return (*this)("UserInformation", Engine::Format("Tier:{0}|ClanId:{1}|XpPoints:{2}|LeagueIndex:{3}|RankId:{4}",
                                                     player.Tier(), facts->ClanId(), player.XP(), facts->LeagueIndex(),
                                                     player.Rank() ? player.Rank()->id : ""));
}

std::string AnalyticsEvent::ToText() const {
    std::string text;
    for (auto& [name, value] : parameters) text += (text.empty() ? "" : "|") + name + ":" + value;
    return text;
}

std::string AnalyticsEvent::ListOf(const Engine::OrderedMap<std::string, double>& amounts) {
    std::string text;
    for (auto& [name, amount] : amounts) {
        text += (text.empty() ? "" : "|") + name + ":" + Engine::FormatValue(amount).ToString();
    }
    return text;
}

}  // namespace Stratolance
