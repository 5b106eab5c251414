#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/lobby/GameModeCard.h"
#include "ui/framework/scroll/ScrollViewSelection.h"

namespace Stratolance {

class GameplayInitializer;

class BattleView final : public TopBarView {
public:
    Engine::Ref<ScrollViewSelection> cardsScroll;
    Engine::Ref<GameModeCard> cardTemplate;
    Engine::Ref<Engine::Button> startButton;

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

    const GameMode& CurrentGameMode() const { return currentGameMode; }
    Engine::Event<> OnOnlineStartMatch, OnOfflineStartMatch;

private:
    void Present() override;
    Engine::Routine SelectLastPlayed();
    void Select(const GameModeCard& card);
    void Start();
    void StartOnlineMatch();
    void StartOfflineMatch();

    GameplayInitializer& gameplayInitializer;
    std::vector<GameModeCard*> cards;
    GameMode currentGameMode;
    bool startingMatch = false;
};

}  // namespace Stratolance
