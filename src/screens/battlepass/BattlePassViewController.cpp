/*
 * Runs the battle pass screen: it checks clicks against the cache, sends claims and opens the
 * popups. Present only subscribes and shows the loading screen; from then on, cache updates drive
 * what is visible. If the shown pass is gone, OnCacheUpdate builds the screen anew, otherwise it
 * refreshes just the claim button and the premium lane. A claim passes the checks in
 * HandleMilestoneLaneClaim, may stop for the choice of an aircraft, and then goes out behind an
 * input blocker that both kinds of reply remove. The view holds the id of the shown pass, while
 * this class holds the index of its tab.
 */
#include "screens/battlepass/BattlePassViewController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/cosmetics/PaintJobData.h"
#include "libs/localization/CapitalText.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/social/strato_cup.pb.h"
#include "screens/battlepass/BattlePassAircraftSelectorPopupViewController.h"
#include "screens/battlepass/BattlePassMissionsViewController.h"
#include "screens/battlepass/BattlePassPopupViewController.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {

static constexpr uint32_t BattlePassPremiumPurchasedSound = AudioEvents::ConfirmButton;

void BattlePassViewController::Present() {
    TopBarViewControllerImplementation::Present();
    view->SetInputBlockerVisible(false);
    // Stays until a cache update arrives, since Present itself doesn't call SetupBattlePass.
    view->SetupLoading();
    subscriptions += view->PurchaseRequestAction.Subscribe([this] { OnPurchaseRequest(); });
    subscriptions += view->MissionsPressedAction.Subscribe([this] { OnMissionsPressed(); });
    subscriptions += view->BattlePassTabPressedAction.Subscribe([this](int index) { OnBattlePassTabPressed(index); });
    subscriptions += view->ClaimMilestoneLaneRequestAction.Subscribe(
        [this](int64_t pass, int milestone, int lane) { HandleMilestoneLaneClaim(pass, milestone, lane); });
    subscriptions +=
        view->ClaimAllMilestonesAction.Subscribe([this](int64_t pass) { OnClaimAllMilestonesRequest(pass); });
    subscriptions += caches.battlePass->AddCacheObserverCallback([this](const auto&) { OnCacheUpdate(); });
}

void BattlePassViewController::OnCacheUpdate() {
    // The view's id is 0 until its first Setup, and it can also belong to a pass that the cache
    // has dropped.
    const MetagameBattlePass* pass = ShownPass();
    // The passes have just been loaded, or a new season has begun.
    if (!pass) return SetupBattlePass(currentBattlePassIndex);
    // Updates these parts alone, because a full Setup would make the list jump while the player is
    // scrolling.
    view->SetupClaimAllMilestonesButton(pass->GetAvailableClaimsCount(false) > 0);
    view->UnlockPremiumLane(pass->paidForPremium);
}

const MetagameBattlePass* BattlePassViewController::ShownPass() const {
    return caches.battlePass->GetBattlePassById(view->ShownPassId());
}

void BattlePassViewController::SetupBattlePass(int index) {
    const int count = int(caches.battlePass->SortedBattlePasses().size());
    // No passes can mean two things: the cache knows that there are none, which is an error here,
    // or they haven't been loaded yet.
    if (count == 0) return caches.battlePass->IsBattlePassEmpty() ? view->SetupError() : view->SetupLoading();
    // A new season may bring fewer passes than there were. If the third tab was open (index 2) and
    // two passes remain, index 1 is shown.
    currentBattlePassIndex = std::min(index, count - 1);
    view->Setup(currentBattlePassIndex, *caches.battlePass, collections, configs);
}

void BattlePassViewController::OnBattlePassTabPressed(int index) {
    // A press on the open tab is ignored, as Setup would scroll the list back.
    if (index != currentBattlePassIndex) SetupBattlePass(index);
}

void BattlePassViewController::OnMissionsPressed() {
    if (!ShownPass()) return;
    PresentViewController(factory.CreateBattlePassMissionsViewController(view->ShownPassId()));
}

// Claims

