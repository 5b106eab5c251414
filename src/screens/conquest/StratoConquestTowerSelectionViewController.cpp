/*
 * The controller turns each valid tower in the cache into an Args value, sorts the values, and
 * gives them to the view, which adds one item per tower. Each item keeps its own copy and updates
 * it every frame, so countdowns, expiry and the arrival of new free runs change its button without
 * a new request. A click travels the other way, from the start button through the item and the
 * view to the controller. There the cache is read again to decide whether to continue a run, start
 * one, or report missing currency.
 */
#include "screens/conquest/StratoConquestTowerSelectionViewController.h"

#include <algorithm>

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "metagame/conquest/MetagameStratoConquestRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/Message.h"
#include "protocol/social/strato_conquest.pb.h"
#include "screens/conquest/StratoConquestAccumulatedRewardsView.h"
#include "screens/conquest/StratoConquestMoreInfoPopupViewController.h"
#include "screens/conquest/StratoConquestRunPopups.h"
#include "screens/conquest/StratoConquestViewController.h"
#include "ui/framework/ScreenHold.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {

const Engine::RegisterComponents<StratoConquestStartButton, StratoConquestTowerSelectionItem,
                                 StratoConquestTowerSelectionView>
    registered;

// StratoConquestStartButton

void StratoConquestStartButton::Describe(Engine::Fields& fields) {
    fields("button", button)("buttonText", buttonText)("timeLeft", timeLeft)("timeLeftBackground", timeLeftBackground);
    fields("timeLeftLabel", timeLeftLabel)("timeLeftValue", timeLeftValue);
    fields("freeRunAvailableSprite", freeRunAvailableSprite)("freeRunUnavailableSprite", freeRunUnavailableSprite);
    fields("freeRunAvailableTextColor", freeRunAvailableTextColor);
    fields("freeRunUnavailableTextColor", freeRunUnavailableTextColor);
}

void StratoConquestStartButton::OnCreate() {
    button->OnClick.Add([this] { OnClick(); });
}

// Redraws everything from the offer, so the item calls it again whenever time changes the offer,
// for example when the tower ends or a free run arrives.
void StratoConquestStartButton::Setup(const Offer& offer) {
    UpdateTimeLeftUI(offer);
    UpdateButtonText(offer);
}

// An ongoing run comes first, then a free run, then a paid one. With no run, freeRuns = 0 and
// price = 50, isSold is true and the text is "start" followed by the currency icon and 50. The
// price is tested for presence, not amount, so a price of 0 also counts as sold.
void StratoConquestStartButton::UpdateButtonText(const Offer& offer) {
    const bool isFree = offer.freeRuns > 0 && !offer.isPayOnlyEntry;
    const bool isSold = !offer.hasOngoingRun && !isFree && offer.price;
    TakesPayment::Set(*button, isSold);
    button->SetInteractable(offer.hasOngoingRun || isFree || isSold);
    if (offer.hasOngoingRun) {
        buttonText->SetText(CapitalText("continue"));
    } else if (!isSold) {
        // Covers both a free run and an offer with nothing to enter. In the second case the button
        // has been made non-interactable above.
        buttonText->SetText(CapitalText("start"));
    } else {
        buttonText->SetText(Engine::Format("{0} {1}{2}", CapitalText("start"),
                                           TextUtils::GetCurrencyIcon(CurrencyType::Hard), *offer.price));
    }
}

// The order of the branches decides which message wins. An ended tower with an ongoing run shows
// the deadline for finishing even if freeRuns is 2, because that branch is tested first. The
// branches that pass false leave the value text to the item, which fills it in on its next frame.
// Hiding the panel in the last branch also stops that countdown.
void StratoConquestStartButton::UpdateTimeLeftUI(const Offer& offer) {
    timeLeft->SetActive(true);
    if (offer.isOver && offer.hasOngoingRun) {
        ShowTimeLeft("finishUntil", false);
    } else if (offer.freeRuns >= 1 && !offer.isPayOnlyEntry) {
        ShowTimeLeft("freeEntry", true);
        timeLeftValue->SetText(Engine::Format("{0}x", offer.freeRuns));
    } else if (!offer.isPayOnlyEntry && offer.endsAfterNextFreeRun) {
        ShowTimeLeft("freeEntry", false);
    } else if (offer.hasOngoingRun && offer.endIsDefined) {
        ShowTimeLeft("finishUntil", false);
    } else {
        timeLeft->SetActive(false);
    }
}

