/*
 * Connects the chat client to the chat panel and supplies the rows of its list. SetupPanels
 * decides what the whole panel shows. If the chat is usable, it selects the client's topic in the
 * view, whose event leads to HandleTopic for the room's state and on to RefreshRoom for its
 * messages. The client owns the current topic and the draft, while the controller keeps a copy of
 * the room's messages for the list to index. Present wires the events once and leaves the view
 * hidden, after which Show and CloseChatView open and close it repeatedly.
 */
#include "screens/chat/ChatViewController.h"

#include "analytics/AnalyticsManager.h"
#include "core/IAppDelegate.h"
#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/input/ControllerInputManager.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "core/utilities/LocalizationUtils.h"
#include "core/utilities/ShareSheetUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/ConstantsData.h"
#include "data/progress/RankData.h"
#include "data/social/ChatData.h"
#include "data/social/ClanData.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/party/MetagamePartyRequestor.h"
#include "metagame/reports/ReportInfo.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/social/clan.pb.h"
#include "screens/clans/ClanViewController.h"
#include "screens/clans/JoinClanViewController.h"
#include "screens/lobby/PartySetupViewController.h"
#include "screens/profile/PlayerProfileViewController.h"
#include "screens/reports/ReportViewController.h"
#include "ui/framework/popups/ButtonOptionPopupViewController.h"