void BattlePassViewController::HandleMilestoneLaneClaim(int64_t battlePassId, int index, int lane) {
    const MetagameBattlePass* pass = caches.battlePass->GetBattlePassById(battlePassId);
    // The click carries an id and an index that may no longer fit the cache, so both are checked
    // before the milestone is read. A click that doesn't fit only makes its sound.
    if (!pass || index < 0 || size_t(index) >= pass->milestones.size()) return FeedbackManager::PlayGeneralButton();
    const MetagameMilestone& milestone = pass->milestones[size_t(index)];
    const MetagameBattlePassAchievement* achievement = milestone.GetAchievementForLane(lane);
    // An empty lane or a claimed reward ignores the click, even without the sound.
    if (!achievement || achievement->claimed) return;
    FeedbackManager::PlayGeneralButton();
    const bool needsPremium = lane == BattlePassLanes::Premium && !pass->paidForPremium;
    const PaintJobConfig* paintJob = milestone.TryGetPaintJob(lane, configs.PaintJobs());
    // Completion is checked before payment. An unfinished milestone only gets a toast, which names
    // premium first if the lane is unpaid. The purchase popup opens only for a reward that the
    // player has reached and could collect after paying.
    if (!milestone.completed) return TellWhatIsMissing(needsPremium ? "premium_required" : "xp_required");
    if (needsPremium) return OnPurchaseRequest();
    // Only a paint job needs an aircraft; other rewards are claimed with an empty aircraft id.
    if (paintJob) return ChooseAircraft(battlePassId, index, lane, *paintJob);
    ClaimMilestone(battlePassId, index, lane, "");
}

void BattlePassViewController::ChooseAircraft(int64_t battlePassId, int milestone, int lane,
                                              const PaintJobConfig& paintJob) {
    // Looks for an owned aircraft that lacks the paint job. With two aircraft of which one has it,
    // the result is true and the player must choose. Without aircraft, any_of gives false, so the
    // claim goes out directly.
    const bool isWanted = std::ranges::any_of(caches.aircrafts->OwnedAircrafts(), [&](auto& owned) {
        return !caches.paintJobs->HasPaintJobByIdAndAircraftId(paintJob.id, owned.aircraftId);
    });
    // All aircraft have this paint job already. The server gives another one instead.
    if (!isWanted) return ClaimMilestone(battlePassId, milestone, lane, caches.aircrafts->SelectedAircraftId());
    // The callback copies the ids, because the player chooses long after this method has returned.
    auto selector = factory.CreateBattlePassAircraftSelectorPopupViewController(
        paintJob,
        [=, this](const std::string& aircraftId) { ClaimMilestone(battlePassId, milestone, lane, aircraftId); });
    // The card has marked itself as claimed on the click, so a cancelled choice must undo that.
    // Subscribes before the selector is moved away below.
    subscriptions += selector->Cancelled.Subscribe([=, this] { view->RestoreClaim(milestone, lane); });
    PresentViewController(std::move(selector));
}

void BattlePassViewController::ClaimMilestone(int64_t battlePassId, int milestone, int lane,
                                              const std::string& aircraftId) {
    // Blocks further clicks until the reply. The success callback lifts the block itself, the
    // error callback through HandleClaimError.
    view->SetInputBlockerVisible(true);
    requestors->battlePass->ClaimBattlePassMilestoneLane(
        battlePassId, milestone, lane, aircraftId,
        WhileAlive([=, this, hold = ScreenHold(*this)](const protos::ClaimRewardsResponse& reply) {
            // Starts the presentation without waiting for its end, so the blocker goes and the
            // card shows its result meanwhile.
            view->StartRoutine(deliveryPresenter.ShowItemsDelivered(reply));
            view->SetInputBlockerVisible(false);
            view->ShowClaimLaneFeedback(milestone, lane, true);
        }),
        WhileAlive([=, this](const MetagameError& error) {
            // Comes for any error and makes the card claimable again. HandleClaimError then
            // explains only some of them.
            view->ShowClaimLaneFeedback(milestone, lane, false);
            HandleClaimError(error);
        }));
}

