#pragma once

#include <optional>

#include "screens/profile/PlayerProfileCollectionTab.h"
#include "screens/profile/PlayerProfileHistoryTab.h"
#include "screens/profile/PlayerProfileMainTab.h"
#include "ui/framework/tabs/Tab.h"

namespace protos {
class EndMatchArgs;
}

namespace Stratolance {

enum class PlayerProfileTab { Main, Collection, History };

class PlayerProfileView final : public TopBarView {
public:
    Engine::Ref<Tab> mainTab, collectionTab, historyTab;
    Engine::Ref<PlayerProfileMainTab> mainTabGroup;
    Engine::Ref<PlayerProfileCollectionTab> collectionTabGroup;
    Engine::Ref<PlayerProfileHistoryTab> historyTabGroup;

    void SetupLoading() { Show(loadingScreen.Get()); }
    void SetupError() { Show(errorScreen.Get()); }
    /// Shows or updates the profile. An update keeps the current tab, because the player may be reading something
    /// there.
    void SetupProfileData(const ScreenServices& services, const MetagameProfile& profile, bool isMe,
                          const protos::MatchHistory& history);
    void HandleTabSelected(PlayerProfileTab tab);

    void SetupAndShowMatchDetailsView(const ScreenServices& services, const Match::MatchResult& result,
                                      const std::string& playerId);
    void HideMatchDetailsView() { HandleTabSelected(PlayerProfileTab::History); }
    bool MatchDetailsOpen() const { return matchDetailsView->Owner().ActiveSelf(); }

    void Describe(Engine::Fields& fields) override;

private:
    /// Shows this part of the screen and hides the other parts. If withTabs is true, also shows the profile's tabs.
    void Show(Engine::Entity* part, bool withTabs = false);

    Engine::Ref<Engine::Entity> tabsGroup, loadingScreen, errorScreen;
    Engine::Ref<MatchDetailsView> matchDetailsView;
    bool hasProfile = false;
};

/// Profile of a player. The local player can make changes in their own profile.
class PlayerProfileViewController final : public TopBarViewControllerImplementation<PlayerProfileView> {
public:
    PlayerProfileViewController(const ScreenServices& services, const std::string& playerId)
        : TopBarViewControllerImplementation(services, "profile"), playerId(playerId) {}

private:
    void Present() override;
    void HandleBackClick() override;
    void HandleTopBar(const std::string& button) override;

    bool IsMe() const { return caches.player->PlayerId() == playerId; }
    void ListenToButtons();
    void FetchProfile();
    void FetchOwnHistory();
    void ShowOwnProfile();
    void ShowProfile();
    void ShowWorldRank();
    void HandleMatchHistoryEntryClick(const std::string& matchId);
    void EditName();
    /// Opens the workshop at the decals of the aircraft, or at its paint jobs.
    void OpenCustomization(bool decals);

    std::string playerId;
    std::optional<MetagameProfile> metagameProfile;
    bool isFetchingHistory = false;
};

}  // namespace Stratolance
