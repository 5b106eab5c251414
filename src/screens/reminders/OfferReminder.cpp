/*
 * Picks the shop offer that is due and shows it in a popup. Watch calls back when prices arrive or
 * the offers change, CanBeShown tests the general conditions, and CreatePopup chooses an offer and
 * saves the time of its display. These times are kept in the preferences as JSON, and
 * GetOfferToDisplay reads them to leave out offers in their cooldown. ForceDisplay chooses in the
 * same way but skips the conditions and saves nothing.
 */
#include "screens/reminders/OfferReminder.h"

#include <algorithm>

#include "analytics/AnalyticsManager.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "data/Parameters.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/OfferImpressionData.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "screens/offers/OfferPopupViewController.h"
#include "screens/offers/OfferUtils.h"

namespace Stratolance {
namespace {

/// When each offer was last shown: Unix seconds as text, by the offer's id.
using TimesOfOffers = Engine::OrderedMap<std::string, std::string>;

TimesOfOffers ReadTimesOfOffers() {
    try {
        return Engine::FromJson<TimesOfOffers>(EnvPlayerPrefs::GetOfferReminderLastSeenEpoch());
    } catch (const std::exception&) {
        // Nothing was saved yet, or it can't be read. All offers count as new then.
        return {};
    }
}

// Metadata that isn't an object counts as having no keys, so it gives the fallback.
int NumberOf(const Engine::Json& metadata, const char* key, int fallback) {
    const auto found = metadata.is_object() ? metadata.find(key) : metadata.end();
    return found == metadata.end() ? fallback : Engine::Saturate<int>(ToNumber(*found, key, fallback));
}

}  // namespace

void OfferReminder::Watch(const std::function<void()>& check, Engine::Subscriptions& whileOnScreen) {
    // The callbacks hold their own copy of check, so they may outlive the caller's object.
    whileOnScreen += requestors->store->Provider().PricesAvailable.Subscribe([check] { check(); });
    whileOnScreen += caches.purchasableItems->AddCacheObserverCallback([check](const auto&) { check(); });
}

// True doesn't promise a popup: the offers may still be in their cooldown, and then CreatePopup
// returns null.
bool OfferReminder::CanBeShown(int timesShown) const {
    const OfferImpressionData& impression = configs.OfferImpression();
    return impression.Enabled() && caches.player->TotalBattles() >= impression.MinBattlesToDisplay() &&
           timesShown < impression.OffersPerCycle() && requestors->store->PricesLoaded() &&
           !caches.purchasableItems->AvailableOffers().empty();
}

int OfferReminder::Turns() const {
    constexpr int Most = 20;  // reminders that come later wait for all turns, even if no offer is due
    return std::min(configs.OfferImpression().OffersPerCycle(), Most);
}

std::unique_ptr<ViewController> OfferReminder::CreatePopup(ViewController&) {
    const StoreProduct offer = GetOfferToDisplay();
    if (!offer) return nullptr;
    auto popup = factory.CreateOfferPopupViewController();
    popup->Setup(offer, false);
    AnalyticsManager::ReportOfferPopupDisplayed(*offer, Name());
    // The offer's cooldown starts when its popup is created, not when the player closes it.
    UpdateLastDisplayedAt(offer->id);
    return popup;
}

// Since no time is saved here, repeated calls can show the same offer again. Cooldowns from
// earlier displays still count.
void OfferReminder::ForceDisplay() {
    const StoreProduct offer = GetOfferToDisplay();
    ViewController* screen = wireframe.CurrentViewController();
    if (!offer || !screen) return;
    auto popup = factory.CreateOfferPopupViewController();
    popup->Setup(offer, true);
    // The debug console may be open on the screen.
    screen->TopPresentedViewController().PresentViewController(std::move(popup));
}

OfferReminder::StoreProduct OfferReminder::GetOfferToDisplay() const {
    const TimesOfOffers times = ReadTimesOfOffers();
    const int64_t now = AppDateTime::UtcNow().ToUnixSeconds();
    StoreProduct best;
    int bestPriority = 0;
    for (const StoreProduct& offer : caches.purchasableItems->AvailableOffers()) {
        const Engine::Json metadata = StoreItemHelper::GetStoreProductMetadata(*offer);
        const std::string* seen = times.Find(offer->id);
        const auto seenAt = seen ? Engine::ParseInteger<int64_t>(*seen) : std::nullopt;
        // An offer that is shown only once can have a cooldown of any length.
        const int64_t cooldown = int64_t{3600} * NumberOf(metadata, "offerPopupCooldown", 6);
        // With the default of 6 hours, the cooldown is 21600 seconds. At time 100000, an offer
        // seen at 78400 is still left out and one seen at 78399 is due. A missing or unreadable
        // time counts as due.
        if (seenAt && *seenAt >= now - cooldown) continue;
        const int priority = NumberOf(metadata, "offerPopupPriority", 0);
        // The higher priority wins and a tie goes to the id that sorts first, so the order of the
        // offers doesn't matter. With c at 1, b at 5 and a at 5, the choice moves from c to b to
        // a.
        if (best &&
            (priority < bestPriority || (priority == bestPriority && Engine::CompareText(best->id, offer->id) < 0)))
            continue;
        best = offer;
        bestPriority = priority;
    }
    return best;
}

void OfferReminder::UpdateLastDisplayedAt(const std::string& offerId) {
    TimesOfOffers times;
    // Drop the times of offers that aren't in the shop any more.
    const auto offers = caches.purchasableItems->AvailableOffers();
    for (auto& [id, time] : ReadTimesOfOffers()) {
        if (std::ranges::any_of(offers, [&id = id](const StoreProduct& offer) { return offer->id == id; })) {
            times[id] = time;
        }
    }
    // Set after the loop, which may have copied an older time for the same offer.
    times[offerId] = std::to_string(AppDateTime::UtcNow().ToUnixSeconds());
    EnvPlayerPrefs::SetOfferReminderLastSeenTimestamp(Engine::ToJsonText(times));
}

}  // namespace Stratolance
