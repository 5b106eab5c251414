#pragma once

#include "screens/conquest/StratoConquestAccumulatedRewardsView.h"
#include "screens/conquest/StratoConquestBriefingView.h"
#include "screens/conquest/StratoConquestCardSelectionView.h"
#include "screens/conquest/StratoConquestMapView.h"
#include "screens/conquest/StratoConquestTerritoryIndicatorRulerView.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/widgets/MotionAnimations.h"

namespace Stratolance {

/// Shows a run through a tower: the map, the cards on it, and the collected rewards. It plays the steps of a run;
/// StratoConquestViewController decides which comes next.
class StratoConquestView final : public RegularView {
public:
    using RewardInfo = StratoConquestRewardDisplayInfo;
    using CardAction = StratoConquestCard::Action;

    /// Appears without a fade, because the hangar would show through between the choice of a tower and the map.
    StratoConquestView() { fadesIn = false; }

    /// The territory that the run enters next.
    struct NextTerritory {
        int index = 0, numberOfCards = 0;
        std::string type;
        /// Reward for entering the territory. Empty if there is none.
        std::optional<RewardInfo> reward;
    };

    /// State of the run when the screen opens.
    struct RunState {
        std::string status;
        int territory = 0;
        /// Reward for entering the territory. Empty if there is none, or if the player has already received it.
        std::optional<RewardInfo> territoryReward;
        CardAction presentContinue;
        std::function<void()> presentFinished;
    };

    Engine::Ref<Engine::Button> exitButton, hardCurrencyButton, infoButton;
    Engine::Ref<StratoConquestCardSelectionView> cardSelectionView;
    Engine::Ref<StratoConquestAccumulatedRewardsView> accumulatedRewardsView;

    void Setup(const protos::StratoConquestTowerConfig& tower, const RewardInfo& collected, const RunState& run);
    void ChangeHardCurrencyValue(int64_t amount);

    void StartCenterSelectedCardSequence(int card) { StartRoutine(CenterSelectedCardSequence(card)); }
    void StartReturnCenteredCardSequence(int card, bool exitAllowed) {
        StartRoutine(ReturnCenteredCardSequence(card, exitAllowed));
    }
    void StartFlipSuccessfulCardSequence(int card, RewardInfo reward, NextTerritory next) {
        StartRoutine(FlipSuccessfulCardSequence(card, std::move(reward), std::move(next)));
    }
    void StartFlipFinalTerritoryCardSequence(int card, RewardInfo reward, std::function<void()> finished) {
        StartRoutine(FlipFinalTerritoryCardSequence(card, std::move(reward), std::move(finished)));
    }
    void StartFlipUnsuccessfulCardSequence(int card, CardAction action) {
        StartRoutine(FlipUnsuccessfulCardSequence(card, std::move(action)));
    }
    /// Removes the mine from the cards after the player has paid to continue.
    void StartContinueRunPurchasedSequence(int numberOfCards, int mineIndex) {
        StartRoutine(RemoveBombCard(numberOfCards, mineIndex));
    }

    void Describe(Engine::Fields& fields) override;

private:
    void SetupState(const protos::StratoConquestTowerConfig& tower, const RunState& run);

    // Sequences that play after the player draws a card

    Engine::Routine CenterSelectedCardSequence(int card);
    Engine::Routine ReturnCenteredCardSequence(int card, bool exitAllowed);
    Engine::Routine FlipSuccessfulCardSequence(int card, RewardInfo reward, NextTerritory next);
    Engine::Routine FlipFinalTerritoryCardSequence(int card, RewardInfo reward, std::function<void()> finished);
    Engine::Routine FlipUnsuccessfulCardSequence(int card, CardAction action);
    Engine::Routine MoveTerritoryAndDisplayCardsSequence(NextTerritory territory, bool exitAllowed);

    // Steps of these sequences

    Engine::Routine MoveTerritory(const NextTerritory& territory);
    Engine::Routine DrawCards(int numberOfCards, const std::string& territoryType);
    Engine::Routine RemoveBombCard(int numberOfCards, int mineIndex);
    /// Waits until the picked card is centred, turns it over and moves its reward to the collected ones. Then shows
    /// what was on the other cards.
    Engine::Routine RevealWonCard(int card, const RewardInfo& reward);
    Engine::Routine FlyReward(const RewardInfo& reward, Engine::Vector3 from);
    Engine::Until Centered() {
        return {[this] { return !centeringCard; }};
    }

    Engine::Ref<Engine::Text> hardCurrencyButtonText;
    Engine::Ref<ParticleCollectAnimation> particleCollectAnimation;
    Engine::Ref<StratoConquestMapView> mapView;
    Engine::Ref<StratoConquestBriefingView> briefingView;
    Engine::Ref<StratoConquestTerritoryIndicatorRulerView> indicatorRulerView;
    TerritoryColors colors;
    /// True while the picked card moves to the centre.
    bool centeringCard = false;
};

}  // namespace Stratolance
