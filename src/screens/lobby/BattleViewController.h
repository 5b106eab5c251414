#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/lobby/GameModeCard.h"
#include "screens/lobby/MatchPreparation.h"
#include "ui/framework/scroll/ScrollViewSelection.h"

namespace Stratolance {

class GameplayInitializer;

class BattleView final : public TopBarView {
public:
    Engine::Ref<ScrollViewSelection> cardsScroll;
    Engine::Ref<GameModeCard> cardTemplate;
    Engine::Ref<Engine::Button> startButton, partyButton;
    Engine::Ref<LoadoutView> missileLoadoutView, countermeasureLoadoutView, enhancementLoadoutView;
    /// With the tank, and what a match pays that takes fuel.
    Engine::Ref<Engine::Button> fuelButton;
    Engine::Ref<FuelTankView> fuelTankView;
    Engine::Ref<Engine::Text> rewardBonusText;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override;
    /// At the end of the row.
    GameModeCard& AddCard();
    /// Scrolls until the card is seen.
    void SnapTo(const GameModeCard& card);
};

/// All modes in one row, also those for practice, which is flown against bots and earns nothing.
class BattleViewController final : public TopBarViewControllerImplementation<BattleView> {
public:
    BattleViewController(const ScreenServices& services, GameplayInitializer& gameplayInitializer)
        : TopBarViewControllerImplementation(services, "battle"), gameplayInitializer(gameplayInitializer) {}

    /// Whoever comes from a chosen mode practises that one. Without it, the last one played.
    void OfferPractice(const std::string& modeKey) { offered = modeKey; }
    const GameMode& CurrentGameMode() const { return currentGameMode; }
    Engine::Event<> OnOnlineStartMatch, OnOfflineStartMatch;

private:
    void Present() override;
    void HandleBackClick() override {
        if (!startingMatch) TopBarViewControllerImplementation::HandleBackClick();
    }
    Engine::Routine SelectFirst();
    void Select(const GameModeCard& card);
    LoadoutRows Loadouts() const;
    void ShowLoadouts();
    void ShowFuel();
    void Start();
    void StartOnlineMatch();
    void StartOfflineMatch();

    GameplayInitializer& gameplayInitializer;
    std::vector<GameModeCard*> cards;
    GameMode currentGameMode;
    std::string offered;
    bool startingMatch = false;
};

}  // namespace Stratolance
