#pragma once

#include "screens/chat/ChatPreview.h"
#include "screens/common/TopBarViewController.h"
#include "screens/hangar/HangarView.h"
#include "screens/rewards/RewardDeliveryPresenter.h"

namespace Stratolance {

class MetagameAircraftsCache;
class MetagamePlayerCache;

/// Home: the player's aircraft in its hall, and the ways to everything else. The widgets around it look after
/// themselves; what a click on them opens is decided here.
class HangarViewController final : public TopBarViewControllerImplementation<HangarView> {
public:
    /// The client is null without a server.
    HangarViewController(const ScreenServices& services, const Harrowen::MetagameBase::IMetagameClient* client,
                         IAppDelegate& appDelegate)
        : TopBarViewControllerImplementation(services, ""), client(client), appDelegate(appDelegate) {
        AddElementController(std::make_unique<ChatPreview>(*view->chatWidgetView, services));
    }

    /// Nothing lies behind this screen but the end of the game.
    void Back() override { HandleBackClick(); }

private:
    void Present() override;
    void Dismiss() override { view->offersWidget->AbortInstantiations(); }
    void SubscribeToButtons();
    void SubscribeToCaches();
    void SubscribeToEvents();
    void HandleEventsWidgetClick(const std::string& eventType);
    /// What may have changed on the server while the player was away.
    bool HasLeaderboard() const;
    void FetchNews();
    /// A hangar can stay open for days: what begins or ends meanwhile shows by itself.
    void FollowSeasons();
    Engine::Routine FollowClock();
    void HandleBackClick() override;
    void ShowDebtPopup();

    void ShowProgress(const MetagamePlayerCache& player);
    void ShowMultipliers(const MetagamePlayerCache& player);
    /// The rushes that are on.
    void ShowEvents();
    void ShowArmsRace();
    void ShowLootboxes();
    void UnlockNextLootbox();
    void ShowAircraft(const MetagameAircraftsCache& aircrafts);
    /// Of those that he owns: 1 is the next one, -1 the one before.
    void ChooseAircraft(int step);

    const Harrowen::MetagameBase::IMetagameClient* client;
    IAppDelegate& appDelegate;
    RewardDeliveryPresenter delivery{*this, *this};
};

}  // namespace Stratolance
