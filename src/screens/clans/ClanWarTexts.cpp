/*
 * Turns clan war data into the strings and the score fraction that the war views display. The
 * functions keep no state: each result follows from the arguments, the player's locale and, for
 * eligibility, the clan cache and the remote config, so views can call them again on each refresh.
 */
#include "screens/clans/ClanWarTexts.h"

#include "core/utilities/ClanUtils.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/social/ClanWarsData.h"
#include "engine/base/Humanizer.h"
#include "engine/base/Text.h"
#include "libs/clock/LocalTime.h"
#include "metagame/clans/MetagameClanCache.h"

namespace Stratolance::ClanWarTexts {

std::string Countdown(const char* label, Engine::TimeSpan left) {
    return Dravo::LocalizationManager::GetLocalizedString(label) + " " +
           TextUtils::GetIconMeshWithColor(TextUtils::IconClock, Prize) + " " + FormatUtils::TimeSpanShort(left);
}

std::string Dates(Engine::DateTime start, Engine::DateTime end) {
    const std::string culture = FormatUtils::LocalCultureInfo();
    return Engine::ShortDate(Dravo::LocalTime::FromUtc(start), culture) + " - " +
           Engine::ShortDate(Dravo::LocalTime::FromUtc(end), culture);
}

std::string NameAndTag(const ClanWarOpponent& opponent) {
    // Tags are stripped before the colour is added. The other way round, the colour would be
    // stripped too, and markup inside a name could restyle the rest of the text.
    return Engine::WithoutTags(opponent.name) + " " +
           TextUtils::SetColor(Engine::WithoutTags(ClanUtils::FormatTag(opponent.tag)), "#FFF6A7");
}

float OwnShare(int64_t score, int64_t opponentScore) {
    // Scores of 300 and 100 give 0.75. The test also keeps the division from running with a zero
    // sum.
    return score + opponentScore > 0 ? float(score) / float(score + opponentScore) : 0.5f;
}

std::string Earning(int boxes, bool claimed) {
    const char* texts[][2] = {{"clanWarsCurrentlyEarningSingular", "clanWarsCurrentlyEarningPlural"},
                              {"clanWarsClaimedSingular", "clanWarsClaimedPlural"}};
    // The row follows claimed and the column boxes > 1, so three claimed boxes give
    // clanWarsClaimedPlural. Zero boxes bypass the table, whatever claimed says.
    return Dravo::LocalizationManager::GetLocalizedString(boxes == 0 ? "clanWarsNoRewards" : texts[claimed][boxes > 1],
                                                          boxes);
}

std::string WhyIneligible(const ScreenServices& services, Engine::DateTime start) {
    // A war that starts exactly at eligibleUntil is still open to the clan.
    if (services.caches.clan->PlayerClan().eligibleUntil >= start) return "";
    const ClanWarsConfig& config = services.configs.ClanWars().RemoteConfig();
    return Dravo::LocalizationManager::GetLocalizedString("clanWarsIneligible", config.eligibility.minActiveMembers,
                                                          config.eligibility.membersLastLoginDays, config.penalty);
}

}  // namespace Stratolance::ClanWarTexts
