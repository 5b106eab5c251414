#pragma once

#include "screens/conquest/StratoConquestAccumulatedRewardsView.h"
#include "screens/conquest/StratoConquestBriefingView.h"
#include "screens/conquest/StratoConquestCardSelectionView.h"
#include "screens/conquest/StratoConquestMapView.h"
#include "screens/conquest/StratoConquestTerritoryIndicatorRulerView.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/widgets/MotionAnimations.h"

namespace Stratolance {

/// A run through a tower: the map, the cards on it, and what was collected. It plays the steps of a run one after the
/// other; which come next is decided by its controller.
class StratoConquestView final : public RegularView {
public:
    using RewardInfo = StratoConquestRewardDisplayInfo;
    using CardAction = StratoConquestCard::Action;

    /// Otherwise the hangar would show between the choice of a tower and the map.
    StratoConquestView() { fadesIn = false; }

    /// Where a run goes on.
    struct NextTerritory {
        int index = 0, numberOfCards = 0;
        std::string type;
        /// None when it gives nothing.
        std::optional<RewardInfo> reward;
    };

    /// What the screen opens on.
    struct RunState {
        std::string status;
        int territory = 0;
        /// None when it gives nothing, or has given it before.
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
    /// The mine was paid for.
    void StartContinueRunPurchasedSequence(int numberOfCards, int mineIndex) {
        StartRoutine(RemoveBombCard(numberOfCards, mineIndex));
    }

    void Describe(Engine::Fields& fields) override;

private:
    void SetupState(const protos::StratoConquestTowerConfig& tower, const RunState& run);

    // What happens when the player draws

    Engine::Routine CenterSelectedCardSequence(int card);
    Engine::Routine ReturnCenteredCardSequence(int card, bool exitAllowed);
    Engine::Routine FlipSuccessfulCardSequence(int card, RewardInfo reward, NextTerritory next);
    Engine::Routine FlipFinalTerritoryCardSequence(int card, RewardInfo reward, std::function<void()> finished);
    Engine::Routine FlipUnsuccessfulCardSequence(int card, CardAction action);
    Engine::Routine MoveTerritoryAndDisplayCardsSequence(NextTerritory territory, bool exitAllowed);

    // Steps of these

    Engine::Routine MoveTerritory(const NextTerritory& territory);
    Engine::Routine DrawCards(int numberOfCards, const std::string& territoryType);
    Engine::Routine RemoveBombCard(int numberOfCards, int mineIndex);
    /// The picked card, once the answer is there and it stands in the middle; its reward goes to the others, whose
    /// fronts are seen then.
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
    /// The picked card is on its way to the middle.
    bool centeringCard = false;
};

}  // namespace Stratolance
