/*
 * Shows news and inbox messages on two tabs, together with links to the game's communities. The
 * controller connects the tabs, the news page and the inbox cache in Present, and RefreshInbox
 * redraws the message rows from the cache. A click on a row travels by message id through
 * InboxView to HandleInboxRewardsClaim, which sends the claim and keeps the id in claims until the
 * reply arrives. The set claims and the time lastSeen therefore decide, along with the message
 * itself, how a row looks.
 */
#include "screens/account/InboxViewController.h"

#include "analytics/AnalyticsManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "core/utilities/FormatUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/social/CommunityData.h"
#include "engine/base/Humanizer.h"
#include "engine/device/Device.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "metagame/inbox/MetagameInboxRequestor.h"
#include "metagame/news/MailboxWrapper.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/account/BanishmentUtils.h"
#include "screens/rewards/RewardsSummaryViewController.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<InboxEntryView, InboxView> registered;

// InboxEntryView

void InboxEntryView::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvasGroup)("titleText", titleText)("createdAtText", createdAtText);
    fields("messageText", messageText)("rewardsText", rewardsText)("linksContainer", linksContainer);
    fields("linkButtons", linkButtons)("claimButton", claimButton);
}

void InboxEntryView::OnCreate() {
    // Passes a copy of the id, because the click leads to RefreshInbox, which sets up this row
    // again and may change inboxId while handlers still use the reference.
    claimButton->OnClick.Add([this] { OnClick(std::string(inboxId)); });
}

void InboxEntryView::Setup(const MetagameInbox& inbox, Engine::DateTime lastSeen, const std::string& playerId,
                           bool isClaiming) {
    // Rows are reused by position, so a row can switch to another message. LetSettle is called
    // only then, not when the same message is refreshed.
    if (std::exchange(inboxId, inbox.inboxId) != inbox.inboxId) Engine::InterfaceInput::Current().LetSettle(Owner());
    // A claimable message stays open until it is claimed, however old it is. Others are done once
    // seen: with lastSeen at 10:00, a message from 10:00 is done and one from 10:01 isn't.
    const bool done = inbox.IsClaimed() || (!inbox.IsClaimable() && lastSeen >= inbox.createdAt);
    canvasGroup->SetAlpha(done ? Transparent : Opaque);
    claimButton->Owner().SetActive(!done);
    // While a claim is running, the button stays visible but can't be pressed.
    claimButton->SetInteractable(!isClaiming);
    claimButton->SetCaption(LocalizationManager::GetLocalizedString(inbox.IsClaimable() ? "claim" : "ok"));
    titleText->SetText(LocalizationManager::GetLocalizedString(inbox.title));
    createdAtText->SetText(
        Engine::HumanizeSince(inbox.createdAt, AppDateTime::UtcNow(), FormatUtils::LocalCultureInfo()));
    const std::string* reason = inbox.metadata.Find("reason");
    // The reason goes through the same conversion as on the ban screen and is passed as an
    // argument for the localized message.
    messageText->SetText(LocalizationManager::GetLocalizedString(
        inbox.message, BanishmentUtils::ConvertSpectrumAbuseTypeToLegibleAbuseType(reason ? *reason : "")));
    rewardsText->Owner().SetActive(inbox.HasRewards());
    if (inbox.HasRewards()) rewardsText->SetText(FormatUtils::ParseRewardsString(inbox.rewards));
    ShowLinks(inbox, playerId);
}

void InboxEntryView::ShowLinks(const MetagameInbox& inbox, const std::string& playerId) {
    // Drops the handlers of the row's previous message; otherwise a reused button would open the
    // old address as well.
    links.Clear();
    linksContainer->SetActive(inbox.HasLink());
    for (size_t i = 0; i < linkButtons.size(); ++i) {
        // The keys count from 1, so the first button, with index 0, reads link 1. Links beyond the
        // number of buttons aren't shown.
        const std::string* url = inbox.metadata.Find(Engine::Format(MetagameInbox::LinkUrlTemplate, i + 1));
        const std::string* title = inbox.metadata.Find(Engine::Format(MetagameInbox::LinkTitleTemplate, i + 1));
        linkButtons[i]->Owner().SetActive(url && title);
        // A link needs both an address and a title. A gap doesn't end the loop, so link 3 can
        // appear without link 2.
        if (!url || !title) continue;
        linkButtons[i]->SetCaption(CapitalText(*title));
        const std::string language = Engine::ToLower(LocalizationManager::Instance()->SelectedLanguage());
        // The finished address is stored in the handler, which therefore doesn't depend on the
        // message staying in the cache.
        links += linkButtons[i]->OnClick.Subscribe([address = FormatUtils::ParseLink(*url, playerId, language)] {
            Engine::Device::Current().OpenUrl(address);
        });
    }
}

