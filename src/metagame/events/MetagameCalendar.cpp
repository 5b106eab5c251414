/*
 * Compares the current day and rush events with those of the previous check, at most once for each
 * second of the clock. A difference is announced through the player cache, whose observers then
 * read everything again.
 */
#include "metagame/events/MetagameCalendar.h"

#include "data/RemoteConfigCollection.h"
#include "data/events/EventsData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/purchases/Discounts.h"

namespace Stratolance {

MetagameCalendar::MetagameCalendar(const MetagameServices& services) : MetagameRequestor(services) {
    ticks.AddRunner(*this);
}

MetagameCalendar::Page MetagameCalendar::Today(Engine::DateTime now) const {
    constexpr int64_t SecondsPerDay = 24 * 3600;
    const auto battles = configs.Events().BattleRushConfig();
    const auto supplies = configs.Events().SupplyRushConfig();
    // Whole days since the Unix epoch, so the day changes at midnight UTC: second 172799 gives 1
    // and 172800 gives 2.
    return {.day = now.ToUnixSeconds() / SecondsPerDay,
            .jetRush = IsJetRushActive(configs, *caches.player),
            .battleRush = battles && battles->IsAvailable(),
            .supplyRush = supplies && supplies->IsAvailable()};
}

void MetagameCalendar::ExecuteOnTick() {
    const Engine::DateTime now = AppDateTime::UtcNow();
    // Ticks within the same second end here, before the configuration is read.
    if (std::exchange(lastSecond, now.ToUnixSeconds()) == now.ToUnixSeconds()) return;
    const Page today = Today(now);
    const std::optional<Page> before = std::exchange(page, today);
    // The first check only stores the page, as there is nothing to compare it with.
    if (!before || *before == today) return;
    // Rewards of seasons that have ended arrive in the inbox.
    if (before->day != today.day) caches.inbox->ForceDirty();
    // Comes after ForceDirty, so observers already find the inbox marked for a new fetch.
    caches.player->NotifyObservers();
}

}  // namespace Stratolance
