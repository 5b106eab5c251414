#pragma once

#include <set>

#include "metagame/inbox/MetagameInboxCache.h"
#include "screens/account/AttachableNewsView.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

/// A message, with its gift and its links. One that is done with is pale.
class InboxEntryView final : public Engine::Component {
public:
    static constexpr float Transparent = 0.25f, Opaque = 1;

    /// With the message's id.
    Engine::Event<const std::string&> OnClick;

    /// lastSeen: when the player read their messages before. isClaiming: the server hasn't answered the claim yet.
    void Setup(const MetagameInbox& inbox, Engine::DateTime lastSeen, const std::string& playerId, bool isClaiming);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { click = {}; }

private:
    void ShowLinks(const MetagameInbox& inbox, const std::string& playerId);

    std::string inboxId;
    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Ref<Engine::Text> titleText, createdAtText, messageText, rewardsText;
    Engine::Ref<Engine::Entity> linksContainer;
    std::vector<Engine::Ref<Engine::Button>> linkButtons;
    Engine::Ref<Engine::Button> claimButton;
    Engine::Subscription click;
    Engine::Subscriptions links;
};

class InboxView final : public TopBarView {
public:
    static constexpr const char *NewsTab = "NewsTab", *InboxTab = "InboxTab";

    Engine::Ref<Tab> newsTab, inboxTab;
    Engine::Ref<AttachableNewsView> news;
    Engine::Event<const std::string&> OnInboxClaimClick;
    /// Where players meet outside the game, by the names of the networks.
    Engine::Ref<Engine::Entity> communityPanel;
    Engine::Ref<Engine::Button> facebookButton, instagramButton, twitterButton, redditButton, youtubeButton,
        discordButton;

    /// claims: ids of the messages whose claim the server hasn't answered yet.
    void SetupInbox(const std::vector<MetagameInbox>& messages, Engine::DateTime lastSeen, const std::string& playerId,
                    const std::set<std::string>& claims);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> newsPanel, inboxPanel;
    Engine::Ref<Engine::Text> inboxEmpty;
    Engine::Ref<Engine::RectTransform> inboxScroller;
    Engine::Ref<InboxEntryView> inboxEntryPrefab;
    std::vector<Engine::Ref<InboxEntryView>> entries;
    Engine::Subscriptions clicks;
};

/// What the game's makers write to everybody and to the player, and the ways to the community.
class InboxViewController final : public TopBarViewControllerImplementation<InboxView> {
public:
    explicit InboxViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "news") {}

    /// Before it is presented.
    void SetInitialTab(const std::string& tabId) { initialTab = tabId; }

private:
    void Present() override;
    void HandleBackClick() override;
    void RefreshInbox();
    void HandleInboxRewardsClaim(const std::string& inboxId);
    void ShowCommunity();
    void ShowNews();
    void HandleTabSelection(const std::string& tabId);

    std::string initialTab = InboxView::NewsTab;
    bool hasSeenInbox = false;
    /// Ids of the messages that the player has claimed here and that the server hasn't answered yet.
    std::set<std::string> claims;
    /// Before this visit.
    Engine::DateTime lastSeen;
};

}  // namespace Stratolance