namespace Stratolance {
namespace {

using Dravo::LocalizationManager;

constexpr uint32_t ChatOpened = AudioEvents::ChatOpen, ChatClosed = AudioEvents::ChatClose;

/// Text and icon of an item of news. Both are empty for messages that aren't news.
struct ChatNewsText {
    std::string icon, text;
};

// Used both to measure a row and to fill it, so that the height fits the text that is displayed.
// Actor and target are optional, and a missing one yields an empty name.
ChatNewsText DescribeNews(const ChatMessage& message, const RankData& ranks) {
    using enum ChatMessageType;
    constexpr const char *In = "icon-plus", *Out = "icon-minus", *Up = "icon-arrow-up", *Down = "icon-arrow-down";
    const auto nameOf = [](const std::optional<ChatMessage::UserInfo>& player) {
        return player ? Engine::WithoutTags(player->name) : std::string();
    };
    const auto text = [](const char* key, const auto&... arguments) {
        return LocalizationManager::GetLocalizedString(key, arguments...);
    };
    // The keys are built from data in the message, so one may be unknown. It then gives an empty
    // text instead of a lookup for a key that doesn't exist.
    const auto textOf = [](const std::string& key) {
        return LocalizationManager::ContainsKey(key) ? LocalizationManager::GetLocalizedString(key) : std::string();
    };
    const std::string actor = nameOf(message.actor), target = nameOf(message.target);
    const std::string role = message.target ? textOf(message.target->roleKey.value_or("")) : "";
    // A message of "gold" would look up "goldLeague". This runs for messages of all types, and
    // where no such key exists the result is empty and goes unused.
    const std::string league = textOf(message.message.value_or("") + "League");
    switch (message.type) {
        case ClanMemberJoined:
            return {In, text("chatMessagePlayerJoinedClan", actor)};
        case ClanMemberLeft:
            return {Out, text("chatMessagePlayerLeftClan", actor)};
        case ClanMemberKicked:
            // The target is the player who was removed and the actor the one who did it, so the
            // order differs from the news with a single name.
            return {Out, text("chatMessagePlayerKickedClan", target, actor)};
        case ClanMemberApproved:
            return {In, text("chatMessagePlayerApprovedClan", target, actor)};
        case ClanMemberPromoted:
            return {Up, text("chatMessagePlayerPromotedClan", target, role, actor)};
        case ClanMemberDemoted:
            return {Down, text("chatMessagePlayerDemotedClan", target, role, actor)};
        case ClanPromoted:
            return {Up, text("chatMessageClanPromoted", league)};
        case ClanDemoted:
            return {Down, text("chatMessageClanDemoted", league)};
        case PlayerRankedUp: {
            const Rank* rank = message.actor ? ranks.GetByXp(message.actor->xp) : nullptr;
            // Falls back to the bare name when the actor is missing or no rank matches their
            // experience.
            if (!rank) return {Up, actor};
            return {rank->Sprite(), text("chatMessagePlayerRankUp", actor, rank->FullName())};
        }
        case PartyMemberJoined:
            return {In, text("chatMessagePlayerJoinedParty", actor)};
        case PartyMemberLeft:
            return {Out, text("chatMessagePlayerLeftParty", actor)};
        case PartyMemberKicked:
            return {Out, text("chatMessagePlayerKickedParty", target, actor)};
        case Redacted:
            return {"icon-warning", message.GetRedactedMessageWithSuffix()};
        default:
            return {};
    }
}

/// Stores that the player has seen all messages up to now. Later ones count as unread after the next connection.
void StoreLastSeenTime() {
    EnvPlayerPrefs::LastSeenChatMessageTimestamp = AppDateTime::UtcNow().ToUnixSeconds();
}

}  // namespace

ChatViewController::ChatViewController(const ScreenServices& services, IAppDelegate& app)
    : ScreenServices(services), chat(*services.chat), app(app) {
    // Show and CloseChatView send their own sounds.
    UseAutomaticSounds = false;
}

void ChatViewController::Present() {
    view->messageList->SetSource(this);
    view->Owner().SetActive(false);
    // Takes the draft out of the client, leaving it empty there. Dismiss puts the text back, so an
    // unfinished message survives this controller.
    view->inputField->SetText(std::exchange(chat.draft, {}));
    subscriptions += view->OnTopicChanged.Subscribe([this](ChatTopic topic) { HandleTopic(topic); });
    subscriptions += view->OnTabPressed.Subscribe([this] { BeginToWrite(); });
    subscriptions += ViewControllerDismissed.Subscribe([this](ViewController&) { CatchUp(); });
    subscriptions += view->OnSubmit.Subscribe([this](const std::string& text) { Submit(text); });
    subscriptions += view->OnClose.Subscribe([this] { CloseChatView(); });
    subscriptions += view->reconnectButton->OnClick.Subscribe([this] { app.RestartGame(); });
    subscriptions += view->joinClanButton->OnClick.Subscribe([this] { JoinClan(); });
    subscriptions += view->disclaimerButton->OnClick.Subscribe([this] {
        FeedbackManager::PlayConfirmButton();
        // Must be stored before SetupPanels, which reads it and would otherwise show the
        // disclaimer again.
        EnvPlayerPrefs::ChatDisclaimerSeen = true;
        SetupPanels();
        JumpToNewest();
        BeginToWrite();
    });
    // Hides a button that has no address. The click handler holds its own copy of the address,
    // because it runs long after this function has returned.
    const auto leadsTo = [this](Engine::Button& button, const std::string& address) {
        button.Owner().SetActive(!address.empty());
        subscriptions += button.OnClick.Subscribe([address] {
            FeedbackManager::PlayGeneralButton();
            Engine::Device::Current().OpenUrl(address);
        });
    };
    leadsTo(*view->appealsPortalButton, configs.Constants().AppealsPortal());
    leadsTo(*view->codeOfConductButton, configs.Constants().FairPlay());
    ChatPartyWidget& party = *view->partyWidget;
    subscriptions += party.InviteButton().OnClick.Subscribe([this] { InviteToParty(); });
    subscriptions +=
        party.OnShareButtonClicked.Subscribe([this] { ShareSheetUtils::ShareParty(caches.party->PartyId()); });

    subscriptions += chat.ChatConnected.Subscribe([this] {
        SetupPanels();
        // The connection can come up at any time, so the focus is taken only if the chat is open
        // and no other screen covers it.
        if (view->Owner().ActiveInHierarchy() && !IsPresentingViewController()) BeginToWrite();
    });
    subscriptions += chat.ChatDisconnected.Subscribe([this] {
        // An open chat has shown everything received up to this moment. If it is closed, the older
        // time is kept, so that messages the player hasn't seen still count as unread.
        if (view->Owner().ActiveInHierarchy()) StoreLastSeenTime();
        SetupPanels();
    });
    subscriptions += chat.UpdatedChatMessageList.Subscribe([this](ChatTopic topic) { RefreshRoom(topic); });
    subscriptions += chat.AddMessage.Subscribe([this](ChatTopic topic, const ChatMessage&) {
        // A closed chat neither marks messages as read nor rebuilds its list. Show loads the room
        // again when it opens.
        if (!view->Owner().ActiveInHierarchy()) return;
        // Only the room on display counts as read. RefreshRoom ignores the other rooms by itself.
        if (topic == chat.Topic()) chat.MarkMessagesAsRead(topic);
        RefreshRoom(topic);
    });
    subscriptions += caches.party->AddCacheObserverCallback([this](auto&) { HandleParty(); });
    // A change of the player can bring a ban or the rank that unlocks writing, so the whole state
    // is derived again.
    subscriptions += caches.player->AddCacheObserverCallback([this](auto&) { SetupPanels(); });
}

void ChatViewController::Dismiss() {
    chat.draft = view->inputField->GetText();
}

// Availability of the chat

bool ChatViewController::CanWrite() const {
    return caches.player->HasEnoughRank(configs.ChatData().RankIndexToUnlockChat());
}

// The first obstacle wins: a ban hides a lost connection, and a lost connection hides the
// disclaimer. Can be called at any time, since it works everything out from the current state.
void ChatViewController::SetupPanels() {
    using Panel = ChatView::Panel;
    view->inputField->SetCharacterLimit(configs.ChatData().MaxNumberOfCharacters());
    if (caches.player->IsPlayerBannedFromChat()) {
        view->ShowPanel(Panel::Banned);
        const Engine::DateTime until = caches.player->BannedFromChatUntil();
        view->bannedMessageText->SetText(Dravo::LocalizationManager::GetLocalizedString(
            BannedView::IsPermanent(until) ? "chatBannedForGood" : "chatBannedMessage"));
        return view->bannedPanel->Setup(until, caches.player->BannedFromChatAbuseType());
    }
    if (!chat.CanConnect() || !chat.IsConnected()) {
        view->ShowPanel(Panel::Unavailable);
        // Offers to reconnect only if a connection is possible. When the client can't connect at
        // all, the panel appears without the button.
        return view->reconnectButton->Owner().SetActive(chat.CanConnect());
    }
    if (!EnvPlayerPrefs::ChatDisclaimerSeen) return view->ShowPanel(Panel::Disclaimer);
    view->ShowPanel(Panel::Messages);
    // Also needed when the topic is unchanged, because the event it raises is what makes
    // HandleTopic update the room.
    view->SetActiveTopic(chat.Topic());
}

void ChatViewController::HandleTopic(ChatTopic topic) {
    using RoomPanel = ChatView::RoomPanel;
    const bool canWrite = CanWrite(), withoutClan = topic == ChatTopic::Clan && !caches.clan->HasClan();
    RoomPanel panel = RoomPanel::Messages;
    const int clanRank = configs.Clans().JoinClanConfig().minRankIndex;
    // The rank is checked before the membership, so a player below the rank sees what unlocks
    // clans rather than an offer to join one.
    if (topic == ChatTopic::Clan && !caches.player->HasEnoughRank(clanRank)) {
        panel = RoomPanel::ClanLocked;
        if (const Rank* rank = configs.Ranks().GetByIndex(clanRank)) {
            view->minRankToClanChatImage->SetPicture(Engine::Sprite(rank->Sprite()));
            view->minRankToClanChatDisclaimer->SetText(
                LocalizationManager::GetLocalizedString("reachRankToUnlockClans", rank->FullName()));
        }
    } else if (withoutClan) {
        panel = RoomPanel::JoinClan;
    }
    view->ShowRoomPanel(panel);
    view->ShowWriting(canWrite, configs.Ranks().GetByIndex(configs.ChatData().RankIndexToUnlockChat()));
    // Without a clan there is nobody to write to, even for a player whose rank allows writing. The
    // field stays visible but can't be used.
    view->inputField->SetInteractable(!withoutClan);
    view->submitButton->SetInteractable(!withoutClan);
    view->partyWidget->SetCanDisplay(chat.IsConnected() && canWrite && !withoutClan);
    // Has to precede RefreshRoom, which returns early for a topic that isn't the client's current
    // one.
    if (topic != chat.Topic()) chat.ChangeCurrentTopic(topic);
    if (view->Owner().ActiveInHierarchy()) chat.MarkMessagesAsRead(topic);
    // Compares with the topic last displayed here, not with the client's, which HandleParty may
    // already have switched. Going from Global to Clan gives true, and pressing Clan again gives
    // false, so the list keeps its place.
    const bool changed = std::exchange(shownTopic, topic) != topic;
    RefreshRoom(topic, changed);
    // The refresh above may come before the list has its layout, so the jump is repeated a moment
    // later.
    if (changed) JumpToNewest();
}

void ChatViewController::HandleParty() {
    const bool hasParty = caches.party->HasParty();
    view->partyTopicButton->Owner().SetActive(hasParty);
    view->partyWidget->Setup(*caches.party);
    // Only the loss of the party while its room is current needs more work, because that room's
    // tab has just disappeared.
    if (hasParty || chat.Topic() != ChatTopic::Party) return;
    view->inputField->SetText("");  // the draft was meant for the party, not for the room that replaces it
    // Goes through the view, so that the tab, the panels and the messages follow. Without a
    // connection only the client's topic is changed, and the view catches up when SetupPanels next
    // reaches the messages.
    if (chat.IsConnected()) return view->SetActiveTopic(ChatTopic::Global);
    chat.ChangeCurrentTopic(ChatTopic::Global);
}

// Messages of the current room

int ChatViewController::GetNumberOfCells(Engine::RecyclingList&) {
    return int(messages.size());
}

float ChatViewController::GetCellViewSize(Engine::RecyclingList&, int index) {
    const ChatMessage& message = messages[size_t(index)];
    // Measures with the template, since a row for this index may not exist yet.
    return view->chatMessagePrefab->HeightFor(message, DescribeNews(message, configs.Ranks()).text);
}

Engine::RecyclingListCell* ChatViewController::GetCellView(Engine::RecyclingList& list, int index, int) {
    ChatMessageView& row = list.TakeCell(*view->chatMessagePrefab);
    PrepareMessage(row, messages[size_t(index)]);
    return &row;
}

/// Waits a moment, because the list must be laid out first.
void ChatViewController::JumpToNewest() {
    // Reads the topic when the delay is over, so a change of room in the meantime loads the room
    // that is then current.
    Engine::CallLater(*view, 0.1f, [this] { RefreshRoom(chat.Topic(), true); });
}

// Runs when a screen that was opened from here is dismissed. Does nothing if the chat was closed
// in the meantime, as ShowClan does before it opens a clan.
void ChatViewController::CatchUp() {
    if (!view->Owner().ActiveInHierarchy()) return;
    chat.MarkMessagesAsRead(chat.Topic());
    RefreshRoom(chat.Topic());
    // Waits, because an option that was chosen in a popup may open another screen.
    view->StartRoutine(WaitUntilNoViewIsPresented([this] { BeginToWrite(); }));
}

void ChatViewController::PrepareMessage(ChatMessageView& row, const ChatMessage& message) {
    const RankData& ranks = configs.Ranks();
    if (message.type == ChatMessageType::User) {
        const ChatMessage::UserInfo& player = *message.player;
        const Rank* rank = ranks.GetByXp(player.xp);
        // Own messages are recognised by id, not by name. The click action holds a copy of the
        // message, because RefreshRoom replaces the list that the reference points into.
        return row.SetupPlayerMessage(message, player.publicID == caches.player->PlayerId(),
                                      Engine::Sprite(collections.flags.GetByCountryCode(player.countryCode).Sprite()),
                                      rank ? Engine::Sprite(rank->Sprite()) : Engine::Sprite(),
                                      [this, message] { ShowOptions(message); });
    }
    if (message.type == ChatMessageType::PartyInvite) {
        // Fixes the time of sending but reads the clock at every call. With a lifetime of 10
        // minutes, an invitation sent at 12:00:00 is still valid at 12:10:00 and expires right
        // after.
        const auto hasExpired = [this, sent = Engine::DateTime::FromUnixSeconds(message.timestamp)] {
            const auto lifetime = Engine::TimeSpan::FromMinutes(configs.Constants().MinutesToInvalidatePartyInvite());
            return AppDateTime::UtcNow() - sent > lifetime;
        };
        // The row calls this in each frame, so the button turns inactive when the invitation
        // expires or the party state changes while it is on screen. The player also needs a battle
        // or the named onboarding step behind them.
        const auto canJoin = [this, hasExpired, partyId = message.player->partyID] {
            return !hasExpired() && caches.party->FollowsInvitationTo(partyId) &&
                   (caches.player->TotalBattles() > 0 || caches.player->HasCompletedOnboardingStep("SecondBattleStep"));
        };
        // Expiry is tested once here to choose the layout. A row that expires later keeps its
        // inactive button, and shows the time instead only when it is set up again.
        return row.SetupInvitePartyMessage(message, hasExpired(), canJoin,
                                           [this, partyId = message.player->partyID] { JoinParty(partyId); });
    }
    const ChatNewsText news = DescribeNews(message, ranks);
    std::function<void()> onClick;
    const std::string& appeals = configs.Constants().AppealsPortal();
    // News can be pressed only if it is a redacted message and there is a portal to open. In other
    // cases the action stays empty, which makes the row unpressable.
    if (message.type == ChatMessageType::Redacted && !appeals.empty()) {
        onClick = [appeals] { Engine::Device::Current().OpenUrl(appeals); };
    }
    row.SetupSystemMessage(message, Engine::Sprite(news.icon), news.text, std::move(onClick));
}

/// Returns the id of the player's newest message in the list. Empty if there is none.
std::string ChatViewController::LastOwnMessage() const {
    // Searches from the end, where the newest messages are. News without a player is passed over,
    // while the player's own invitations count like their messages.
    const auto own = std::find_if(messages.rbegin(), messages.rend(), [this](const ChatMessage& message) {
        return message.player && message.player->publicID == caches.player->PlayerId();
    });
    return own == messages.rend() ? std::string() : own->id;
}

void ChatViewController::RefreshRoom(ChatTopic topic, bool jump) {
    Engine::RecyclingList& list = *view->messageList;
    // Callers may pass any topic. One that isn't current, or a list that isn't visible, leaves the
    // copied messages as they are.
    if (topic != chat.Topic() || !list.Owner().ActiveInHierarchy()) return;
    // This and the last own message must be read before the copy is replaced. With 20 messages
    // before, the list follows new ones if row 19 was visible, and stays put if the player had
    // scrolled up to row 18 or higher.
    const int before = int(messages.size());
    const std::string ownBefore = LastOwnMessage();
    messages = chat.GetMessages(topic);
    const int count = int(messages.size());
    const std::string own = LastOwnMessage();
    // If the newest own id goes from "a" to "b", the player has just written and wants to see it,
    // wherever the list was. A scroll already under way counts too, or a second message arriving
    // during it would stop the list short of the end.
    const bool hasWritten = !own.empty() && own != ownBefore, isOnItsWay = list.IsTweening();
    // The list doesn't scroll to a new message while the player reads older ones.
    const bool follows = hasWritten || isOnItsWay || (list.LastVisible() >= before - 1 && !list.IsScrolling());
    view->emptyRoomText->Owner().SetActive(count == 0);
    // A jump or the first filling has no position worth keeping, so the list is rebuilt without an
    // animation.
    if (jump || before == 0) return list.Reload(1);
    list.ReloadInPlace();
    // An empty room would give the index -1.
    if (follows && count > 0) list.JumpTo(count - 1, 1, 1, true, Engine::Ease::InCubic, 0.25f);
}

// Actions of the player

void ChatViewController::Submit(const std::string& text) {
    // Blank input is cleared and not sent. Trimming serves only this test: other text goes out as
    // it was typed.
    if (Engine::Trim(text).empty()) {
        view->inputField->SetText("");
        return BeginToWrite();
    }
    FeedbackManager::PlayConfirmButton();
    // Blocks further submissions until the client answers. The view checks the same state for text
    // submitted from the keyboard.
    view->submitButton->SetInteractable(false);
    // Ends both outcomes. After a failure it runs alone, so the text stays in the field for
    // another try, and after a success it follows the clearing of the field.
    const auto goOn = [this] {
        if (view->IsActiveAndEnabled()) view->inputField->Focus();  // ready for the next message, or another try
        view->submitButton->SetInteractable(true);
    };
    const auto sent = [this, goOn] {
        view->inputField->SetText("");
        goOn();
    };
    chat.SendMessage(text, chat.Topic(), ChatMessageType::User, sent, goOn);
}

void ChatViewController::InviteToParty() {
    if (!caches.party->HasParty()) return;
    FeedbackManager::PlayConfirmButton();
    // The text is empty because the row of an invitation is built from the sender's name and party
    // id. The cooldown begins in the callback for success, so a failed attempt can be repeated at
    // once.
    chat.SendMessage("", chat.Topic(), ChatMessageType::PartyInvite, [this] {
        const Engine::DateTime end =
            AppDateTime::UtcNow().AddSeconds(configs.Constants().CooldownToBroadcastPartyInviteInSeconds());
        // Stored in seconds, so that Show can restore the deadline later. With a cooldown of 60
        // seconds, an invitation sent at 12:00:00 blocks the button until 12:01:00.
        EnvPlayerPrefs::PartyBroadcastCooldown = end.ToUnixSeconds();
        view->partyWidget->InviteButton().SetCooldownDeadline(end);
        if (view->IsActiveAndEnabled() && !IsPresentingViewController()) BeginToWrite();
    });
}

void ChatViewController::JoinParty(const std::string& partyId) {
    // Tests again at the click, because the party may have changed since the row last ran its
    // check.
    if (!caches.party->FollowsInvitationTo(partyId)) return;
    FeedbackManager::PlayConfirmButton();
    // The answer can arrive after this controller is gone. The popup needs the controller, so it
    // is guarded, and the failure handler captures the party cache directly instead of going
    // through it.
    const std::function<void()> showError =
        WhileAlive([this] { PresentViewController(factory.CreateJoinPartyErrorPopup()); });
    const auto failed = [partyId, showError, &party = *caches.party](const MetagameError&) {
        AnalyticsManager::PartyJoinError(partyId, "chat");
        // If two players accept each other's invitations, one request fails, but both are in the same party.
        if (party.PartySize() > 1) return;
        showError();
    };
    requestors->party->JoinParty(partyId, [partyId] { AnalyticsManager::PartyJoin(partyId, "chat"); }, failed);
}

void ChatViewController::ShowOptions(const ChatMessage& message) {
    const ChatMessage::UserInfo& player = *message.player;
    ButtonOptionPopupData data{.popupTitle = Engine::WithoutTags(player.name)};
    std::vector<std::function<void()>> actions;
    // Adds title and action together, which keeps both lists in step. The index chosen in the
    // popup is later used to pick the action.
    const auto offer = [&](std::string title, std::function<void()> action) {
        data.optionTitles.push_back(std::move(title));
        actions.push_back(std::move(action));
    };
    offer(LocalizationManager::GetLocalizedString("checkPlayerProfile"),
          [this, id = player.publicID] { PresentViewController(factory.CreatePlayerProfileViewController(id)); });
    if (!player.clanId.empty()) {
        offer(LocalizationManager::GetLocalizedString("checkPlayerSquad",
                                                      ClanUtils::GetNameTagWithDefaultColor("", player.clanTag, false)),
              [this, id = player.clanId] { ShowClan(id); });
    }
    // Players can't report or mute themselves, so their own messages offer at most the profile and
    // the clan.
    if (player.publicID != caches.player->PlayerId()) {
        offer(LocalizationManager::GetLocalizedString("report"), [this, message] {
            PresentViewController(factory.CreateReportViewController({.reportType = ReportInfo::ReportType::Chat,
                                                                      .playerId = message.player->publicID,
                                                                      .playerName = message.player->name,
                                                                      .messageId = message.id,
                                                                      .messageText = message.message.value_or(""),
                                                                      .messageTimestamp = message.timestamp}));
        });
        offer(LocalizationManager::GetLocalizedString("mute"), [this, id = player.publicID, name = player.name] {
            chat.MutePlayer(id, name);
            RefreshRoom(chat.Topic());
        });
        // Marks the last two titles, report and mute, so nothing may be offered between them and
        // this line. With a clan they are at 2 and 3 of four options, without one at 1 and 2 of
        // three.
        data.redOptions = {data.optionTitles.end() - 2, data.optionTitles.end()};
    }
    data.onChooseOption = WhileAlive([this, actions = std::move(actions)](const ChooseOptionInfo& chosen) {
        // The popup is still open when the choice arrives. The action waits until it has gone,
        // because several actions present a screen of their own.
        view->StartRoutine(WaitUntilNoViewIsPresented(actions[size_t(chosen.optionIndex)]));
    });
    auto popup = std::make_unique<ButtonOptionPopupViewController>();
    popup->SetupView(std::move(data));
    PresentViewController(std::move(popup));
}

void ChatViewController::ShowClan(const std::string& clanId) {
    // The clan opens over the screen beneath the chat, so the chat has to leave first.
    CloseChatView();
    ViewController* screen = wireframe.CurrentViewController();
    if (!screen || clanId.empty()) return;
    // The player's own clan has a separate screen and needs no request.
    if (clanId == caches.clan->ClanId()) {
        return wireframe.PresentViewController(factory.CreatePlayerClanViewController());
    }
    // Remembers which screen was on top at the click, to compare when the answer comes. The
    // reference can be tested for a screen that no longer exists.
    const auto received = [&wireframe = wireframe, &factory = factory,
                           clicked = Engine::Ref(&screen->TopPresentedViewController())](const protos::Clan& clan) {
        // The player may have opened another screen meanwhile, or a match may have begun.
        if (!clicked || !clicked->View() || clicked->IsPresentingViewController()) return;
        if (!clan.id().empty()) {
            return wireframe.PresentViewController(factory.CreateClanViewController(MetagameClan(clan)));
        }
        // The clan was dissolved after the message was written.
        clicked->PresentViewController(ViewControllerFactory::CreateNoticePopup(
            {CapitalText("clanInfo"), Dravo::LocalizationManager::GetLocalizedString("clanGone")}));
    };
    requestors->clan->GetClan(clanId, received);
}

void ChatViewController::JoinClan() {
    FeedbackManager::PlayGeneralButton();
    CloseChatView();
    ViewController* screen = wireframe.CurrentViewController();
    if (!screen) return;
    ViewController& top = screen->TopPresentedViewController();
    // Leaves the screen for joining a clan alone if it is already on top, instead of stacking a
    // second one.
    if (!dynamic_cast<JoinClanViewController*>(&top)) {
        top.PresentViewController(factory.CreateJoinClanViewController());
    }
}

// Opening and closing

void ChatViewController::Show() {
    AudioManager::SendAudioEvent(ChatOpened);
    view->regionalTopicButton->SetCaption(LocalizationUtils::GetCurrentLanguageTitle());
    // Set at each opening, because the player may have joined or left a clan since the last one.
    view->clanTopicButton->SetCaption(caches.clan->HasClan() ? caches.clan->Tag()
                                                             : LocalizationManager::GetLocalizedString("clanChat"));
    view->partyWidget->InviteButton().SetCooldownDeadline(
        Engine::DateTime::FromUnixSeconds(EnvPlayerPrefs::PartyBroadcastCooldown));
    // Comes before SetupPanels, because marking messages as read and refreshing the room both
    // require an active view.
    view->Show();
    SetupPanels();
    // Without a connection nothing new has been seen, so the stored time must not move forward.
    if (!chat.IsConnected()) return;
    StoreLastSeenTime();
    JumpToNewest();
    BeginToWrite();
}

/// Selects the input field, unless a gamepad is connected: its on-screen keyboard would cover the messages.
void ChatViewController::BeginToWrite() {
    const bool hasKeys = !ControllerInputManager::Instance()->HasControllerConnected();
    // The field can't be used in the clan room without a clan, and then it doesn't take the focus.
    if (hasKeys && view->inputField->CanInteract()) view->inputField->Focus();
}

void ChatViewController::CloseChatView() {
    // Messages of the room on display count as read up to the moment of closing, and the time
    // stored below carries that over to the next connection.
    chat.MarkMessagesAsRead(chat.Topic());
    view->Hide();
    StoreLastSeenTime();
    AudioManager::SendAudioEvent(ChatClosed);
}

}  // namespace Stratolance