// The flag selects the style and also says what the value means: a number of runs when available,
// a remaining time when not.
void StratoConquestStartButton::ShowTimeLeft(const char* labelKey, bool isAvailable) {
    const Engine::Color color = isAvailable ? freeRunAvailableTextColor : freeRunUnavailableTextColor;
    timeLeftBackground->SetPicture(isAvailable ? freeRunAvailableSprite : freeRunUnavailableSprite);
    timeLeftLabel->SetText(Dravo::LocalizationManager::GetLocalizedString(labelKey));
    timeLeftLabel->SetColor(color);
    timeLeftValue->SetColor(color);
    timeLeftValueIsTime = !isAvailable;
}

void StratoConquestStartButton::UpdateTimeLeftValue(Engine::TimeSpan left) {
    timeLeftValue->SetText(FormatUtils::TimeSpanShort(left));
}

// Hiding the panel makes TimeLeftValueIsTime return false, so the item no longer calls ShowWait
// for this button.
void StratoConquestStartButton::Expire() {
    button->SetInteractable(false);
    buttonText->SetText(CapitalText("expired"));
    timeLeft->SetActive(false);
}

// StratoConquestTowerSelectionItem

void StratoConquestTowerSelectionItem::Describe(Engine::Fields& fields) {
    fields("landscape", landscape)("title", title)("rewardsContainer", rewardsContainer)("towerTimeLeft",
                                                                                         towerTimeLeft);
    fields("towerTimeLeftText", towerTimeLeftText)("startButton", startButton)("lootItemTemplate", lootItemTemplate);
    fields("imageSoftCurrency", imageSoftCurrency)("imageHardCurrency", imageHardCurrency);
}

void StratoConquestTowerSelectionItem::OnCreate() {
    // The id is read at the time of the click, so the handler can be added before Setup has filled
    // in the tower.
    startButton->OnClick.Add([this] { OnClick(tower.towerId); });
}

// Keeps a copy because OnFrame and ShowWait later change the offer in it. SetupRewards adds rows
// without removing earlier ones, so this is meant to be called once for a new item.
void StratoConquestTowerSelectionItem::Setup(const Args& args) {
    tower = args;
    towerExpired = false;
    title->SetText(tower.title);
    landscape->SetPicture(tower.landscape);
    towerTimeLeft->SetActive(tower.end.has_value());
    SetupRewards();
    startButton->Setup(tower.offer);
}

// Consumables take the places first, then hard currency, then soft. With two consumables and both
// currencies, the hard currency gets the third place and the soft currency is left out. Only the
// presence of a currency matters here; its amount isn't passed on.
void StratoConquestTowerSelectionItem::SetupRewards() {
    size_t shown = 0;
    const auto add = [&]() -> StratoConquestLootItem* {
        if (shown++ >= MaxNumberOfRewardsInShowcase) return nullptr;
        return &AddRow(*lootItemTemplate, *rewardsContainer);
    };
    for (const Consumable* consumable : tower.showcaseConsumables) {
        if (auto* item = add()) item->Setup(*consumable);
    }
    if (tower.showcaseCurrency.hard > 0) {
        if (auto* item = add()) item->Setup("hard", imageHardCurrency);
    }
    if (tower.showcaseCurrency.soft > 0) {
        if (auto* item = add()) item->Setup("soft", imageSoftCurrency);
    }
}

// Runs two separate countdowns: the one on the button and the one to the tower's end. The button's
// comes before the early return, because a run in progress still has a deadline after the tower
// has expired.
void StratoConquestTowerSelectionItem::OnFrame() {
    const Engine::DateTime now = AppDateTime::UtcNow();
    if (startButton->TimeLeftValueIsTime()) ShowWait(now);
    if (!tower.end || towerExpired) return;
    const Engine::TimeSpan left = *tower.end - now;
    if (left > Engine::TimeSpan()) return towerTimeLeftText->SetText(FormatUtils::TimeSpanShort(left));
    towerTimeLeftText->SetText(Dravo::LocalizationManager::GetLocalizedString("expired"));
    // towerExpired keeps this block from running again on later frames. isOver makes the button
    // show the finishing deadline and stops ShowWait from waiting for another free run.
    towerExpired = tower.offer.isOver = true;
    // Without a run there is nothing left to finish, so the button is closed at once instead of
    // being set up for the deadline.
    if (!tower.offer.hasOngoingRun) return startButton->Expire();
    startButton->Setup(tower.offer);
}

