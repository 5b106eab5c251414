#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/rewards/RewardDeliveryPresenter.h"

namespace Stratolance {

class MetagameAircraftsCache;

class HangarView final : public TopBarView {
public:
    Engine::Ref<Engine::Text> aircraftNameText, aircraftInfoText;
    Engine::Ref<Engine::Button> previousAircraftButton, nextAircraftButton, workshopButton, aircraftStoreButton,
        storeButton, battleButton, lootboxButton, dailyRewardsButton;

    Engine::Ref<Engine::Button> leaderboardButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override;
};

/// Home: the player's aircraft in its hall, and the way into a match.
class HangarViewController final : public TopBarViewControllerImplementation<HangarView> {
public:
    explicit HangarViewController(const ScreenServices& services) : TopBarViewControllerImplementation(services, "") {}

    /// Nothing lies behind this screen but the end of the game.
    void Back() override;

private:
    void Present() override;
    void HandleTopBar(const std::string& button) override;
    void ShowAircraft(const MetagameAircraftsCache& aircrafts);
    /// Of those that he owns: 1 is the next one, -1 the one before.
    void ChooseAircraft(int step);
    RewardDeliveryPresenter delivery{*this, *this};
};

}  // namespace Stratolance
