/*
 * Plays the screen of a run as a chain of coroutines: move to a territory, deal its cards, centre
 * the chosen card, reveal it, then move on, finish or show the mine. Setup fills the child views
 * and picks the point in this chain that matches the saved state. The longer sequences are built
 * from shared steps, each awaited before the next begins. Two things are coordinated across them:
 * centeringCard, which marks a centering animation in progress, and the exit button, which is
 * disabled during animations and enabled again only where leaving is allowed.
 */
#include "screens/conquest/StratoConquestView.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "engine/ui/Layout.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "protocol/social/strato_conquest.pb.h"

namespace Stratolance {

using Engine::Routine;
using Engine::Seconds;
using Tower = StratoConquestTowerCache;

const Engine::RegisterComponents<StratoConquestView> registered;

void StratoConquestView::Describe(Engine::Fields& fields) {
    fields("mapView", mapView)("exitButton", exitButton)("infoButton", infoButton);
    fields("hardCurrencyButton", hardCurrencyButton)("hardCurrencyButtonText", hardCurrencyButtonText);
    fields("indicatorRulerView", indicatorRulerView)("briefingView", briefingView);
    fields("accumulatedRewardsView", accumulatedRewardsView)("cardSelectionView", cardSelectionView);
    fields("particleCollectAnimation", particleCollectAnimation)("colorCommon", colors.common);
    fields("colorJackpot", colors.jackpot)("colorSuperJackpot", colors.superJackpot);
}

void StratoConquestView::ChangeHardCurrencyValue(int64_t amount) {
    hardCurrencyButtonText->SetText(FormatUtils::FormatInteger(amount));
}

// Opening the screen

void StratoConquestView::Setup(const protos::StratoConquestTowerConfig& tower, const RewardInfo& collected,
                               const RunState& run) {
    // Territory indices start at 0, so in a tower of 10 the index 10 is already out of range.
    // Returning here leaves the screen untouched and protects the lookup in SetupState.
    if (run.territory >= tower.territories_size()) return;
    // Stays disabled until a sequence that permits leaving has finished.
    exitButton->SetInteractable(false);
    mapView->Setup(tower, colors);
    indicatorRulerView->Setup(tower, colors);
    briefingView->Setup(tower, run.territory, colors);
    // The ruler's size can be updated only once its entries have been laid out, so the layout is
    // forced now instead of waiting for a later frame. The pointer is placed last, when the ruler
    // has its final size.
    Engine::LayOutNow(indicatorRulerView->Owner());
    indicatorRulerView->UpdateRulerSize();
    indicatorRulerView->PlaceTerritoryIndicatorPointer(run.territory);
    accumulatedRewardsView->UpdateRewards(collected, false);
    SetupState(tower, run);
}

void StratoConquestView::SetupState(const protos::StratoConquestTowerConfig& tower, const RunState& run) {
    // A finished run needs no map movement or cards, so control goes straight to the callback.
    if (run.status == Tower::StateWaitingClaimRewards) return run.presentFinished();
    // After a continue, the territory is played again with one card fewer and without the option
    // to leave. A territory with 4 cards then deals 3, and exitAllowed is false.
    const bool again = run.status == Tower::StateDrawCardAfterContinue;
    const auto& territory = tower.territories(run.territory);
    const int cards = territory.number_of_cards();
    if (run.status == Tower::StateDrawingCard || again) {
        StartRoutine(MoveTerritoryAndDisplayCardsSequence(
            {run.territory, again ? cards - 1 : cards, territory.type(), run.territoryReward}, !again));
    } else if (run.status == Tower::StateWaitingEndDecision) {
        // The mine's original position isn't stored, so choose a random one. The tower may have more cards than the
        // page can show.
        const int mine = GetWorld().Randoms().Range(0, std::min(cards, int(cardSelectionView->Cards().size())));
        // Restores the page where the mine was found without dealing the cards again. The map is
        // hidden with a duration of 0 because the player should see the cards at once.
        mapView->MoveToTerritory(run.territory, territory.type());
        mapView->Hide(0);
        cardSelectionView->Owner().SetActive(true);
        cardSelectionView->SetupBeforeDrawWithBomb(cards, territory.type(), mine);
        // Centering must start first. It raises centeringCard before its first wait, and the flip
        // sequence begins by awaiting Centered().
        StartCenterSelectedCardSequence(mine);
        StartFlipUnsuccessfulCardSequence(mine, run.presentContinue);
    } else {
        Logger::LogError("[StratoConquestView] State {0} setup handler isn't implemented", run.status);
    }
}

// Sequences that play after the player draws a card

Routine StratoConquestView::CenterSelectedCardSequence(int card) {
    centeringCard = true;
    exitButton->SetInteractable(false);
    co_await cardSelectionView->CenterSelectedCard(card);
    centeringCard = false;
}

Routine StratoConquestView::ReturnCenteredCardSequence(int card, bool exitAllowed) {
    // Lets a running centering animation end before the card goes back. Input is opened only once
    // the card has returned, so another card can't be chosen during the movement.
    co_await Centered();
    co_await cardSelectionView->ReturnSelectedCard(card);
    cardSelectionView->UnblockAllCardsInput();
    exitButton->SetInteractable(exitAllowed);
}

Routine StratoConquestView::FlipSuccessfulCardSequence(int card, RewardInfo reward, NextTerritory next) {
    // The reward and the next territory are taken by value because the coroutine continues after
    // its caller has returned, when references could be dangling. The card page is hidden only
    // after the reveal is complete, and DrawCards activates it again for the next territory.
    co_await RevealWonCard(card, reward);
    cardSelectionView->Owner().SetActive(false);
    mapView->Display(0.3f);
    co_await Engine::NextFrame();
    Routine goOn = MoveTerritoryAndDisplayCardsSequence(std::move(next), true);
    co_await std::move(goOn);
}

Routine StratoConquestView::FlipFinalTerritoryCardSequence(int card, RewardInfo reward,
                                                           std::function<void()> finished) {
    co_await RevealWonCard(card, reward);
    cardSelectionView->Owner().SetActive(false);
    // There is no next territory, so the callback takes over once the reward has been counted and
    // the cards are hidden.
    finished();
}

Routine StratoConquestView::FlipUnsuccessfulCardSequence(int card, CardAction action) {
    // Unlike the winning sequences, this one ends with the flip. The given action goes to the
    // card, and the exit button is left disabled.
    co_await Centered();
    exitButton->SetInteractable(false);
    co_await cardSelectionView->FlipCard(card, action, false);
}

Routine StratoConquestView::MoveTerritoryAndDisplayCardsSequence(NextTerritory territory, bool exitAllowed) {
    // Both steps take references into this coroutine's own copy of the territory, which stays
    // alive because each step is awaited here.
    co_await MoveTerritory(territory);
    co_await DrawCards(territory.numberOfCards, territory.type);
    exitButton->SetInteractable(exitAllowed);
}

// Steps of these sequences

Routine StratoConquestView::MoveTerritory(const NextTerritory& territory) {
    // The briefing, the ruler and the map start together and share the 0.3 seconds below. A
    // territory with a reward adds the 0.7 seconds of FlyReward, so the step takes about 1 second
    // instead of 0.3.
    briefingView->UpdateBriefingRow(territory.index);
    indicatorRulerView->MoveTerritoryIndicatorPointer(territory.index);
    mapView->MoveToTerritory(territory.index, territory.type);
    co_await Seconds(0.3f);
    if (territory.reward) co_await FlyReward(*territory.reward, mapView->GetTerritoryPosition(territory.index));
}

Routine StratoConquestView::FlyReward(const RewardInfo& reward, Engine::Vector3 from) {
    constexpr uint32_t PrizeBox = AudioEvents::SfxStratoConquestPrizeBox;
    // Used for both the flight and the wait, so that the accumulated rewards change when the
    // particles arrive. Change the two together.
    constexpr float Time = 0.5f;
    particleCollectAnimation->SetSprite(reward.GetFirstRewardSprite());
    particleCollectAnimation->PlayAnimation(from, accumulatedRewardsView->GetRewardItemPosition(reward), Time);
    AudioManager::SendAudioEvent(PrizeBox);
    co_await Seconds(Time);
    accumulatedRewardsView->UpdateRewards(reward, true);
    co_await Seconds(0.2f);
}

Routine StratoConquestView::DrawCards(int numberOfCards, const std::string& territoryType) {
    constexpr uint32_t ResetCardReveal = AudioEvents::ResetStratoConquestCardReveal;
    // While another page, such as the store, covers this one, no animation can start.
    while (!cardSelectionView->Owner().Parent()->ActiveInHierarchy()) co_await Engine::NextFrame();
    AudioManager::SendAudioEvent(ResetCardReveal);
    mapView->Hide(0.3f);
    // A won card leaves this page inactive, so it must be activated before its animation is
    // started.
    cardSelectionView->Owner().SetActive(true);
    cardSelectionView->SetupBeforeDraw(numberOfCards, territoryType);
    co_await cardSelectionView->PlayDrawCardsAnimation(numberOfCards);
    co_await Seconds(0.1f);
    // Opened only after the whole deal and a short pause, so a card can't be chosen while it is
    // still moving.
    cardSelectionView->UnblockAllCardsInput();
    co_await Engine::NextFrame();
}

Routine StratoConquestView::RemoveBombCard(int numberOfCards, int mineIndex) {
    cardSelectionView->BlockAllCardsInput();
    cardSelectionView->SetupAndPlayRemoveBombCardAnimation(numberOfCards, mineIndex);
    // The animation isn't awaited, so this fixed time is what keeps input blocked while it plays.
    // A longer animation needs a longer wait.
    co_await Seconds(0.5f);
    cardSelectionView->UnblockAllCardsInput();
    co_await Engine::NextFrame();
}

Routine StratoConquestView::RevealWonCard(int card, const RewardInfo& reward) {
    // Shared by both winning sequences. The order is what the player sees: the card turns over,
    // becomes the reward, the reward flies to the total, and then the other cards are shown.
    co_await Centered();
    exitButton->SetInteractable(false);
    // A won card offers no follow-up, so an empty action is passed.
    const CardAction none;
    co_await cardSelectionView->FlipCard(card, none, true);
    co_await cardSelectionView->TurnCardIntoReward(card);
    // The flight starts at the card's current position. An index outside the page's cards throws
    // here instead of reading past the end.
    co_await FlyReward(reward, cardSelectionView->Cards().at(size_t(card))->Owner().Position());
    co_await cardSelectionView->FlipTheRest();
    // Gives the player time to look at the other cards before the caller hides the page.
    co_await Seconds(0.5f);
}

}  // namespace Stratolance
