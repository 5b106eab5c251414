/*
 * Switches the sound between hangar and conquest and runs the popups shown after a mine, on an
 * early exit and after a conquered tower. Each controller's Present subscribes to the view's
 * buttons and fills in the rewards. Continuing after a mine goes through a purchase request, while
 * giving up ends the run without showing a reward. The other two popups share StratoConquestClaim,
 * which ends the run on the server, shows the reward it returns and then goes to the hangar.
 * Leaving a run also switches the music back, and a flag kept for the world stops EndMusic from
 * doing that a second time.
 */
#include "screens/conquest/StratoConquestRunPopups.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "libs/localization/CapitalText.h"
#include "match/sound/SceneSounds.h"
#include "metagame/conquest/MetagameStratoConquestRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/conquest/StratoConquestAccumulatedRewardsView.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {

const Engine::RegisterComponents<StratoConquestRunRewards, StratoConquestContinueRunPopupView,
                                 StratoConquestAbortRunPopupView, StratoConquestFinishedRunRewardItem,
                                 StratoConquestFinishedRunPopupView>
    registered;

namespace ConquestSounds {

constexpr uint32_t Enter = AudioEvents::ConquestEnter, StartMusic = AudioEvents::MusicConquest,
                   StopHangarMusic = AudioEvents::StopMusicHangar;
constexpr uint32_t StopMusic = AudioEvents::StopMusicConquest, StartHangarMusic = AudioEvents::MusicHangar;
constexpr uint32_t Abandon = AudioEvents::ConquestAbandon, Claim = AudioEvents::ConquestClaim,
                   Continue = AudioEvents::ConquestContinue, Finished = AudioEvents::ConquestFinished;
constexpr uint32_t Ask = AudioEvents::SfxGeneralButton;

// True from PlayEntry until ReturnToHangarMusic. EndMusic relies on it to do nothing when
// PlayLeaving has already switched the music back.
const Engine::WorldLocal<bool> musicPlays;

/// Seasonal events replace the hangar's music some time after it starts. Turn that off during a conquest.
static void LetSeasonalMusicPlay(bool value) {
    // Without a HangarMusicSwitch in the world there is nothing to turn on or off.
    if (auto* seasonal = Engine::World::Current().FindFirst<Match::HangarMusicSwitch>()) seasonal->SetEnabled(value);
}

void PlayEntry() {
    *musicPlays = true;
    LetSeasonalMusicPlay(false);
    AudioManager::SendAudioEvent(Enter);
    AudioManager::SetRtpcForEvent(AudioManager::RtpcStratoConquest, 0);
    AudioManager::SendAudioEvent(StartMusic);
    AudioManager::SendAudioEvent(StopHangarMusic);
}

// Undoes PlayEntry: the flag, the RTPC value and both music tracks go back. The seasonal switch
// comes last, after the hangar's music that it replaces has been started.
static void ReturnToHangarMusic() {
    *musicPlays = false;
    AudioManager::SetRtpcForEvent(AudioManager::RtpcStratoConquest, 1);
    AudioManager::SendAudioEvent(StopMusic);
    AudioManager::SendAudioEvent(StartHangarMusic);
    LetSeasonalMusicPlay(true);
}

void PlayLeaving(uint32_t first) {
    AudioManager::SendAudioEvent(first);
    ReturnToHangarMusic();
}

void EndMusic() {
    if (*musicPlays) ReturnToHangarMusic();
}

}  // namespace ConquestSounds

// StratoConquestRunRewards

void StratoConquestRunRewards::Setup(const StratoConquestRewardDisplayInfo& rewards) {
    // Each call adds one row to rewardsContainer and returns its item for setting up.
    const auto add = [this]() -> GenericOfferItem& { return AddRow(*itemTemplate, *rewardsContainer); };
    for (auto& [consumable, amount] : rewards.consumableRewards) add().Setup(*consumable, amount, true);
    // Currencies with an amount of 0 get no row, so a run without any gains leaves the container
    // empty.
    if (rewards.currencyRewards.hard > 0) add().SetupHardCurrency(rewards.currencyRewards.hard);
    if (rewards.currencyRewards.soft > 0) add().SetupSoftCurrency(rewards.currencyRewards.soft);
    // Emptiness is judged by the rows that now exist, so this must come after they are added. It
    // also requires that itemTemplate is not itself a child of the container, since the count
    // would then never be 0.
    const bool isEmpty = rewardsContainer->ChildCount() == 0;
    rewardsContainer->SetActive(!isEmpty);
    noRewardsText->Owner().SetActive(isEmpty);
}

// After a mine

void StratoConquestContinueRunPopupView::Describe(Engine::Fields& fields) {
    fields("contentContainer", contentContainer)("runRewards", runRewards)("abandonButton", abandonButton);
    fields("continueButton", continueButton)("continueButtonText", continueButtonText);
    fields("abandonConfirmationContainer", abandonConfirmationContainer)("confirmAbandonButton", confirmAbandonButton);
    fields("backDownAbandonButton", backDownAbandonButton);
}