void BattlePassViewController::OnClaimAllMilestonesRequest(int64_t battlePassId) {
    const MetagameBattlePass* pass = caches.battlePass->GetBattlePassById(battlePassId);
    // A missing pass becomes an empty map, so one check below covers both a missing pass and one
    // with nothing to claim.
    const BattlePassMilestonesByLane claimable =
        pass ? pass->GetClaimableMilestones(false) : BattlePassMilestonesByLane();
    if (claimable.empty()) return;
    view->SetInputBlockerVisible(true);
    requestors->battlePass->ClaimBattlePassMultipleMilestones(
        battlePassId, claimable,
        WhileAlive([=, this, hold = ScreenHold(*this)](const protos::ClaimRewardsResponse& reply) {
            view->StartRoutine(deliveryPresenter.ShowItemsDelivered(reply));
            view->SetInputBlockerVisible(false);
            // Uses the copy that was captured with the request, because the cache may list other
            // milestones by now. Two milestones in one lane and one in the other give three calls,
            // and the view skips those without a cell.
            for (auto& [lane, milestones] : claimable) {
                for (int milestone : milestones) view->ShowClaimLaneFeedback(milestone, lane, true);
            }
        }),
        WhileAlive([this](const MetagameError& error) { HandleClaimError(error); }));
}

void BattlePassViewController::HandleClaimError(const MetagameError& error) {
    // Comes before the early return, or the screen would stay blocked after the errors that get no
    // popup.
    view->SetInputBlockerVisible(false);
    const bool hasEnded = error.code == MetagameClientErrors::BattlePassEnded;
    if (!hasEnded && error.code != MetagameClientErrors::BattlePassNotPurchased) return;
    ShowErrorPopup(hasEnded ? "battlePassEnded" : "battlePassNotPurchased");
    // Reloads the passes behind the popup, to show the next season or whether the lane is really paid.
    requestors->battlePass->RefreshBattlePasses(true);
}

void BattlePassViewController::TellWhatIsMissing(const char* messageKey) {
    wireframe.DisplayToast(Dravo::LocalizationManager::GetLocalizedString(messageKey), 2, 0.2f);
}

void BattlePassViewController::ShowErrorPopup(const char* messageKey) {
    PresentViewController(factory.CreateNoticePopup(
        {CapitalText("claimFailed"), Dravo::LocalizationManager::GetLocalizedString(messageKey)}));
}

// Premium lane

void BattlePassViewController::OnPurchaseRequest() {
    // Ignores the request while something is already presented, so quick repeated clicks don't
    // stack popups.
    if (!ShownPass() || IsPresentingViewController()) return;
    auto popup = factory.CreateBattlePassPopupViewController(view->ShownPassId());
    // Must happen before the popup is moved away. The handler runs while the popup is still open,
    // because the popup raises the event before it closes.
    subscriptions +=
        popup->OnPurchaseSuccessful.Subscribe([this](int64_t pass, const std::vector<StoreDeliveredItem>& items) {
            OnBattlePassPremiumPurchased(pass, items);
        });
    PresentViewController(std::move(popup));
}

void BattlePassViewController::OnBattlePassPremiumPurchased(int64_t battlePassId,
                                                            const std::vector<StoreDeliveredItem>& itemsDelivered) {
    AudioManager::SendAudioEvent(BattlePassPremiumPurchasedSound);
    // The payment may have succeeded although the lane hasn't been delivered yet. Or a new season has begun during the
    // payment, and the lane is that season's.
    const bool hasArrived =
        std::ranges::any_of(itemsDelivered, [](auto& item) { return item.IsOfType(StoreDeliveryType::BattlePass); });
    if (hasArrived && caches.battlePass->GetBattlePassById(battlePassId)) {
        // Marks the lane as paid in the local cache, so it opens without waiting for a refresh.
        caches.battlePass->UnlockPremiumLane(battlePassId);
        // Brings the change to the view at once. If the cache also notifies its observers, the
        // second call does little, because the view's UnlockPremiumLane returns when the state
        // already matches.
        OnCacheUpdate();
    } else {
        requestors->battlePass->RefreshBattlePasses(true);
    }
    // Runs in both cases, so the player sees the delivered items even if the lane itself is still
    // on its way.
    view->StartRoutine(deliveryPresenter.ShowItemsDelivered(itemsDelivered));
    view->SetInputBlockerVisible(false);
}

}  // namespace Stratolance
