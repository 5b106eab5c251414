/*
 * Runs the draws of a tower run. A click blocks the cards, starts the centring animation and sends
 * the draw to the server; the answer then picks the next animation. A won card has its reward
 * merged into the conquest cache and leads to the next territory or, after the last one, to the
 * final popup. A lost one leads to the offer to continue. Tower data is looked up afresh through
 * TheTower, which falls back on the copy that Present takes, so that copy has to exist before the
 * view is set up.
 */
#include "screens/conquest/StratoConquestViewController.h"

#include "core/IAppDelegate.h"
#include "data/GameCollections.h"
#include "engine/world/World.h"
#include "metagame/conquest/MetagameStratoConquestRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/social/strato_conquest.pb.h"
#include "screens/conquest/StratoConquestMoreInfoPopupViewController.h"
#include "screens/conquest/StratoConquestRunPopups.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {

void StratoConquestViewController::Present() {
    subscriptions += view->exitButton->OnClick.Subscribe([this] { PresentAbortRunPopup(); });
    subscriptions += view->hardCurrencyButton->OnClick.Subscribe(
        [this] { HandleStoreCellClick(*this, *this, StoreCellType::HardCurrency); });
    subscriptions += view->infoButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateStratoConquestMoreInfoPopupViewController()); });
    subscriptions += view->cardSelectionView->OnCardClick.Subscribe([this](int card) { HandleOnCardClick(card); });
    subscriptions += caches.player->AddCacheObserverCallback(
        [this](const MetagamePlayerCache& player) { view->ChangeHardCurrencyValue(player.HardCurrency()); });

    // Copies the tower instead of keeping a pointer, because the cache entry can disappear during
    // the run. If it is already gone, towerAtFirst keeps its default value.
    if (const StratoConquestTowerCache* there = caches.stratoConquest->FindTower(towerId)) towerAtFirst = *there;
    const StratoConquestTowerCache& tower = towerAtFirst;
    StratoConquestView::RunState run{tower.status, tower.currentTerritory, {}, {}, {}};
    // The entry reward travels separately from the collected rewards, so the view can tell the two
    // apart. A continued run leaves it empty.
    if (!continuedRun) run.territoryReward = PrepareTerritoryReward(tower.currentTerritory);
    run.presentContinue = [this](int mineIndex) { PresentContinueRunPopup(mineIndex); };
    run.presentFinished = [this] { PresentFinishedRunPopup(); };
    view->Setup(*tower.config, PrepareRewardDisplayInfo(tower.rewards), run);
    // A continued run skips the merge, otherwise reopening the screen would add the entry reward a
    // second time. With 100 collected and 20 for entering, the view above receives 100 and 20 as
    // separate figures, and the 20 is merged into the cache here.
    if (!continuedRun) {
        caches.stratoConquest->MergeWithCurrentRewards(towerId, tower.GetTerritoryReward(tower.currentTerritory));
    }
}

// Don't keep the returned reference across a server answer. It can point into the cache, and a
// later call may return the fallback copy instead.
const StratoConquestTowerCache& StratoConquestViewController::TheTower() const {
    const StratoConquestTowerCache* there = caches.stratoConquest->FindTower(towerId);
    return there ? *there : towerAtFirst;
}

// Uses currentTerritory as an index without a check, so it must be below the number of territories
// in the config.
const protos::TerritoryConfig& StratoConquestViewController::CurrentTerritory() const {
    return TheTower().config->territories(TheTower().currentTerritory);
}

// Takes the currency images from the rewards view, so it can be called only once the view exists.
// Consumables are resolved for the player's current tier.
StratoConquestRewardDisplayInfo StratoConquestViewController::PrepareRewardDisplayInfo(const Reward& reward) const {
    StratoConquestRewardDisplayInfo info(reward, collections.consumables, caches.player->Tier());
    info.imageHardCurrency = view->accumulatedRewardsView->ImageHardCurrency();
    info.imageSoftCurrency = view->accumulatedRewardsView->ImageSoftCurrency();
    return info;
}

std::optional<StratoConquestRewardDisplayInfo> StratoConquestViewController::PrepareTerritoryReward(
    int territory) const {
    const Reward reward = TheTower().GetTerritoryReward(territory);
    if (reward.IsEmpty()) return std::nullopt;
    return PrepareRewardDisplayInfo(reward);
}

// Drawing a card

void StratoConquestViewController::HandleOnCardClick(int card) {
    // Input is blocked before the request goes out, so a second card can't be drawn while the
    // first is pending. The centring animation doesn't wait for the server. If the draw fails, the
    // game restarts instead of returning the card.
    view->cardSelectionView->BlockAllCardsInput();
    view->StartCenterSelectedCardSequence(card);
    requestors->stratoConquest->WithdrawnCard(towerId, WhileAlive([this, card] { StartFlipCardSequence(card); }),
                                              WhileAlive([this](const auto&...) { appDelegate.RestartGame(); }));
}

