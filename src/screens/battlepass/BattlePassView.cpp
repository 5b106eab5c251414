/*
 * Draws the battle pass screen and turns clicks into events for its subscribers; it doesn't decide
 * whether a claim is allowed. Setup picks a pass by its index in the sorted list, remembers its id
 * and end date, and gives the milestone list a source that fills cells on demand. The source finds
 * the pass through shownPassId, so a reload shows the newest state of the cache. Results of claims
 * come back through ShowClaimLaneFeedback and RestoreClaim, which reach only cards whose cells
 * exist at that moment.
 */
#include "screens/battlepass/BattlePassView.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"

namespace Stratolance {

const Engine::RegisterComponents<BattlePassPlayerProgress, BattlePassMilestoneList, BattlePassView> registered;

void BattlePassPlayerProgress::Describe(Engine::Fields& fields) {
    fields("levelLabel", levelLabel)("minXpLabel", minXpLabel)("maxXpLabel", maxXpLabel);
    fields("questProgressBar", questProgressBar);
}

void BattlePassPlayerProgress::Setup(const MetagameBattlePass& pass) {
    levelLabel->SetText(Dravo::LocalizationManager::GetLocalizedString("levelX", pass.level));
    minXpLabel->SetText(std::to_string(pass.currentExperience));
    maxXpLabel->SetText(std::to_string(pass.nextExperience));
    questProgressBar->SetValue(pass.ProgressToNextLevel());
}

/// Provides the cells of the milestone list. Looks up the pass for each cell, because updates of the cache replace the
/// object.
class BattlePassView::MilestonesListSource final : public Engine::IRecyclingListSource {
public:
    MilestonesListSource(BattlePassView& view, const MetagameBattlePassCache& passes,
                         const GameCollections& collections, const RemoteConfigCollection& configs)
        : view(view), passes(passes), collections(collections), configs(configs) {}

    int GetNumberOfCells(Engine::RecyclingList&) override {
        const MetagameBattlePass* pass = Pass();
        // A pass that has left the cache gives an empty list.
        return pass ? int(pass->milestones.size()) : 0;
    }
    float GetCellViewSize(Engine::RecyclingList&, int) override { return BattlePassMilestone::Width; }
    Engine::RecyclingListCell* GetCellView(Engine::RecyclingList& list, int index, int) override {
        BattlePassMilestone& cell = list.TakeCell(*view.milestonePrefab);
        const MetagameBattlePass* pass = Pass();
        // The pass may have vanished or shrunk since the list asked for the number of cells. The
        // list still needs a cell, so it gets one without new content. A negative index also ends
        // here, since the cast makes it huge.
        if (!pass || size_t(index) >= pass->milestones.size()) return &cell;
        // The callback captures the view and not this source, because Setup replaces the source
        // while a cell may still hold the callback. The id of the pass is read at the time of the
        // click.
        cell.Setup(pass->milestones[size_t(index)], *pass, collections, configs,
                   [&view = view](int milestone, int lane) {
                       view.ClaimMilestoneLaneRequestAction(view.shownPassId, milestone, lane);
                   });
        return &cell;
    }

private:
    const MetagameBattlePass* Pass() const { return passes.GetBattlePassById(view.shownPassId); }

    BattlePassView& view;
    const MetagameBattlePassCache& passes;
    const GameCollections& collections;
    const RemoteConfigCollection& configs;
};

void BattlePassView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("battlePassScreen", battlePassScreen)("errorScreen", errorScreen)("loadingScreen", loadingScreen);
    fields("milestonesScrollView", milestonesScrollView)("inputBlocker", inputBlocker)("tabHolder", tabHolder);
    fields("purchaseRequestButton", purchaseRequestButton)("missionsButton", missionsButton);
    fields("claimAllMilestonesButton", claimAllMilestonesButton)("tabs", tabs)("playerProgress", playerProgress);
    fields("seasonResetText", seasonResetText)("premiumLockIcon", premiumLockIcon)("milestonePrefab", milestonePrefab);
}

void BattlePassView::OnCreate() {
    purchaseRequestButton->OnClick.Add([this] { PurchaseRequestAction(); });
    missionsButton->OnClick.Add([this] { MissionsPressedAction(); });
    // Reads shownPassId when clicked, so one subscription serves whichever pass is shown.
    claimAllMilestonesButton->OnClick.Add([this] { ClaimAllMilestonesAction(shownPassId); });
    for (int i = 0; i < int(tabs.size()); ++i) {
        // Copies i, so each tab reports its own position: the third one raises 2.
        tabs[size_t(i)]->OnClick.Add([this, i](Tab&) { BattlePassTabPressedAction(i); });
    }
}

