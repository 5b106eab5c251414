/*
 * Chooses the texts of a notification for a language, and works out when it is due from its
 * configured start and repeat interval.
 */
#include "data/game/RemoteNotificationsData.h"

#include "data/Services.h"
#include "engine/base/Expression.h"
#include "libs/logging/Logger.h"

namespace Stratolance {
namespace {

constexpr size_t LongestPattern = 100;  // more than any language needs, and still fast to match

}  // namespace

void RemoteNotification::Describe(Engine::Fields& fields) {
    fields("Id", id)("Localization", localization)("PictureURL", pictureURL);
    fields("FireAtUnix", fireAtUnix)("RepeatAfterMinutes", repeatAfterMinutes);
}

auto RemoteNotification::GetLocalizationDataForLanguage(std::string_view language) const -> const LocalizationData* {
    // Keys are tried in the map's order, so a specific key must come before a general one that
    // also matches.
    for (auto& [pattern, texts] : localization) {
        if (pattern.size() > LongestPattern) {
            Logger::LogError("Notification {0} has a language key that is too long: {1} characters", id,
                             pattern.size());
        } else if (Engine::Expression("^" + pattern, Engine::Expression::IgnoreCase).Fits(language)) {
            return &texts;
        }
    }
    // Looks up the literal key "en" and doesn't treat it as a pattern.
    return localization.Find("en");
}

Engine::DateTime RemoteNotification::GetFireUtcDate() const {
    Engine::DateTime fire = Engine::DateTime::FromUnixSeconds(fireAtUnix), now = Services::UtcNow();
    if (fire >= now || repeatAfterMinutes == 0) return fire;
    // Counts whole minutes since the start. With a repeat of 10 and 25 minutes elapsed, 25 / 10 +
    // 1 = 3 intervals, so the result is 30 minutes after the start.
    int64_t elapsed = (now - fire).Ticks() / Engine::TimeSpan::TicksPerMinute;
    return fire.AddMinutes(double((elapsed / repeatAfterMinutes + 1) * repeatAfterMinutes));
}

}  // namespace Stratolance
