#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/rewards/RewardDeliveryPresenter.h"

namespace Stratolance {

class GameplayInitializer;
class MetagameAircraftsCache;

class HangarView final : public TopBarView {
public:
    Engine::Ref<Engine::Text> aircraftNameText, aircraftInfoText, gameModeText, gameModeHintText;
    Engine::Ref<Engine::Button> previousAircraftButton, nextAircraftButton, gameModeButton, workshopButton, aircraftStoreButton,
        battleButton, lootboxButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override;
};

/// Home: the player's aircraft in its hall, and the way into a match.
class HangarViewController final : public TopBarViewControllerImplementation<HangarView> {
public:
    HangarViewController(const ScreenServices& services, GameplayInitializer& gameplayInitializer)
        : TopBarViewControllerImplementation(services, ""), gameplayInitializer(gameplayInitializer) {}

    /// Nothing lies behind this screen but the end of the game.
    void Back() override;

private:
    void Present() override;
    void ShowAircraft(const MetagameAircraftsCache& aircrafts);
    /// Of those that he owns: 1 is the next one, -1 the one before.
    void ChooseAircraft(int step);
    void ChooseGameMode();
    void ShowGameMode();
    void StartBattle();

    GameplayInitializer& gameplayInitializer;
    std::string gameMode = "deathmatch";
    bool starting = false;
    RewardDeliveryPresenter delivery{*this, *this};
};

}  // namespace Stratolance