void BattlePassView::OnFixedStep() {
    // Before the first Setup there is no end date to count down to.
    if (shownPassId == 0) return;
    // Stops at zero, so a pass that has ended doesn't show a negative time.
    const Engine::TimeSpan left = std::max(endDate - AppDateTime::UtcNow(), Engine::TimeSpan());
    seasonResetText->SetText(TextUtils::GetIconMesh(TextUtils::IconClock) + " " + FormatUtils::TimeSpanShort(left));
}

void BattlePassView::ShowOnly(Engine::Entity& screen) {
    // Compares addresses and switches the other two off, so the argument must be one of these
    // three entities.
    for (auto& one : {battlePassScreen, errorScreen, loadingScreen}) one->SetActive(one.Get() == &screen);
}

void BattlePassView::Setup(int index, const MetagameBattlePassCache& passes, const GameCollections& collections,
                           const RemoteConfigCollection& configs) {
    // The index must be valid, since at throws otherwise; SetupBattlePass in the controller clamps
    // it. The reference is to the pass itself and not to the list of pointers.
    const MetagameBattlePass& pass = *passes.SortedBattlePasses().at(size_t(index));
    // Must be set before the list is reloaded, because the source uses it to find the pass.
    shownPassId = pass.id;
    endDate = pass.endDate;
    ShowOnly(*battlePassScreen);
    SetupClaimAllMilestonesButton(pass.GetAvailableClaimsCount(false) > 0);
    SetupTabButtons(index, passes);
    purchaseRequestButton->Owner().SetActive(!pass.paidForPremium);
    premiumLockIcon->Owner().SetActive(!pass.paidForPremium);
    playerProgress->Setup(pass);
    milestonesScrollView->SetSource(std::make_unique<MilestonesListSource>(*this, passes, collections, configs));
    milestonesScrollView->Reload();
    // Goes to the milestone before the first unclaimed one: index 5 leads to 4. Index 0 would give
    // -1, which max raises to 0. Comes after Reload, so that the list already has its new cells to
    // scroll through.
    milestonesScrollView->JumpTo(std::max(0, pass.GetFirstUnclaimedMilestoneIndex() - 1));
}

void BattlePassView::SetupTabButtons(int index, const MetagameBattlePassCache& passes) {
    const auto sorted = passes.SortedBattlePasses();
    // A single pass needs no tabs to choose from.
    tabHolder->SetActive(sorted.size() > 1);
    for (size_t i = 0; i < tabs.size(); ++i) {
        // The number of tabs is fixed, while that of passes varies. With three tabs and two
        // passes, the third tab is hidden and its caption left alone, as sorted has no element 2.
        tabs[i]->Owner().SetActive(i < sorted.size());
        tabs[i]->SetIsSelected(int(i) == index);
        if (i < sorted.size()) tabs[i]->SetCaption(sorted[i]->localizedShortName);
    }
}

void BattlePassView::UnlockPremiumLane(bool isPaid) {
    // The purchase button is active exactly while the lane is unpaid, so it doubles as the stored
    // state. If it is active and isPaid is true, the two disagree and the lane must change. If it
    // is hidden and isPaid is true, nothing is left to do, which spares a reload on each cache
    // update.
    if (purchaseRequestButton->Owner().ActiveSelf() != isPaid) return;
    purchaseRequestButton->Owner().SetActive(!isPaid);
    premiumLockIcon->Owner().SetActive(!isPaid);
    // Cells receive the pass when they are set up, so the visible ones must be filled again to
    // show the new state.
    milestonesScrollView->Reload();
}

BattlePassOfferItem* BattlePassView::VisibleItem(int milestone, int lane) const {
    // Gives null when the milestone has no cell at the moment, for example because it is scrolled
    // out of view. Callers must expect that.
    auto* cell = dynamic_cast<BattlePassMilestone*>(milestonesScrollView->CellAt(milestone));
    return cell ? cell->OfferItem(lane) : nullptr;
}

void BattlePassView::ShowClaimLaneFeedback(int milestone, int lane, bool success) {
    // A card that is out of view misses the animation. It is set up from the cache when its cell
    // is next filled.
    if (BattlePassOfferItem* item = VisibleItem(milestone, lane)) item->ShowClaimResultOverlay(success);
}

void BattlePassView::RestoreClaim(int milestone, int lane) {
    if (BattlePassOfferItem* item = VisibleItem(milestone, lane)) item->RestoreClaim();
}

}  // namespace Stratolance
