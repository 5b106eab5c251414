#pragma once

#include <set>

#include "metagame/inbox/MetagameInboxCache.h"
#include "screens/account/AttachableNewsView.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

/// One message of the inbox, with its gift and its links. Messages that were read or claimed are faded.
class InboxEntryView final : public Engine::Component {
public:
    static constexpr float Transparent = 0.25f, Opaque = 1;

    /// Raised with the message's id.
    Engine::Event<const std::string&> OnClick;

    /// lastSeen is when the player last opened the inbox. isClaiming is true while the server hasn't answered the
    /// claim.
    void Setup(const MetagameInbox& inbox, Engine::DateTime lastSeen, const std::string& playerId, bool isClaiming);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void ShowLinks(const MetagameInbox& inbox, const std::string& playerId);

    std::string inboxId;
    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Ref<Engine::Text> titleText, createdAtText, messageText, rewardsText;
    Engine::Ref<Engine::Entity> linksContainer;
    std::vector<Engine::Ref<Engine::Button>> linkButtons;
    Engine::Ref<Engine::Button> claimButton;
    Engine::Subscriptions links;
};

class InboxView final : public TopBarView {
public:
    static constexpr const char *NewsTab = "NewsTab", *InboxTab = "InboxTab";

    Engine::Ref<Tab> newsTab, inboxTab;
    Engine::Ref<AttachableNewsView> news;
    Engine::Event<const std::string&> OnInboxClaimClick;
    /// Links to the game's community on social networks.
    Engine::Ref<Engine::Entity> communityPanel;
    Engine::Ref<Engine::Button> facebookButton, instagramButton, twitterButton, redditButton, youtubeButton,
        discordButton;

    /// claims holds the ids of messages whose claim the server hasn't answered yet.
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

/// Shows the studio's news, the messages to the player, and links to the game's community.
class InboxViewController final : public TopBarViewControllerImplementation<InboxView> {
public:
    explicit InboxViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "news") {}

    /// Call this before presenting the screen.
    void SetInitialTab(const std::string& tabId) { initialTab = tabId; }

private:
    void Present() override;
    void HandleBackClick() override;
    void HandleTopBar(const std::string& button) override;
    void RefreshInbox();
    void HandleInboxRewardsClaim(const std::string& inboxId);
    void ShowCommunity();
    void ShowNews();
    void HandleTabSelection(const std::string& tabId);

    std::string initialTab = InboxView::NewsTab;
    bool hasSeenInbox = false;
    /// Ids of the messages that the player has claimed but the server hasn't confirmed yet.
    std::set<std::string> claims;
    /// When the player last opened the inbox before this visit.
    Engine::DateTime lastSeen;
};

}  // namespace Stratolance
