#pragma once

#include "libs/pools/UIObjectPool.h"
#include "metagame/clans/MetagameClanCache.h"
#include "screens/clans/ClanSearchTab.h"
#include "screens/clans/ClanWarsTab.h"
#include "ui/framework/tabs/Tab.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

/// A member of a clan, or somebody who wants to become one.
class ClanMemberItemView final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> profileButton, acceptButton, rejectButton;
    Engine::Ref<PlayerNameView> playerView;
    Engine::Ref<Engine::Text> roleText, scoreText;
    /// For the player himself.
    Engine::Ref<Engine::Image> highlight;
    std::string playerId;

    void Describe(Engine::Fields& fields) override;
};

class ClanView final : public TopBarView {
public:
    // On the player's own page
    Engine::Ref<Tab> infoTab, searchTab, warsTab;
    /// Boxes of an earlier war wait there.
    Engine::Ref<Engine::Entity> warsBadge;
    Engine::Ref<Engine::Entity> clanInfo;
    Engine::Ref<ClanSearchTab> clanSearch;
    Engine::Ref<ClanWarsTab> clanWars;
    Engine::Ref<ClanWarBanner> banner;

    Engine::Ref<ClanBadgeView> clanBadge;
    Engine::Ref<Engine::Text> clanNameText, clanDescriptionText;
    Engine::Ref<Engine::Text> statActiveSinceText, statClanTypeText, statLanguageText, statHonorText, statLeagueText;
    /// How the last wars went.
    Engine::Ref<Engine::Text> statWarResultsText;
    Engine::Ref<Engine::Text> membersRowTitleText, pendingRowTitleText;
    // A member's
    Engine::Ref<Engine::Button> clanEditButton, clanLeaveButton;
    // A visitor's
    Engine::Ref<Engine::Button> clanVisitorJoinButton, clanVisitorCancelJoinButton;
    /// Why he can't join.
    Engine::Ref<Engine::Text> clanVisitorJoinLockedText;
    Engine::Ref<Engine::Button> clanReportButton;
    Engine::Ref<ClanMemberItemView> clanMemberItemPrefab;
    Engine::Ref<Engine::RectTransform> membersGroupTransform, pendingGroupTransform;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override;
};

/// The page of a clan: who it is, who belongs to it, and the way in or out. Leaders let applicants in here, and decide
/// about members.
class ClanViewController final : public TopBarViewControllerImplementation<ClanView> {
public:
    /// None for the player's own, which it then follows.
    ClanViewController(const ScreenServices& services, std::optional<MetagameClan> foreignClan)
        : TopBarViewControllerImplementation(services, "clanInfo"), foreignClan(std::move(foreignClan)) {}

private:
    void Present() override;
    void HandleBackClick() override;
    void SetupTabs();
    void OpenTab(const Tab& tab);
    void ShowStatistics();
    const MetagameClan& Clan() const { return foreignClan ? *foreignClan : caches.clan->PlayerClan(); }
    void ShowClan();
    void ShowMembers();
    void ShowButtons();
    int MemberCount() const;
    bool IsFull() const;
    using Rows = Utils::UIObjectPool<ClanMemberItemView>;
    Rows MakeRows(Engine::RectTransform& parent);
    /// For members and for applicants, who are described alike.
    template <class Player>
    void ShowPlayer(ClanMemberItemView& row, const Player& player);
    /// None on foreign pages, and while the server hasn't named him yet.
    const MetagameClanMember* OwnMember() const;
    void HandleProfile(const std::string& playerId);
    void ShowMemberOptions(const MetagameClanMember& member);
    void AskToKick(const std::string& playerId);
    void HandleAccept(ClanMemberItemView& row);
    /// In place of this page, as the player has become a member.
    void ShowOwnClan();
    void HandleJoinClan();
    void HandleCancelJoinClan();
    void HandleLeaveClan();

    std::optional<MetagameClan> foreignClan;
    std::optional<Rows> members, applicants;
    bool hasSearched = false;
    bool waiting = false, entered = false;
};

/// A popup that says no more than that it failed.
void ShowClanError(ViewController& screen);

/// Opens the page of a clan on top of the screen; it is fetched if it isn't the player's own. What comes after, also
/// after a failure, is for screens that wait.
void OpenClan(
    ViewController& screen, const ScreenServices& services, const std::string& clanId,
    std::function<void()> opened = [] {});
/// The player's own, or the way into one. False without a server.
bool OpenClan(ViewController& screen, const ScreenServices& services);

}  // namespace Stratolance