// InboxView

void InboxView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("newsTab", newsTab)("inboxTab", inboxTab)("newsPanel", newsPanel)("inboxPanel", inboxPanel);
    fields("news", news);
    fields("inboxEmpty", inboxEmpty)("inboxScroller", inboxScroller)("inboxEntryPrefab", inboxEntryPrefab);
    fields("communityPanel", communityPanel)("facebookButton", facebookButton)("instagramButton", instagramButton);
    fields("twitterButton", twitterButton)("redditButton", redditButton)("youtubeButton", youtubeButton);
    fields("discordButton", discordButton);
}

void InboxView::SetupInbox(const std::vector<MetagameInbox>& messages, Engine::DateTime lastSeen,
                           const std::string& playerId, const std::set<std::string>& claims) {
    inboxEmpty->Owner().SetActive(messages.empty());
    // Matches the number of rows to the messages and reuses the rest: with 5 rows and 3 messages
    // the last two rows are destroyed, with 2 rows and 3 messages one is added.
    for (; entries.size() > messages.size(); entries.pop_back()) entries.back()->Owner().DestroyNow();
    while (entries.size() < messages.size()) {
        entries.push_back(&AddRow(*inboxEntryPrefab, inboxScroller->Owner()));
        // Subscribed only when the row is created, so a reused row doesn't report one click
        // several times.
        clicks += entries.back()->OnClick.Subscribe([this](const std::string& id) { OnInboxClaimClick(id); });
    }
    for (size_t i = 0; i < messages.size(); ++i) {
        entries[i]->Setup(messages[i], lastSeen, playerId, claims.contains(messages[i].inboxId));
    }
}

// InboxViewController

void InboxViewController::Present() {
    TopBarViewControllerImplementation::Present();
    // Read once for the whole visit, so messages that were new on opening still look new when the
    // list is refreshed.
    lastSeen = Engine::DateTime::FromUnixSeconds(EnvPlayerPrefs::InboxLastDateSeen);
    ShowNews();
    TabView& tabs = *view->Owner().GetInChildren<TabView>(true);
    // Subscribed before ChangeTab below, so that an event raised by the initial selection isn't
    // missed. The handler sets the title and hasSeenInbox.
    subscriptions += tabs.OnTabChanged.Subscribe([this](const std::string& tabId) { HandleTabSelection(tabId); });
    tabs.ChangeTab(initialTab == InboxView::InboxTab ? *view->inboxTab : *view->newsTab);
    subscriptions += view->OnInboxClaimClick.Subscribe([this](const std::string& id) { HandleInboxRewardsClaim(id); });
    // The argument is ignored, because RefreshInbox reads the messages from the cache again.
    subscriptions += caches.inbox->AddCacheObserverCallback([this](const auto&) { RefreshInbox(); });
    ShowCommunity();
}

void InboxViewController::RefreshInbox() {
    view->SetupInbox(caches.inbox->InboxMessages(), lastSeen, caches.player->PlayerId(), claims);
}

void InboxViewController::HandleTabSelection(const std::string& tabId) {
    const bool isInbox = tabId == InboxView::InboxTab;
    // Stays true after a switch back to the news, because HandleBackClick needs to know whether
    // the inbox was shown at any time.
    hasSeenInbox |= isInbox;
    ChangeViewTitle(isInbox ? "inbox" : "news");
}

