#pragma once

#include "metagame/clans/MetagameClanCache.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/ClanBadgeView.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

/// A member of a clan, or somebody who wants to become one.
class ClanMemberItemView final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> profileButton, acceptButton, rejectButton;
    Engine::Ref<PlayerNameView> playerView;
    Engine::Ref<Engine::Text> roleText, scoreText;

    void Describe(Engine::Fields& fields) override;
};

class ClanView final : public TopBarView {
public:
    Engine::Ref<ClanBadgeView> clanBadge;
    Engine::Ref<Engine::Text> clanNameText, clanDescriptionText;
    Engine::Ref<Engine::Text> statClanTypeText, statHonorText, statLeagueText, membersRowTitleText;
    // A member's
    Engine::Ref<Engine::Button> clanEditButton, clanLeaveButton;
    // A visitor's
    Engine::Ref<Engine::Button> clanVisitorJoinButton, clanVisitorCancelJoinButton;
    /// Why he can't join.
    Engine::Ref<Engine::Text> clanVisitorJoinLockedText;
    Engine::Ref<Engine::Button> clanReportButton;
    Engine::Ref<ClanMemberItemView> clanMemberItemPrefab;
    Engine::Ref<Engine::RectTransform> membersGroupTransform;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override;
};

/// The page of a clan: who it is, who belongs to it, and the way in or out. Leaders let applicants in here.
class ClanViewController final : public TopBarViewControllerImplementation<ClanView> {
public:
    /// None for the player's own, which it then follows.
    ClanViewController(const ScreenServices& services, std::optional<MetagameClan> foreignClan)
        : TopBarViewControllerImplementation(services, "clanInfo"), foreignClan(std::move(foreignClan)) {}

private:
    void Present() override;
    const MetagameClan& Clan() const { return foreignClan ? *foreignClan : caches.clan->PlayerClan(); }
    void ShowClan();
    void ShowMembers();
    void ShowButtons();
    ClanMemberItemView& AddRow(const std::string& playerId, const std::string& name, const std::string& flagId,
                               int64_t xp, bool applies);
    void HandleJoinClan();
    void HandleCancelJoinClan();
    void HandleLeaveClan();
    void ShowError();

    std::optional<MetagameClan> foreignClan;
    bool waiting = false;
};

/// Opens the page of a clan on top of the screen; it is fetched if it isn't the player's own. What comes after, also
/// after a failure, is for screens that wait.
void OpenClan(ViewController& screen, const ScreenServices& services, const std::string& clanId,
              std::function<void()> opened = [] {});
/// The player's own, or the way into one. False without a server.
bool OpenClan(ViewController& screen, const ScreenServices& services);

}  // namespace Stratolance
