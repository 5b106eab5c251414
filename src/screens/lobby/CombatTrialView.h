#pragma once

#include "data/match/GamemodesData.h"
#include "engine/ui/Control.h"
#include "engine/ui/ScrollArea.h"
#include "screens/offers/GenericOfferItem.h"

namespace Stratolance {

/// A row that scrolls sideways if its content is too long, and otherwise shows it in the middle.
class CombatTrialRewardsRow final : public Engine::ScrollArea {
public:
    CombatTrialRewardsRow() {
        horizontal = true;
        vertical = false;
    }
    void OnCreate() override;
};

/// Lets the player choose a level of a mode's combat trials, which get harder with each level, and shows its rewards.
class CombatTrialView final : public Engine::Component {
public:
    struct CombatTrialViewModel {
        const CombatTrialConfig& combatTrialConfig;
        /// Index of the selected level, starting at 0.
        int currentCombatTrialIndex = 0;
        /// Number of levels that the player can choose from.
        int maxUnlockedCombatTrialValue = 1;
        bool hasCompletedAllTrials = false;
    };
    /// Raised with the index of the level that the player chose.
    Engine::Event<int> OnSelectCombatTrialChanged;

    void Setup(const ScreenServices& services, const CombatTrialViewModel& model);
    /// Selects the next or the previous level. Does nothing if that level is locked or doesn't exist.
    void UpdateCombatTrialIndex(bool increment);
    int CurrentCombatTrialIndex() const { return currentCombatTrialIndex; }

    Engine::Ref<Engine::Button> plusButton, minusButton;
    Engine::Ref<Engine::Slider> slider;
    Engine::Ref<Engine::Text> titleText, levelText;
    Engine::Ref<SimpleRewardsListView> simpleRewardsListView;
    Engine::Ref<CombatTrialRewardsRow> scrollRect;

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