void InboxViewController::ShowNews() {
    view->news->SetMailbox(newsMailbox);
    subscriptions += view->news->OnPageLoadFinished.Subscribe([this](bool loaded) {
        // News stays unread if the page fails to load. The mailbox can be used without a check,
        // because the view opens no page without one.
        if (loaded) newsMailbox->ReadAll();
    });
    subscriptions += view->news->OnOpenNews.Subscribe([this](const std::string& path) {
        AnalyticsManager::MailboxMessageClicked(path);
        // The article opens in the same web view, which is why the back button can return to the
        // list.
        view->news->Load(path);
    });
}

void InboxViewController::HandleBackClick() {
    // The check for visibility matters on the inbox tab, where going back must leave the screen
    // and not move through a hidden page.
    if (view->news->Owner().ActiveInHierarchy() && view->news->Back()) return;  // from an article back to the list
    // The time is stored only on leaving, and only if the inbox was shown, so messages stay new
    // for a player who just read the news.
    if (hasSeenInbox) caches.inbox->SetLastTimeSeen();
    TopBarViewControllerImplementation::HandleBackClick();
}

void InboxViewController::HandleTopBar(const std::string& button) {
    // The community button is ignored here, as the screen shows the community links itself.
    if (button != "community") TopBarViewControllerImplementation::HandleTopBar(button);
}

void InboxViewController::HandleInboxRewardsClaim(const std::string& inboxId) {
    const MetagameInbox* inbox = caches.inbox->GetById(inboxId);
    // The insertion comes last, so an id enters claims only if its claim is really sent. It fails
    // if the id is already there, which ignores a second click while the first claim is running.
    if (!inbox || inbox->IsClaimed() || !claims.insert(inboxId).second) return;
    FeedbackManager::PlayConfirmButton();
    // Redraws the rows with the new entry in claims, which disables the button of this message.
    RefreshInbox();
    // The rewards are copied now, because the cached message may have been replaced by the time
    // the reply arrives.
    const auto claimed = [this, inboxId, rewards = inbox->rewards] {
        claims.erase(inboxId);
        // Messages without rewards are confirmed through the same request, and there is nothing to
        // show for them.
        if (rewards.IsEmpty()) return;
        auto summary = factory.CreateRewardsSummaryViewController(true);
        summary->SetRewards(rewards);
        PresentWhenFree(std::move(summary));
    };
    const auto failed = [this, inboxId](const auto&) {
        // The id must be removed before the refresh, so that the button can be pressed again and
        // the player can retry.
        claims.erase(inboxId);
        RefreshInbox();
        PresentWhenFree(factory.CreateNoticePopup(
            {CapitalText("serverErrorTitle"), LocalizationManager::GetLocalizedString("inboxClaimErrorMessage")}));
    };
    // Both callbacks use this controller, and the reply may arrive after the screen is gone, hence
    // WhileAlive.
    requestors->inbox->Claim(inboxId, WhileAlive(claimed), WhileAlive(failed));
}

void InboxViewController::ShowCommunity() {
    const CommunityData& community = configs.Community();
    const struct {
        Engine::Button& button;
        const char* name;
        const std::string& address;
    } networks[] = {{*view->facebookButton, "Facebook", community.FacebookURL()},
                    {*view->instagramButton, "Instagram", community.InstagramURL()},
                    {*view->twitterButton, "Twitter", community.TwitterURL()},
                    {*view->redditButton, "Reddit", community.RedditURL()},
                    {*view->youtubeButton, "Youtube", community.YoutubeURL()},
                    {*view->discordButton, "Discord", community.DiscordURL()}};
    bool any = false;
    for (auto& network : networks) {
        network.button.Owner().SetActive(!network.address.empty());
        any = any || !network.address.empty();
        // The name and address are copied, because the array ends with this method while the
        // handlers live on.
        subscriptions += network.button.OnClick.Subscribe([name = network.name, address = network.address] {
            AnalyticsManager::SocialMediaAccess(name);
            Engine::Device::Current().OpenUrl(address);
        });
    }
    // The panel disappears if no network has an address. If only Discord has one, the panel shows
    // that single button.
    view->communityPanel->SetActive(any);
}

}  // namespace Stratolance
