#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/hangar/HangarView.h"
#include "screens/rewards/RewardDeliveryPresenter.h"

namespace Stratolance {

class MetagameAircraftsCache;
class MetagamePlayerCache;

/// The game's home screen, with the player's aircraft in the hangar. Keeps the widgets around it up to date and opens
/// the screens to which they lead.
class HangarViewController final : public TopBarViewControllerImplementation<HangarView> {
public:
    /// client is null without a server. The screen then restarts the game instead of opening.
    HangarViewController(const ScreenServices& services, const Harrowen::MetagameBase::IMetagameClient* client,
                         IAppDelegate& appDelegate)
        : TopBarViewControllerImplementation(services, "mainMenu"), client(client), appDelegate(appDelegate) {
        UseAutomaticSounds = false;
    }

    /// Set it to restart the game when the hangar opens the next time. Used if the times that the game has stored are
    /// wrong.
    static inline const Engine::WorldLocal<bool> NeedsRestart;

    /// Asks whether to quit the game, because there is no screen behind this one.
    void Back() override { HandleBackClick(); }

private:
    void Present() override;
    void Dismiss() override { view->offersWidget->AbortInstantiations(); }
    void SubscribeToButtons();
    void SubscribeToCaches();
    void SubscribeToEvents();
    void HandleEventsWidgetClick(const std::string& eventType);
    /// Returns false if the server has switched off all leaderboards.
    bool HasLeaderboard() const;
    /// Requests everything that may have changed on the server while the player was away.
    void FetchNews();
    /// Requests the state of the Strato Cup. Only its answer makes a new cup known to the player.
    void FetchCup();
    /// Starts and ends seasonal events in the hangar. Called regularly, because the hangar can stay open for days.
    void FollowSeasons();
    Engine::Routine FollowClock();
    void HandleBackClick() override;
    void ShowDebtPopup();

    void ShowProgress(const MetagamePlayerCache& player);
    void ShowMultipliers(const MetagamePlayerCache& player);
    /// Shows the rush events that are running.
    void ShowEvents();
    void ShowArmsRace();
    void ShowLootboxes();
    void ShowAircraft(const MetagameAircraftsCache& aircrafts);

    const Harrowen::MetagameBase::IMetagameClient* client;
    IAppDelegate& appDelegate;
    RewardDeliveryPresenter delivery{*this, *this};
};

}  // namespace Stratolance