void StratoConquestContinueRunPopupView::Setup(std::optional<int64_t> cost) {
    const std::string call = CapitalText("callReinforcements");
    // Without a cost the button is hidden, and the 0 that value_or puts into its text is not seen.
    continueButton->Owner().SetActive(cost.has_value());
    continueButtonText->SetText(
        Engine::Format("{0} {1}{2}", call, TextUtils::GetCurrencyIcon(CurrencyType::Hard), cost.value_or(0)));
    PresentContent();
}

// Exactly one of the two containers is visible at a time. The controller's Back finds out whether
// the question is open by checking if backDownAbandonButton is active, so that button has to lie
// inside the confirmation container.
void StratoConquestContinueRunPopupView::ShowConfirmation(bool shown) {
    contentContainer->SetActive(!shown);
    abandonConfirmationContainer->SetActive(shown);
}

void StratoConquestContinueRunPopupViewController::Present() {
    subscriptions += view->abandonButton->OnClick.Subscribe([this] {
        AudioManager::SendAudioEvent(ConquestSounds::Ask);
        view->PresentConfirmationContainer();
    });
    subscriptions += view->backDownAbandonButton->OnClick.Subscribe([this] {
        AudioManager::SendAudioEvent(AudioEvents::ScreenClose);
        view->PresentContent();
    });
    subscriptions += view->confirmAbandonButton->OnClick.Subscribe([this] { HandleOnConfirmedAbandonClick(); });
    subscriptions += view->continueButton->OnClick.Subscribe([this] { HandleOnContinueClick(); });

    const auto fee = caches.stratoConquest->GetContinueFee(towerId);
    // A missing fee becomes an empty cost, which hides the continue button and leaves only the way
    // out.
    view->Setup(fee ? std::optional(fee->hard) : std::nullopt);
    const StratoConquestTowerCache* tower = caches.stratoConquest->FindTower(towerId);
    // A tower that isn't in the cache gives an empty Reward, so the view shows its text for no
    // rewards.
    view->runRewards->Setup({tower ? tower->rewards : Reward(), collections.consumables, caches.player->Tier()});
}

void StratoConquestContinueRunPopupViewController::HandleOnConfirmedAbandonClick() {
    // The sound and music change at once, without waiting for the server. That fits both outcomes
    // below, since success and error alike lead to the hangar.
    ConquestSounds::PlayLeaving(ConquestSounds::Abandon);
    requestors->stratoConquest->EndRun(
        towerId, WhileAlive([this, hold = ScreenHold(*this)](const Reward&) { PresentHangar(*this); }),
        // The run has ended already, for example because the event is over.
        WhileAlive([this](const MetagameError&) { PresentHangar(*this); }));
}

void StratoConquestContinueRunPopupViewController::HandleOnContinueClick() {
    // The fee is read again at the click, not kept from Present, so the price checked is the one
    // in the cache now. If there is no fee any more, the click does nothing.
    const auto fee = caches.stratoConquest->GetContinueFee(towerId);
    if (!fee) return;
    const PurchaseInfo price(*fee, caches.player->Tier());
    // A player with too few diamonds is passed on to HandleNotEnoughCurrency, and no purchase
    // request is sent.
    if (!caches.player->CanPurchase(price)) return HandleNotEnoughCurrency(*this, *this, price);
    requestors->stratoConquest->PurchaseKeepPlaying(towerId, WhileAlive([this, hold = ScreenHold(*this)] {
                                                        // The callback must be registered before Close,
                                                        // because it is meant to run as part of that
                                                        // dismissal.
                                                        AfterDismiss.Add(continueCallback);
                                                        Close();
                                                    }));
    // Plays when the request is sent, not when the purchase is confirmed.
    AudioManager::SendAudioEvent(ConquestSounds::Continue);
}

// Claiming the rewards

void StratoConquestClaim::Run(ViewController& popup, Engine::Entity& content) {
    ConquestSounds::PlayLeaving(ConquestSounds::Claim);
    // The callbacks capture copies and Refs instead of this. The claim is a member of the popup's
    // controller, so it can be gone by the time the server answers, and the check of self then
    // ends the callback before room is used.
    const auto show = [hold = ScreenHold(popup), services = services, self = Engine::Ref<ViewController>(&popup),
                       room = Engine::Ref<Engine::Entity>(&content)](const Reward& reward) {
        if (!self) return;
        // With nothing to show, the summary is skipped and the player goes straight to the hangar.
        if (reward.IsEmpty()) return PresentHangar(services);
        auto summary = services.factory.CreateStratoConquestRewardsSummaryViewController();
        summary->SetRewards(reward);
        summary->AfterDismiss.Add([services, self] {
            // Does nothing if all screens are closing, as during a restart.
            if (self && !self->Dismissed()) PresentHangar(services);
        });
        // The popup stays open beneath the summary, so its content is hidden to keep the two from
        // showing together. It isn't shown again, because closing the summary leads to the hangar.
        room->SetActive(false);
        self->PresentViewController(std::move(summary));
    };
    // The run has ended already, for example because the event is over.
    const auto refused = [services = services, self = Engine::Ref<ViewController>(&popup)](const MetagameError&) {
        if (self) PresentHangar(services);
    };
    services.requestors->stratoConquest->EndRun(towerId, show, refused);
}

