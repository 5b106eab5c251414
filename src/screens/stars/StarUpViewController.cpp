#include "screens/stars/StarUpViewController.h"

#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/economy/StarTierData.h"
#include "metagame/aircraft/EquippedCosmetics.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"

namespace Stratolance {

static const Engine::RegisterComponents<StarTierCardItem, StarUpView> starUpRegistered;

void StarTierCardItem::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvasGroup)("starTierView", starTierView)("checkmark", checkmark);
    fields("starsText", starsText)("unlockText", unlockText);
}

void StarTierCardItem::Setup(int ownedFragments, int cardStars) {
    using Dravo::LocalizationManager;
    const bool reached = ownedFragments / StarView::Fragments >= cardStars;
    const std::string stars = LocalizationManager::GetLocalizedString(cardStars < 2 ? "star" : "stars", cardStars);
    starTierView->SetupWithFragments(ownedFragments);
    starsText->SetText(stars);
    unlockText->SetText(LocalizationManager::GetLocalizedString("starTierUnlock", stars));
    checkmark->Owner().SetActive(reached);
    canvasGroup->SetAlpha(reached ? 0.5f : 1);
}

void StarUpView::Describe(Engine::Fields& fields) {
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
    if (!currentAircraft) return;
    subscriptions += view->specificShardButton->OnClick.Subscribe([this] { HandlePurchaseClick(false); });
    subscriptions += view->genericShardButton->OnClick.Subscribe([this] { HandlePurchaseClick(true); });
    subscriptions += view->infoButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateShardInfoPopupViewController()); });
    SetupStarCardsList();
    const auto refresh = [this](const auto&) { SetupAttributesPanel(); };
    subscriptions += caches.aircrafts->AddCacheObserverCallback(refresh);
    subscriptions += caches.player->AddCacheObserverCallback(refresh, true);
}

void StarUpViewController::SetupStarCardsList() {
    std::vector<Engine::RectTransform*> places;
    for (int i = 0; i < TotalStarTiers; ++i) {
        Engine::Entity& copy = view->starTierCardPrefab->Owner().Clone(&view->scrollView->Content()->Owner());
        copy.SetActive(true);
        cards.push_back(copy.Get<StarTierCardItem>());
        places.push_back(&Engine::RectTransform::Of(copy));
    }
    // The first one that isn't reached yet
    const int reached = caches.aircrafts->GetStarFragments(currentAircraft->id) / StarView::Fragments;
    view->scrollView->SetUp(places, std::min(reached, TotalStarTiers - 1));
}

void StarUpViewController::SetupAttributesPanel() {
    const MetagameAircraft* owned = caches.aircrafts->TryGetOwnedAircraftById(currentAircraft->id);
    if (!owned) return;
    for (int i = 0; i < TotalStarTiers; ++i) cards[size_t(i)]->Setup(owned->starFragments, i + 1);

    const AircraftAttributes attributes = GetAttributesWithUpgrades(*owned, configs, caches, true, true);
    MetagameAircraft next = *owned;
    const int cost = NextCost();
    if (cost >= 0) ++next.starFragments;
    view->aircraftNameText->SetText(Engine::ToUpper(currentAircraft->GetNameLocalized()));
    view->powerText->SetText(Dravo::LocalizationManager::GetLocalizedString(
        "aircraftPower", FormatUtils::FormatInteger(attributes.GetAircraftPower())));
    view->starTierView->SetupWithFragments(owned->starFragments);
    view->attributes->SetAttributes(attributes,
                                    GetAttributesWithUpgrades(next, configs, caches, true, true) + -attributes,
                                    configs.Aircrafts().GetAttributesMaxValues());

    const auto caption = [&](Engine::Button& button, const std::string& currencyId, int64_t balance) {
        const Shard* shard = configs.Currencies().TryGetShard(currencyId);
        button.SetInteractable(cost >= 0);
        button.SetCaption(cost < 0 ? Dravo::LocalizationManager::GetLocalizedStringWithPreprocessing(
                                         "maxed", Dravo::LocalizationPreprocess::AllUpperCase)
                                   : (shard ? TextUtils::GetShardIcon(*shard) : "") + " " +
                                         Engine::Format("{0}/{1}", balance, cost));
    };
    const GenericCurrencyCost* own = currentAircraft->purchaseInfo.HasGenericCurrencyCost();
    caption(*view->specificShardButton, own ? own->currencyId : "", SpecificShards());
    caption(*view->genericShardButton, CurrenciesData::RarityToCurrencyID(currentAircraft->rarity),
            SpecificShards() + GenericShards());
}

int StarUpViewController::NextCost() const {
    const auto& tiers = configs.StarTier().StarTierConfig().tiers;
    const size_t fragments = size_t(caches.aircrafts->GetStarFragments(currentAircraft->id));
    return fragments + 1 < tiers.size() ? tiers[fragments].currencyCostToUnlockNextTier : -1;
}

int64_t StarUpViewController::SpecificShards() const {
    const GenericCurrencyCost* own = currentAircraft->purchaseInfo.HasGenericCurrencyCost();
    return own ? caches.player->GetCurrencyBalance(own->currencyId) : 0;
}

int64_t StarUpViewController::GenericShards() const {
    return caches.player->GetCurrencyBalance(CurrenciesData::RarityToCurrencyID(currentAircraft->rarity));
}

void StarUpViewController::HandlePurchaseClick(bool withGenericShards) {
    FeedbackManager::PlayConfirmButton();
    const int cost = NextCost();
    if (cost < 0 || !requestors) return;
    if (SpecificShards() + (withGenericShards ? GenericShards() : 0) < cost) {
        return wireframe.DisplayToast(Dravo::LocalizationManager::GetLocalizedString("notEnoughCurrencyTitle"), 2, 0.2f);
    }
    requestors->purchase->PurchaseStarTierUpgrade(*currentAircraft);
}

}  // namespace Stratolance