// Finds the moment the button counts down to. A free run is considered first; otherwise an ongoing
// run may last until the tower's end plus the time limit, so an end at 12:00 with a limit of 24
// hours gives 12:00 on the next day. If neither applies, the moment is now and the button is set
// up again at once.
void StratoConquestTowerSelectionItem::ShowWait(Engine::DateTime now) {
    const bool forFreeRun = !tower.offer.isOver && tower.maxFreeRunsAvailable > 0 && tower.offer.endsAfterNextFreeRun;
    const bool forLastChance = !forFreeRun && tower.end && tower.offer.hasOngoingRun;
    const Engine::DateTime until = forFreeRun      ? tower.waitTimeToNextFreeRun
                                   : forLastChance ? *tower.end + tower.runTimeLimit
                                                   : now;
    if (until > now) return startButton->UpdateTimeLeftValue(until - now);
    if (forLastChance) return startButton->Expire();
    // The wait is over, so the item's copy receives the full daily amount. With a maximum of 2,
    // the Setup below replaces the countdown with "2x". The cache isn't changed here, and a click
    // is decided from the cache.
    if (forFreeRun) tower.offer.freeRuns = tower.maxFreeRunsAvailable;
    startButton->Setup(tower.offer);
}

// StratoConquestTowerSelectionView

void StratoConquestTowerSelectionView::Describe(Engine::Fields& fields) {
    fields("backdrop", backdrop)("closeButton", closeButton)("moreInfoButton", moreInfoButton);
    fields("towersPanel", towersPanel)("towerOptionsContainer", towerOptionsContainer)("itemTemplate", itemTemplate);
}

void StratoConquestTowerSelectionView::Setup(const std::vector<StratoConquestTowerSelectionItem::Args>& towers) {
    for (auto& tower : towers) {
        auto& item = AddRow(*itemTemplate, *towerOptionsContainer);
        item.Setup(tower);
        // Passes the id on through the view's own event, so the controller doesn't need to know
        // the items.
        clicks += item.OnClick.Subscribe([this](const std::string& towerId) { OnTowerClick(towerId); });
    }
}

// StratoConquestTowerSelectionViewController

void StratoConquestTowerSelectionViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->moreInfoButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateStratoConquestMoreInfoPopupViewController()); });
    // Subscribes to the view rather than to the items, so this can come before ShowTowers creates
    // them.
    subscriptions += view->OnTowerClick.Subscribe([this](const std::string& towerId) { HandleOnTowerClick(towerId); });
    ShowTowers();
}

void StratoConquestTowerSelectionViewController::ShowTowers() {
    std::vector<StratoConquestTowerSelectionItem::Args> towers;
    for (auto& [towerId, tower] : caches.stratoConquest->Towers()) {
        // Prepare dereferences the tower's config without a check, so towers that aren't valid
        // must be left out here.
        if (tower.IsValid()) towers.push_back(Prepare(towerId, tower));
    }
    // Sorts by descending priority. Among equal ones, the last in the configuration comes first.
    std::ranges::reverse(towers);
    // The sort must be stable to keep the reversed order among equals. A, B and C with priorities
    // 1, 5 and 1 are reversed to C, B, A and end up as B, C, A.
    std::ranges::stable_sort(towers, std::greater(), &StratoConquestTowerSelectionItem::Args::priority);
    constexpr const char* Landscapes[] = {"background-archipelago", "background-volcano", "background-desert"};
    // Assigned after sorting, so the picture depends on the position in the list and not on the
    // tower. The fourth tower gets the first picture again.
    for (size_t i = 0; i < towers.size(); ++i) towers[i].landscape = Landscapes[i % std::size(Landscapes)];
    view->Setup(towers);
}

