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
    /// Shows the fuel tank and the bonus for matches that take fuel. Opens the fuel details.
    Engine::Ref<Engine::Button> fuelButton;
    Engine::Ref<FuelTankView> fuelTankView;
    Engine::Ref<Engine::Text> rewardBonusText;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override;
    /// Adds an empty card at the end of the row.
    GameModeCard& AddCard();
    /// Scrolls the row until the card is visible.
    void SnapTo(const GameModeCard& card);
};

/// Screen with all game modes in one row, both for online matches and for practice, which is played against bots and
/// earns nothing.
class BattleViewController final : public TopBarViewControllerImplementation<BattleView> {
public:
    BattleViewController(const ScreenServices& services, GameplayInitializer& gameplayInitializer)
        : TopBarViewControllerImplementation(services, "battle"), gameplayInitializer(gameplayInitializer) {
        UseAutomaticSounds = false;
    }

    /// Preselects practice in this mode instead of the mode that the player chose last. Call it before presenting the
    /// screen.
    void OfferPractice(const std::string& modeKey) { offered = modeKey; }
    const GameMode& CurrentGameMode() const { return currentGameMode; }
    Engine::Event<> OnOnlineStartMatch, OnOfflineStartMatch;

private:
    void Present() override;
    void HandleBackClick() override;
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
