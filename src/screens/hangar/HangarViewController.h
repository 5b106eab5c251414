#pragma once

#include "screens/common/PlayerLeagueView.h"
#include "screens/common/PlayerRankView.h"
#include "screens/common/TimerCountdownView.h"
#include "screens/common/TopBarViewController.h"
#include "screens/rewards/RewardDeliveryPresenter.h"

namespace Stratolance {

class MetagameAircraftsCache;
class MetagamePlayerCache;

class HangarView final : public TopBarView {
public:
    Engine::Ref<Engine::Text> aircraftNameText, aircraftInfoText;
    Engine::Ref<Engine::Button> previousAircraftButton, nextAircraftButton, workshopButton, aircraftStoreButton,
        storeButton, battleButton, lootboxButton, dailyRewardsButton;

    Engine::Ref<Engine::Button> leaderboardButton;
    Engine::Ref<PlayerRankView> rankView;
    Engine::Ref<PlayerLeagueView> leagueView;
    /// The rank that comes next, and the experience that it still needs.
    Engine::Ref<Engine::Entity> nextRankPanel;
    Engine::Ref<Engine::Image> nextRankImage;
    Engine::Ref<Engine::Text> nextRankText;
    /// Until the box that is being unlocked can be opened.
    Engine::Ref<TimerCountdownView> lootboxTimer;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override;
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
    /// What may have changed on the server while the player was away.
    void FetchNews();
    void HandleTopBar(const std::string& button) override;
    void ShowProgress(const MetagamePlayerCache& player);
    void ShowLootboxes();
    void ShowAircraft(const MetagameAircraftsCache& aircrafts);
    /// Of those that he owns: 1 is the next one, -1 the one before.
    void ChooseAircraft(int step);
    RewardDeliveryPresenter delivery{*this, *this};
};

}  // namespace Stratolance