void StratoConquestAbortRunPopupView::Describe(Engine::Fields& fields) {
    fields("contentContainer", contentContainer)("runRewards", runRewards)("claimButton", claimButton);
    fields("continueButton", continueButton);
}

void StratoConquestAbortRunPopupViewController::Present() {
    subscriptions += view->claimButton->OnClick.Subscribe([this] { claim.Run(*this, *view->contentContainer); });
    // Closing the popup is all that continuing needs. No request is sent and the music stays as it
    // is, since the run hasn't been touched.
    subscriptions += view->continueButton->OnClick.Subscribe([this] { Close(); });
    view->runRewards->Setup({rewards, collections.consumables, caches.player->Tier()});
}

// The whole tower is conquered

void StratoConquestFinishedRunRewardItem::Describe(Engine::Fields& fields) {
    fields("itemImage", itemImage)("itemAmount", itemAmount)("imageSoftCurrency", imageSoftCurrency);
    fields("imageHardCurrency", imageHardCurrency)("imageMissile", imageMissile)("imageDecal", imageDecal);
    fields("imageCountermeasure", imageCountermeasure)("imageMetaItem", imageMetaItem);
    fields("imageEnhancement", imageEnhancement)("imagePaintJob", imagePaintJob);
}

void StratoConquestFinishedRunRewardItem::Show(const Engine::Sprite& sprite, int64_t amount) {
    itemImage->SetPicture(sprite);
    itemAmount->SetText("x" + FormatUtils::FormatInteger(amount));
}

void StratoConquestFinishedRunRewardItem::SetupConsumable(ConsumableType type, int64_t amount) {
    // Types not named here get the missile picture. A new ConsumableType would therefore appear as
    // a missile until it has its own case.
    Show(type == ConsumableType::Countermeasure ? imageCountermeasure
         : type == ConsumableType::Enhancement  ? imageEnhancement
         : type == ConsumableType::Decal        ? imageDecal
         : type == ConsumableType::MetaItem     ? imageMetaItem
                                                : imageMissile,
         amount);
}

void StratoConquestFinishedRunPopupView::Describe(Engine::Fields& fields) {
    fields("contentContainer", contentContainer)("rewardsContainer", rewardsContainer)("itemTemplate", itemTemplate);
    fields("claimButton", claimButton);
}

StratoConquestFinishedRunRewardItem& StratoConquestFinishedRunPopupView::AddRewardItem() {
    return AddRow(*itemTemplate, *rewardsContainer);
}

void StratoConquestFinishedRunPopupView::Setup(const AmountsByType& consumables, int paintJobs, int64_t hard,
                                               int64_t soft) {
    // One row per type in the map's order, followed by paint jobs, hard currency and soft
    // currency. Those last three are left out when they are 0.
    for (auto& [type, amount] : consumables) AddRewardItem().SetupConsumable(type, amount);
    if (paintJobs > 0) AddRewardItem().SetupPaintJob(paintJobs);
    if (hard > 0) AddRewardItem().SetupHardCurrency(hard);
    if (soft > 0) AddRewardItem().SetupSoftCurrency(soft);
}

void StratoConquestFinishedRunPopupViewController::Present() {
    subscriptions += view->claimButton->OnClick.Subscribe([this] { claim.Run(*this, *view->contentContainer); });
    // Amounts are added up by type, not by item. Two different items of the same type with amounts
    // 3 and 2 give a single row reading x5.
    StratoConquestFinishedRunPopupView::AmountsByType amounts;
    for (const RewardConsumable& one : rewards.consumables) {
        const Consumable* item = collections.consumables.GetByIdAndTryWithTier(one.itemId, caches.player->Tier());
        // An item that the collection doesn't know has no type to count under, so it is left out
        // of the list. The claim isn't affected, as it shows the reward returned by the server.
        if (item) amounts[item->consumableDisplayInfo->Type()] += one.amount;
    }
    // Paint jobs are counted by their number of entries, unlike consumables, which carry an amount
    // each.
    view->Setup(amounts, int(rewards.paintJobs.size()), rewards.currency.hard, rewards.currency.soft);
    AudioManager::SendAudioEvent(ConquestSounds::Finished);
}

}  // namespace Stratolance
