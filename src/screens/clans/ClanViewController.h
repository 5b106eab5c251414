#pragma once

#include "libs/pools/UIObjectPool.h"
#include "metagame/clans/MetagameClanCache.h"
#include "screens/clans/ClanSearchTab.h"
#include "screens/clans/ClanWarsTab.h"
#include "ui/framework/tabs/Tab.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

/// A row that shows a member of a clan, or a player who has applied to join.
class ClanMemberItemView final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> profileButton, acceptButton, rejectButton;
    Engine::Ref<PlayerNameView> playerView;
    Engine::Ref<Engine::Text> roleText, scoreText;
    /// Marks the local player's own row.
    Engine::Ref<Engine::Image> highlight;
    std::string playerId;

    void Describe(Engine::Fields& fields) override;
};

class ClanView final : public TopBarView {
public:
    // Visible only on the page of the player's own clan
    Engine::Ref<Tab> infoTab, searchTab, warsTab;
    Engine::Ref<Engine::Entity> clanInfo;
    Engine::Ref<ClanSearchTab> clanSearch;
    Engine::Ref<ClanWarsTab> clanWars;
    Engine::Ref<ClanWarBanner> banner;

    Engine::Ref<ClanBadgeView> clanBadge;
    Engine::Ref<Engine::Text> clanNameText, clanDescriptionText;
    Engine::Ref<Engine::Text> statActiveSinceText, statClanTypeText, statLanguageText, statHonorText, statLeagueText;
    /// Results of the last wars, as icons.
    Engine::Ref<Engine::Text> statWarResultsText;
    Engine::Ref<Engine::Text> membersRowTitleText, pendingRowTitleText;
    // For members of the clan
    Engine::Ref<Engine::Button> clanEditButton, clanLeaveButton;
    // For visitors
    Engine::Ref<Engine::Button> clanVisitorJoinButton, clanVisitorCancelJoinButton;
    /// Says why the player can't join.
    Engine::Ref<Engine::Text> clanVisitorJoinLockedText;
    Engine::Ref<Engine::Button> clanReportButton;
    Engine::Ref<ClanMemberItemView> clanMemberItemPrefab;
    Engine::Ref<Engine::RectTransform> membersGroupTransform, pendingGroupTransform;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override;
};

/// The page of a clan, with its description and members. Visitors can join here; leaders can accept applicants and
/// manage members.
class ClanViewController final : public TopBarViewControllerImplementation<ClanView> {
public:
    /// Without a foreignClan, the page shows the player's own clan and is updated when the clan changes.
    ClanViewController(const ScreenServices& services, std::optional<MetagameClan> foreignClan)
        : TopBarViewControllerImplementation(services, "clanInfo"), foreignClan(std::move(foreignClan)) {
        if (!this->foreignClan) SetViewName("PlayerClanView");
    }

    /// Returns the clan as the page shows it now.
    const MetagameClan& Clan() const { return foreignClan ? *foreignClan : caches.clan->PlayerClan(); }

private:
    void Present() override;
    void HandleBackClick() override;
    void SetupTabs();
    void OpenTab(const Tab& tab);
    void ShowStatistics();
    void ShowClan();
    void ShowMembers();
    void ShowButtons();
    int MemberCount() const;
    bool IsFull() const;
    using Rows = Utils::UIObjectPool<ClanMemberItemView>;
    Rows MakeRows(Engine::RectTransform& parent);
    /// Fills a row with what members and applicants have in common. Player is MetagameClanMember or
    /// MetagameClanMemberApplication.
    template <class Player>
    void ShowPlayer(ClanMemberItemView& row, const Player& player);
    /// Returns the local player's membership. Null on pages of other clans, and until the server has sent the members.
    const MetagameClanMember* OwnMember() const;
    void HandleProfile(const std::string& playerId);
    void ShowMemberOptions(const MetagameClanMember& member);
    void AskToKick(const std::string& playerId);
    void HandleAccept(ClanMemberItemView& row);
    void HandleJoinClan();
    /// Tells the player that they couldn't join the clan.
    void FailToJoin();
    void HandleCancelJoinClan();
    void HandleLeaveClan();

    std::optional<MetagameClan> foreignClan;
    std::optional<Rows> members, applicants;
    bool hasSearched = false, waiting = false;
};

/// Shows a popup with a general error message, as soon as the screen presents no other view.
void ShowClanError(ViewController& screen);

/// Opens the page of a clan on top of the screen. Loads the clan first, unless it is the player's own. `opened` is
/// called when loading has ended, even if it failed. It isn't called if the screen has closed in the meantime. `closed`
/// is called with the clan, and the player's application to it, when the player has left the page of another clan.
void OpenClan(
    ViewController& screen, const ScreenServices& services, const std::string& clanId,
    std::function<void()> opened = [] {}, std::function<void(const MetagameClan&)> closed = [](const auto&) {});
/// Opens the page of the player's clan, or the screen for joining and creating clans if they have none.
void OpenClan(ViewController& screen, const ScreenServices& services);

}  // namespace Stratolance
