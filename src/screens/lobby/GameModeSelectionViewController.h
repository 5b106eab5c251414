#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/lobby/GameModeCard.h"

namespace Stratolance {

class GameModeSelectionView final : public RegularView {
public:
    Engine::Ref<Engine::Button> backButton, confirmButton, practiceButton;
    Engine::Ref<Engine::Entity> cardsContainer;
    Engine::Ref<GameModeCard> payloadModeCard, skirmishModeCard, deathmatchModeCard, freeForAllModeCard;
    /// Replaces the normal cards during the onboarding.
    Engine::Ref<Engine::Entity> onboardingGameModeGroup;
    Engine::Ref<GameModeCard> onboardingAttackCard, onboardingDefendCard, onboardingSkirmishCard;
    /// Position of the character who explains the cards during the onboarding.
    Engine::Ref<Engine::Entity> DialogTransformRight;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override;
    /// Both functions leave one card visible: practice in the payload mode if payloadPractice is true, otherwise in the
    /// skirmish mode.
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

/// Lets the player choose the game mode, for their whole party if they have one.
class GameModeSelectionViewController final : public ViewControllerImplementation<GameModeSelectionView>,
                                              ScreenServices {
public:
    explicit GameModeSelectionViewController(const ScreenServices& services);

    const GameMode& Current() const { return current; }
    Engine::Event<> OnConfirm;

    // Choosing a mode during the onboarding, which has a map of its own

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
    /// Key of the map to play on.
    std::string environmentKey;
    std::vector<GameModeCard*> cards;
};

}  // namespace Stratolance
