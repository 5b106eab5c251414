/*
 * Keeps two shortcuts up to date for the screen given to Setup: the piggy bank widget and an offer
 * of free diamonds for watching a video. The piggy bank follows its cache, and an expired one can
 * open the popup without a click. The video offer is checked at each fixed step instead. Setup
 * must come first, as the other methods rely on the services it stores.
 */
#include "screens/store/ShopShortcuts.h"

#include "core/audio/FeedbackManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/store/AdsData.h"
#include "libs/localization/CapitalText.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankRequestor.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/common/TopBarViewController.h"
#include "screens/store/IAPPiggyBankViewController.h"
#include "screens/store/ads/AdsLimiter.h"

namespace Stratolance {

const Engine::RegisterComponents<ShopShortcuts> registered;

void ShopShortcuts::Describe(Engine::Fields& fields) {
    fields("freeDiamondsButton", freeDiamondsButton)("freeDiamondsText", freeDiamondsText)("piggyBank", piggyBank);
}

void ShopShortcuts::Setup(ViewController& newScreen, const ScreenServices& newServices) {
    screen = Engine::Ref<ViewController>(&newScreen);
    // Only the address is kept, so the services must outlive their use here.
    services = &newServices;
    // Hidden before subscribing, because the cache callback is what shows it again.
    piggyBank->Owner().SetActive(false);
    // Without this, a second Setup would leave the old handlers in place and one click would be
    // handled twice.
    subscriptions.Clear();
    subscriptions += services->caches.iapPiggyBank->AddCacheObserverCallback([this](const auto&) { ShowPiggyBank(); });
    subscriptions += piggyBank->OnClick.Subscribe([this] {
        FeedbackManager::PlayGeneralButton();
        OpenPiggyBank();
    });
    subscriptions += freeDiamondsButton->OnClick.Subscribe([this] { services->ads->ShowVideo(placement); });
    subscriptions += placement.OnSuccess.Subscribe([this] { HandleVideoWatched(); });
    freeDiamondsButton->Owner().SetActive(false);  // so that its first appearance is reported
    ShowVideoOffer();
    if (services->configs.IAPPiggyBanks().Enabled() && !services->caches.iapPiggyBank->Bank()) {
        services->requestors->iapPiggyBank->Get();
    }
    if (services->adsLimiter) services->adsLimiter->RequestWatchedAds();
}

void ShopShortcuts::OnFixedStep() {
    if (services && screen) ShowVideoOffer();
}

// The piggy bank

void ShopShortcuts::ShowPiggyBank() {
    const IAPPiggyBankData& banks = services->configs.IAPPiggyBanks();
    const auto& bank = services->caches.iapPiggyBank->Bank();
    const IAPPiggyBankConfig* level = bank && banks.Enabled() ? banks.GetBankConfigByLevel(bank->level) : nullptr;
    // Also reached when the feature is disabled or the level has no settings, so a widget shown
    // earlier disappears.
    if (!level) return piggyBank->Owner().SetActive(false);
    piggyBank->Setup(*bank, *level, banks.TimeToExpireWhenFullInSeconds());
    // The player sees an expired bank once more before it is reset.
    const bool isExpired = services->caches.iapPiggyBank->IsBankExpired(banks.TimeToExpireWhenFullInSeconds());
    // The cache can also change while the popup is open, which must not put a second one on top.
    if (isExpired && screen && !screen->IsPresentingViewController()) OpenPiggyBank();
}

void ShopShortcuts::OpenPiggyBank() {
    screen->PresentViewController(services->factory.CreateIAPPiggyBankViewController());
}

// Videos

void ShopShortcuts::ShowVideoOffer() {
    const AdsLimit limit = services->configs.AdsData().GetAdsLimitByPlacement(placement.GetName());
    if (services->adsLimiter) services->adsLimiter->Update();
    const char* reasonToHide = "";
    // The first reason that applies is the one reported. This check comes first because the last
    // one calls ads, which may be null.
    if (!services->configs.AdsData().Config().enabled || !limit.enabled || !services->ads) {
        reasonToHide = "ads_disabled";
    } else if (!services->adsLimiter->IsPossibleToWatchAds(placement.GetName())) {
        reasonToHide = "ads_limit_reached";
    } else if (!services->ads->HasVideoAvailable(placement)) {
        reasonToHide = "no_available_ads";
    }
    const bool visible = !*reasonToHide;
    Engine::Entity& offer = freeDiamondsButton->Owner();
    // Since this runs at each step, only a change may get past here. Otherwise the analytics event
    // would be sent over and over.
    if (offer.ActiveSelf() == visible) return;
    offer.SetActive(visible);
    freeDiamondsText->SetText(CapitalText("freeDiamonds"));
    placement.SendPresentationAnalytics(visible, reasonToHide);
}

void ShopShortcuts::HandleVideoWatched() {
    const std::string name = placement.GetName();
    // Counts the video towards the placement's limit, which ShowVideoOffer checks at its next run.
    services->adsLimiter->IncrementWatchedAds(name);
    services->requestors->player->IncreaseHardCurrencyWithAds(
        services->configs.AdsData().GetAdsLimitByPlacement(name).rewardCount, name);
}

}  // namespace Stratolance
