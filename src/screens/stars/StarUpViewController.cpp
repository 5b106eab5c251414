/*
 * Runs the panel where the player raises the selected aircraft's stars one fragment at a time.
 * Present connects the buttons, builds the cards and then subscribes to the aircraft and player
 * caches, whose callbacks redraw the cards, the attributes and the costs. A click checks the cost
 * and the balances again and sends a purchase request, and the result comes back to the panel
 * through those same callbacks. Fragment counts are the shared unit: they index the star tier
 * table directly, and dividing them by StarView::Fragments gives whole stars.
 */
#include "screens/stars/StarUpViewController.h"

#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/economy/StarTierData.h"
#include "libs/localization/CapitalText.h"
#include "metagame/aircraft/EquippedCosmetics.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/hangar/scene/HangarController.h"

namespace Stratolance {

const Engine::RegisterComponents<StarTierCardItem, StarUpView> registered;

void StarTierCardItem::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvasGroup)("starTierView", starTierView)("checkmark", checkmark);
    fields("starsText", starsText)("unlockText", unlockText);
}

// Runs again on every refresh, so it sets both the reached and the unreached look instead of only
// switching one on.
void StarTierCardItem::Setup(int ownedFragments, int cardStars, float statIncrement) {
    using Dravo::LocalizationManager;
    // The integer division drops a star that is only partly collected, so a card counts as reached
    // only once all fragments of its star are owned.
    const bool reached = ownedFragments / StarView::Fragments >= cardStars;
    starTierView->SetupWithFragments(cardStars * StarView::Fragments);
    starsText->SetText(LocalizationManager::GetLocalizedString(cardStars < 2 ? "star" : "stars", cardStars));
    // statIncrement is a fraction: 0.05 is shown as +5%, and the same figure stands for both
    // attributes.
    unlockText->SetText(
        FormatUtils::FormatInline({LocalizationManager::GetLocalizedString("aircraftAttributeFirepower"),
                                   LocalizationManager::GetLocalizedString("aircraftAttributeArmor")}) +
        " +" + FormatUtils::FormatDecimal(100 * double(statIncrement), 0) + "%");
    checkmark->Owner().SetActive(reached);
    canvasGroup->SetAlpha(reached ? 0.5f : 1);
}

void StarUpView::Describe(Engine::Fields& fields) {
    // Keeps the base view's own fields in the description, in addition to the ones added below.
    AttachableView::Describe(fields);
    fields("scrollView", scrollView)("starTierCardPrefab", starTierCardPrefab)("aircraftNameText", aircraftNameText);
    fields("powerText", powerText)("starTierView", starTierView)("attributes", attributes);
    fields("specificShardButton", specificShardButton)("genericShardButton", genericShardButton);
    fields("infoButton", infoButton);
}

StarUpViewController::StarUpViewController(const ScreenServices& services)
    : ScreenServices(services),
      currentAircraft(configs.Aircrafts().GetAircraftById(caches.aircrafts->SelectedAircraftId())) {
    UseAutomaticSounds = false;
}

void StarUpViewController::Present() {
    // The other methods dereference currentAircraft without a check. Returning before anything is
    // subscribed keeps them from being reached while it is null.
    if (!currentAircraft) return;
    subscriptions += view->specificShardButton->OnClick.Subscribe([this] { HandlePurchaseClick(false); });
    subscriptions += view->genericShardButton->OnClick.Subscribe([this] { HandlePurchaseClick(true); });
    subscriptions += view->infoButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateShardInfoPopupViewController()); });
    // The hangar is looked up at each showing and hiding because there may be none. The room made
    // for the panel here is given back in OnHidden, so the two must stay paired.
    subscriptions += view->OnShown.Subscribe([this] {
        HangarController* hangar = HangarController::Find();
        if (!hangar) return;
        hangar->CameraFocusManager->ChangeFocusToAircrafts();
        hangar->MakeRoomForPanel(*currentAircraft);
    });
    subscriptions += view->OnHidden.Subscribe([] {
        if (HangarController* hangar = HangarController::Find()) hangar->TakeRoomBack();
    });
    // Must come before the cache subscriptions, because a refresh indexes all TotalStarTiers
    // cards.
    SetupStarCardsList();
    // Both caches matter: one holds the star fragments, the other the shard balances that decide
    // the button colors and captions.
    const auto refresh = [this](const auto&) { SetupAttributesPanel(); };
    subscriptions += caches.aircrafts->AddCacheObserverCallback(refresh);
    subscriptions += caches.player->AddCacheObserverCallback(refresh, true);
}

void StarUpViewController::SetupStarCardsList() {
    std::vector<Engine::RectTransform*> places;
    for (int i = 0; i < TotalStarTiers; ++i) {
        cards.push_back(&AddRow(*view->starTierCardPrefab, view->scrollView->Content()->Owner()));
        places.push_back(&Engine::RectTransform::Of(cards.back()->Owner()));
    }
    // Begin at the first star that isn't reached yet.
    const int reached = caches.aircrafts->GetStarFragments(currentAircraft->id) / StarView::Fragments;
    // With all five stars reached, the index would be 5, one past the last card, so it is limited
    // to 4.
    view->scrollView->SetUp(places, std::min(reached, TotalStarTiers - 1));
}

