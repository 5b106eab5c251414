#pragma once

#include "data/match/GamemodesData.h"
#include "engine/ui/Control.h"
#include "screens/offers/GenericOfferItem.h"

namespace Stratolance {

/// The ladder of ever harder matches of one mode: which level the player takes on next, and what it pays.
class CombatTrialView final : public Engine::Component {
public:
    struct CombatTrialViewModel {
        const CombatTrialConfig& combatTrialConfig;
        /// From 0.
        int currentCombatTrialIndex = 0;
        /// How many levels are open.
        int maxUnlockedCombatTrialValue = 1;
        bool hasCompletedAllTrials = false;
    };
    /// With the index of the level that the player chose.
    Engine::Event<int> OnSelectCombatTrialChanged;

    void Setup(const ScreenServices& services, const CombatTrialViewModel& model);
    /// One level up or down, as far as levels are open.
    void UpdateCombatTrialIndex(bool increment);
    int CurrentCombatTrialIndex() const { return currentCombatTrialIndex; }

    Engine::Ref<Engine::Button> plusButton, minusButton;
    Engine::Ref<Engine::Slider> slider;
    Engine::Ref<Engine::Text> titleText, levelText;
    Engine::Ref<SimpleRewardsListView> simpleRewardsListView;

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

private:
    void Select(int index);
    void RefreshRewards();

    const ScreenServices* services = nullptr;
    CombatTrialConfig config;
    int currentCombatTrialIndex = 0, maxUnlockedCombatTrialValue = 1;
    bool hasCompletedAllTrials = false;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
