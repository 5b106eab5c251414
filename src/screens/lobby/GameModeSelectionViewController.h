#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/lobby/GameModeCard.h"

namespace Stratolance {

class GameModeSelectionView final : public RegularView {
public:
    Engine::Ref<Engine::Button> backButton, confirmButton, practiceButton;
    Engine::Ref<Engine::Entity> cardsContainer;
    Engine::Ref<GameModeCard> payloadModeCard, skirmishModeCard, deathmatchModeCard, freeForAllModeCard;
    /// In place of them while the player learns to choose.
    Engine::Ref<Engine::Entity> onboardingGameModeGroup;
    Engine::Ref<GameModeCard> onboardingAttackCard, onboardingDefendCard, onboardingSkirmishCard;
    /// Where somebody stands who speaks of the first cards.
    Engine::Ref<Engine::Entity> DialogTransformRight;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override;
    /// Leaves one card: practice in payload, or in skirmish.
    void SetupViewForFirstBattleStep(bool payloadPractice) {
        SetupForOnboarding(payloadPractice, *onboardingDefendCard);
    }
    void SetupViewForSecondBattleStep(bool payloadPractice) {
        SetupForOnboarding(payloadPractice, *onboardingAttackCard);
    }
    void Describe(Engine::Fields& fields) override;

private:
    void SetupForOnboarding(bool payloadPractice, GameModeCard& payloadCard);
};

/// The player chooses what he wants to fly, for his whole party if he has one.
class GameModeSelectionViewController final : public ViewControllerImplementation<GameModeSelectionView>,
                                              ScreenServices {
public:
    explicit GameModeSelectionViewController(const ScreenServices& services);

    const GameMode& Current() const { return current; }
    Engine::Event<> OnConfirm;

    // What newcomers are to choose, on the map that is made for them

    void OnOnboardingAttackModeSelected() { SelectForOnboarding(*view->onboardingAttackCard); }
    void OnOnboardingDefendModeSelected() { SelectForOnboarding(*view->onboardingDefendCard); }
    void OnOnboardingSkirmishModeSelected() { SelectForOnboarding(*view->onboardingSkirmishCard); }

    void Back() override;

private:
    void Present() override;
    void Select(const GameMode& mode);
    void SelectForOnboarding(GameModeCard& card);
    void Confirm();
    void Practice();

    GameMode current;
    /// Of the map that goes with it.
    std::string environmentKey;
    std::vector<GameModeCard*> cards;
};

}  // namespace Stratolance