StratoConquestTowerSelectionItem::Args StratoConquestTowerSelectionViewController::Prepare(
    const std::string& towerId, const StratoConquestTowerCache& tower) const {
    const protos::StratoConquestTowerConfig& config = *tower.config;
    // A missing key gives an empty string. The callers rely on this: the title then falls back to
    // the default key, and the priority becomes 0.
    const auto display = [&config](const char* key) {
        auto found = Protocol::Find(config.display_info(), key);
        return found ? std::string(found->value()) : std::string();
    };
    StratoConquestTowerSelectionItem::Args args;
    args.towerId = towerId;
    std::string titleKey = display("TitleLocalizationKey");
    if (!Dravo::LocalizationManager::ContainsKey(titleKey))
        titleKey = StratoConquestTowerCache::DefaultTitleLocalizationKey;
    args.title = Dravo::LocalizationManager::GetLocalizedStringWithPreprocessing(
        titleKey, Dravo::LocalizationPreprocess::CamelCase);
    args.priority = std::atoi(display("Priority").c_str());
    args.maxFreeRunsAvailable = config.amount_of_free_runs_per_day();
    // The next midnight in UTC. At 22:15 the wait is 1 hour 45 minutes.
    args.waitTimeToNextFreeRun = AppDateTime::UtcNow().Date() + Engine::TimeSpan::FromDays(1);
    args.runTimeLimit = Engine::TimeSpan::FromHours(config.run_time_limit_in_hours());
    if (config.live_ops_info().has_end_date_unix()) {
        args.end = Engine::DateTime::FromUnixSeconds(config.live_ops_info().end_date_unix().value());
    }

    const auto fee = caches.stratoConquest->GetEntryFee(towerId);
    if (fee) args.offer.price = fee->hard;
    args.offer.freeRuns = tower.FreeRunsAvailable();
    args.offer.isPayOnlyEntry = args.maxFreeRunsAvailable < 1;
    args.offer.hasOngoingRun = tower.IsOngoing();
    args.offer.endIsDefined = args.end.has_value();
    // The end must be strictly later than the next midnight. A tower that closes at 23:00 today
    // gives false, so no countdown to another free run is shown for it.
    args.offer.endsAfterNextFreeRun = !args.end || *args.end > args.waitTimeToNextFreeRun;

    const Reward showcase = Reward::BuildReward(config.showcase_items());
    args.showcaseCurrency = showcase.currency;
    for (const RewardConsumable& one : showcase.consumables) {
        // An id that isn't found is skipped. The stored pointers aren't owned by Args.
        const Consumable* item = collections.consumables.GetByIdAndTryWithTier(one.itemId, caches.player->Tier());
        if (item) args.showcaseConsumables.push_back(item);
    }
    return args;
}

// Asks the cache again instead of using the offer shown, which may be out of date by the time of
// the click. The order matters: an ongoing run is continued without a request, and a free run is
// used before the fee is considered.
void StratoConquestTowerSelectionViewController::HandleOnTowerClick(const std::string& towerId) {
    const StratoConquestTowerCache* tower = caches.stratoConquest->FindTower(towerId);
    if (!tower) return;
    if (tower->IsOngoing()) return PresentStratoConquestView(towerId, true);
    if (tower->FreeRunsAvailable() > 0) return StartRun(towerId);
    const auto fee = caches.stratoConquest->GetEntryFee(towerId);
    if (!fee) return;
    const PurchaseInfo price(*fee, caches.player->Tier());
    // Checks only whether the player can pay; nothing is deducted here. Free and paid runs then go
    // through the same StartRun call, which passes just the tower's id.
    if (!caches.player->CanPurchase(price)) {
        constexpr uint32_t Refused = AudioEvents::SfxGeneralButton;
        AudioManager::SendAudioEvent(Refused);
        return HandleNotEnoughCurrency(*this, *this, price);
    }
    StartRun(towerId);
}

void StratoConquestTowerSelectionViewController::StartRun(const std::string& towerId) {
    // The run's screen opens from the callback, not right after the request is sent. The callback
    // owns a copy of the id, since the reference may not outlive the click, and it owns the hold,
    // which therefore lasts as long as the callback does.
    requestors->stratoConquest->StartRun(
        towerId, WhileAlive([this, towerId, hold = ScreenHold(*this)] { PresentStratoConquestView(towerId, false); }));
}

void StratoConquestTowerSelectionViewController::PresentStratoConquestView(const std::string& towerId,
                                                                           bool continuedRun) {
    ConquestSounds::PlayEntry();
    // The dismissal handler must be added before the controller is moved into the wireframe,
    // because run is empty afterwards.
    auto run = factory.CreateStratoConquestViewController(towerId, continuedRun);
    // The player can also leave without ending the run, for example to follow an invitation.
    run->AfterDismiss.Add(&ConquestSounds::EndMusic);
    wireframe.PresentViewController(std::move(run));
}

}  // namespace Stratolance
