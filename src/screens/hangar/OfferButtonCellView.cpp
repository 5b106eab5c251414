/*
 * Fills the button of a shop offer with its title, value text and background, and then with either
 * one large aircraft picture or a set of item cells. Setup does the shared part and calls the
 * virtual BuildItemCells only if there is no aircraft to show, so a template can change its cells
 * without touching the rest. The calendar version takes its cells from the configured premium
 * calendar instead of from the offer's own items.
 */
#include "screens/hangar/OfferButtonCellView.h"

#include <set>

#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "data/economy/RewardsCalendarData.h"
#include "screens/common/TopBarViewController.h"
#include "screens/offers/OfferCellView.h"
#include "screens/offers/OfferUtils.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<BundleOffer_Button, JetOffer_Button, TierOffer_Button, PremiumCalendar_Button>
    registered;

/// Returns the last aircraft in the offer. Null if there is none, or if the offer also has paint jobs.
const Aircraft* OfferedAircraftAlone(const ScreenServices& services, const Harrowen::Store::Models::Product& offer) {
    const Aircraft* aircraft = nullptr;
    for (auto& item : offer.content.items) {
        // A paint job anywhere in the list rules out the large picture, even after an aircraft was
        // found. This is why the loop can't stop at the first aircraft.
        if (services.collections.paintJobs.GetPaintJobById(item.id)) return nullptr;
        // Items that are neither paint jobs nor aircraft don't matter here: an aircraft sold
        // together with currency still counts as alone.
        if (const Aircraft* found = services.configs.Aircrafts().GetAircraftById(item.id)) aircraft = found;
    }
    return aircraft;
}

}  // namespace

void OfferButtonCellView::Setup(const ScreenServices& services, const Harrowen::Store::Models::Product& offer) {
    const Engine::Json metadata = StoreItemHelper::GetStoreProductMetadata(offer);
    offerName->SetText(StoreItemHelper::GetOfferTitle(metadata));
    valueText->SetText(OfferUtils::BuildValueString(offer));
    ShowOfferBackground(backgroundImage, StoreItemHelper::GetText(metadata, "prefabBackground"));
    const Aircraft* aircraft = OfferedAircraftAlone(services, offer);
    aircraftImage->Owner().SetActive(aircraft != nullptr);
    if (aircraft) {
        aircraftImage->SetPicture(PaintedThumbnail(aircraft->prefabIdentifier));
    } else {
        BuildItemCells(services, offer);
    }
}

void OfferButtonCellView::BuildItemCells(const ScreenServices& services,
                                         const Harrowen::Store::Models::Product& offer) {
    AddOfferItems(services, offer.content, *itemCellPrefab, cellsTransform->Owner(), maxItemsInCell, false);
}

void OfferButtonCellView::Describe(Engine::Fields& fields) {
    fields("MaxItemsInCell", maxItemsInCell)("offerName", offerName)("valueText", valueText);
    fields("cellsTransform", cellsTransform)("itemCellPrefab", itemCellPrefab);
    fields("aircraftImage", aircraftImage)("backgroundImage", backgroundImage);
}

void CalendarOfferButtonCellView::BuildItemCells(const ScreenServices& services,
                                                 const Harrowen::Store::Models::Product& offer) {
    const auto& items = offer.content.items;
    // The first item of the offer identifies the calendar, so the list must be checked before
    // items[0] is read. Without items, a matching calendar or rewards, the button simply gets no
    // cells.
    const RewardsCalendarTrack* calendar =
        items.empty() ? nullptr : services.configs.RewardsCalendar().GetPremiumCalendarByID(items[0].id);
    if (!calendar || calendar->rewards.empty()) return;
    const auto add = [this]() -> GenericOfferItem& { return AddRow(*itemCellPrefab, cellsTransform->Owner()); };
    // Relies on the check above: for an empty list, size() - 1 would wrap around to a huge index.
    const size_t last = calendar->rewards.size() - 1;
    // The set removes duplicates and keeps the days in order. 30 rewards give the days 0, 1 and
    // 29, two rewards give 0 and 1, and a single reward gives just 0.
    for (size_t day : std::set<size_t>{0, std::min<size_t>(1, last), last}) {
        const Reward& reward = calendar->rewards[day];
        // A day adds up to three cells: hard currency, soft currency and the first of its
        // consumables.
        if (reward.currency.hard > 0) add().SetupHardCurrency(reward.currency.hard);
        if (reward.currency.soft > 0) add().SetupSoftCurrency(reward.currency.soft);
        if (reward.consumables.empty()) continue;
        const RewardConsumable& first = reward.consumables[0];
        if (const Consumable* consumable =
                services.collections.consumables.GetByIdAndTryWithTier(first.itemId, services.caches.player->Tier())) {
            add().Setup(*consumable, first.amount, false);
        }
    }
}

}  // namespace Stratolance