// Picks one of three outcomes: a mine, a win in the last territory, or a win with another
// territory ahead. The cards get their fronts before the flip starts, because the flip makes them
// visible.
void StratoConquestViewController::StartFlipCardSequence(int card) {
    MetagameStratoConquestCache& conquest = *caches.stratoConquest;
    if (conquest.LostOnWithdraw()) {
        // The player has asked to leave the run before the mine was revealed. There is nothing to claim any more, but
        // they can still pay to continue.
        if (abortQuestion) {
            // They have already confirmed it, and return to the hangar when the server has ended the run.
            if (ScreenHold::IsHeld(*abortQuestion)) return;
            // The question has to go first, because the popup that offers to continue waits until
            // no other view is in the way.
            DismissPresentedViewController();
        }
        view->cardSelectionView->SetupMine(card);
        view->StartFlipUnsuccessfulCardSequence(card, [this](int mineIndex) { PresentContinueRunPopup(mineIndex); });
        return;
    }
    SetupAllCardsFront(card);
    // Kept as a separate value, so the animation shows what this card gave and not the merged
    // total.
    const Reward won = conquest.SelectedCardReward();
    conquest.MergeWithCurrentRewards(towerId, won);
    // Territories count from 0. In a tower with 5 of them, a win in territory 4 gives next = 5,
    // which ends the run; a win in territory 3 gives 4 and the run goes on.
    const int next = TheTower().currentTerritory + 1;
    if (next >= TheTower().TerritoryCount()) {
        view->StartFlipFinalTerritoryCardSequence(card, PrepareRewardDisplayInfo(won),
                                                  [this] { PresentFinishedRunPopup(); });
        return;
    }
    // The reward for entering the next territory is merged right away, while the view gets it in
    // NextTerritory to show after the card's own reward.
    conquest.MergeWithCurrentRewards(towerId, TheTower().GetTerritoryReward(next));
    const protos::TerritoryConfig& territory = TheTower().config->territories(next);
    view->StartFlipSuccessfulCardSequence(
        card, PrepareRewardDisplayInfo(won),
        {next, territory.number_of_cards(), territory.type(), PrepareTerritoryReward(next)});
}

// Fills the drawn card with the reward that was won and the others with what they would have held.
// The mine shown on another card is chosen at random here and has no effect on the result.
void StratoConquestViewController::SetupAllCardsFront(int selectedCard) {
    const MetagameStratoConquestCache& conquest = *caches.stratoConquest;
    const protos::TerritoryConfig& territory = CurrentTerritory();
    // Shows a mine on one of the other cards if the territory had one.
    int mine = -1;
    if (TheTower().status == StratoConquestTowerCache::StateDrawingCard &&
        territory.type() == StratoConquestTowerCache::TerritoryTypeCommon && territory.number_of_cards() > 1) {
        // Draws from one position fewer than there are cards, then steps over the selected one.
        // With 4 cards and card 1 selected, a draw of 0 stays 0, 1 becomes 2 and 2 becomes 3, so
        // the mine can't land on the drawn card.
        mine = Engine::World::Current().Randoms().Range(0, territory.number_of_cards() - 1);
        if (mine >= selectedCard) ++mine;
    }
    size_t other = 0;
    for (const StratoConquestCard* card : view->cardSelectionView->ActiveCards()) {
        const int index = card->Index();
        if (index == selectedCard) {
            SetupCardFront(index, conquest.SelectedCardReward());
            continue;
        }
        // Counts the cards other than the drawn one, and the mine uses up a position too. If card
        // 1 is drawn and card 2 is the mine, card 0 takes reward 0, position 1 is passed over and
        // card 3 takes reward 2.
        const size_t reward = other++;
        if (index == mine) {
            view->cardSelectionView->SetupMine(index);
        } else if (reward < conquest.OtherCardsRewards().size()) {
            SetupCardFront(index, conquest.OtherCardsRewards()[reward]);
        }
    }
}

// A card front has room for one thing. The first consumable wins over currency, further
// consumables aren't shown, and an empty reward leaves the front as it was.
void StratoConquestViewController::SetupCardFront(int card, const Reward& reward) {
    if (!reward.consumables.empty()) {
        const RewardConsumable& first = reward.consumables.front();
        view->cardSelectionView->SetupCardFront(
            card, collections.consumables.GetByIdAndTryWithTier(first.itemId, caches.player->Tier()), first.amount);
    } else if (!reward.currency.IsEmpty()) {
        view->cardSelectionView->SetupCardFront(card, reward.currency);
    }
}

// Popups of the run. They wait until views that the player opened during the animations are closed.

void StratoConquestViewController::PresentContinueRunPopup(int mineIndex) {
    // The number of cards is read now and captured by value, so the animation after the payment
    // works with the territory in which the mine was drawn.
    const int cards = CurrentTerritory().number_of_cards();
    const auto goOn = [this, cards, mineIndex] { view->StartContinueRunPurchasedSequence(cards, mineIndex); };
    PresentWhenFree(factory.CreateStratoConquestContinueRunPopupViewController(towerId, WhileAlive(goOn)));
}
void StratoConquestViewController::PresentFinishedRunPopup() {
    PresentWhenFree(factory.CreateStratoConquestFinishedRunPopupViewController(towerId, TheTower().rewards));
}
void StratoConquestViewController::Back() {
    // After a mine nothing can be claimed, and the popup that offers to continue is about to open.
    if (TheTower().status != StratoConquestTowerCache::StateWaitingEndDecision) PresentAbortRunPopup();
}
void StratoConquestViewController::PresentAbortRunPopup() {
    auto question = factory.CreateStratoConquestAbortRunPopupViewController(towerId, TheTower().rewards);
    // Must be taken before std::move hands the popup over. StartFlipCardSequence uses it to find
    // out whether the question is still open when a mine turns up.
    abortQuestion = question.get();
    PresentViewController(std::move(question));
}

}  // namespace Stratolance