void StarUpViewController::SetupAttributesPanel() {
    const MetagameAircraft* owned = caches.aircrafts->TryGetOwnedAircraftById(currentAircraft->id);
    if (!owned) return;
    const auto& tiers = configs.StarTier().StarTierConfig().tiers;
    for (int i = 0; i < TotalStarTiers; ++i) {
        // The table has one entry per fragment, so the card for star i + 1 reads the entry at
        // which that star is complete. If the table is too short, the card shows an increase of 0.
        const size_t tier = size_t((i + 1) * StarView::Fragments);
        cards[size_t(i)]->Setup(owned->starFragments, i + 1, tier < tiers.size() ? tiers[tier].statIncrement : 0);
    }

    const AircraftAttributes attributes = GetAttributesWithUpgrades(*owned, configs, caches, true, true);
    // A copy with one more fragment serves to preview the upgrade. Without a next fragment it
    // stays equal to the owned aircraft, so no gain is shown.
    MetagameAircraft next = *owned;
    const int cost = NextCost();
    if (cost >= 0) ++next.starFragments;
    view->aircraftNameText->SetText(Engine::ToUpper(currentAircraft->GetNameLocalized()));
    view->powerText->SetText(PowerCaption(attributes.GetAircraftPower()));
    const auto step = size_t(owned->starFragments);
    view->starTierView->SetupWithFragments(step < tiers.size() ? tiers[step].fragments : owned->starFragments);
    view->attributes->SetAttributes(attributes,
                                    GetAttributesWithUpgrades(next, configs, caches, true, true) + -attributes,
                                    configs.Aircrafts().GetAttributesMaxValues());

    ShowCosts(cost);
}

void StarUpViewController::ShowCosts(int cost) {
    constexpr const char *Enough = "FFFDAE", *TooFew = "F67277";
    const auto icon = [this](const std::string& currencyId) {
        const Shard* shard = configs.Currencies().TryGetShard(currencyId);
        return shard ? TextUtils::GetShardIcon(*shard) + " " : "";
    };
    const auto share = [](const char* color, int64_t balance, int64_t necessary) {
        return Engine::Format("<color=#{0}>{1}</color>/{2}", color, balance, necessary);
    };
    const GenericCurrencyCost* shards = currentAircraft->purchaseInfo.HasGenericCurrencyCost();
    const std::string ownIcon = icon(shards ? shards->currencyId : "");
    const std::string genericIcon = icon(CurrenciesData::RarityToCurrencyID(currentAircraft->rarity));
    const int64_t own = SpecificShards(), generic = GenericShards();
    const std::string label = CapitalText(cost < 0 ? "maxed" : "upgradeItemAction") +
                              "\n\u200E";  // keeps each icon before its number, also below Arabic text
    // Only a button that the player can pay with is green. The red number of missing shards needs a dark button.
    const auto styleFor = [cost](int64_t balance) {
        return cost >= 0 && balance >= cost ? "button-green" : "button-plain";
    };
    // Stays clickable when shards are missing, so that the click can answer with a toast. Only a
    // missing next fragment disables it.
    view->specificShardButton->SetInteractable(cost >= 0);
    view->specificShardButton->SetStyle(styleFor(own));
    view->specificShardButton->SetCaption(label + ownIcon +
                                          (cost < 0 ? Engine::Format("<color=#{0}>{1}</color>/-", Enough, own)
                                                    : share(own < cost ? TooFew : Enough, own, cost)));

    // Generic shards are only needed if the aircraft's own ones aren't enough.
    view->genericShardButton->Owner().SetActive(own < cost);
    view->genericShardButton->SetStyle(styleFor(own + generic));
    const char* color = own + generic < cost ? TooFew : Enough;
    // The aircraft's own shards are used up first and generic ones cover the rest. With a cost of
    // 10, 4 own and 20 generic shards, the caption reads 4/4 and 20/6. With only 5 generic shards
    // the total is 9, so both numbers turn red. Without own shards, the first part is left out.
    view->genericShardButton->SetCaption(label + (own > 0 ? ownIcon + share(color, own, own) + "  " : "") +
                                         genericIcon + share(color, generic, cost - own));
}

int StarUpViewController::NextCost() const {
    const auto& tiers = configs.StarTier().StarTierConfig().tiers;
    const size_t fragments = size_t(caches.aircrafts->GetStarFragments(currentAircraft->id));
    // Each entry holds the price of the step after it, so the last entry has none to offer. In a
    // table of 4 entries, 2 fragments give the cost in entry 2, while 3 fragments give -1.
    return fragments + 1 < tiers.size() ? tiers[fragments].currencyCostToUnlockNextTier : -1;
}

int64_t StarUpViewController::SpecificShards() const {
    const GenericCurrencyCost* own = currentAircraft->purchaseInfo.HasGenericCurrencyCost();
    // An aircraft without a shard price counts as having 0 own shards, which leaves the whole cost
    // to generic ones.
    return own ? caches.player->GetCurrencyBalance(own->currencyId) : 0;
}

int64_t StarUpViewController::GenericShards() const {
    return caches.player->GetCurrencyBalance(CurrenciesData::RarityToCurrencyID(currentAircraft->rarity));
}

void StarUpViewController::HandlePurchaseClick(bool withGenericShards) {
    if (!cooldown.LetsThrough()) return;
    FeedbackManager::PlayConfirmButton();
    const int cost = NextCost();
    if (cost < 0) return;
    // With a cost of 10, 4 own and 6 generic shards, the generic button gets through while the
    // specific one ends in the toast.
    if (SpecificShards() + (withGenericShards ? GenericShards() : 0) < cost) {
        return wireframe.DisplayToast(Dravo::LocalizationManager::GetLocalizedString("notEnoughCurrencyTitle"), 2,
                                      0.2f);
    }
    requestors->purchase->PurchaseStarTierUpgrade(*currentAircraft);
}

}  // namespace Stratolance
