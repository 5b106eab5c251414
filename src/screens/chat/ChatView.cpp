/*
 * Turns clicks in the chat panel into events and switches its parts on and off, without knowing
 * why. The controller decides what to show and calls the Show methods, which each set every part
 * they govern, so no earlier state has to be undone first. A choice of topic also runs back to the
 * controller: SetActiveTopic marks the tab and then raises OnTopicChanged, whether a tab or the
 * controller asked for it. Opening and closing slide the same panel between its docked position
 * and a point outside the screen.
 */
#include "screens/chat/ChatView.h"

#include "data/progress/RankData.h"
#include "engine/ui/text/ContentText.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<ChatView> registered;
constexpr float SlideSeconds = 0.5f, SlideWay = 1500;

}  // namespace

void ChatView::Describe(Engine::Fields& fields) {
    fields("chatPanel", chatPanel)("backdrop", backdrop)("closeButton", closeButton)("topicsButtons", topicsButtons);
    fields("globalTopicButton", globalTopicButton)("regionalTopicButton", regionalTopicButton);
    fields("clanTopicButton", clanTopicButton)("partyTopicButton", partyTopicButton);
    fields("messagesPanel", messagesPanel)("messageList", messageList)("chatMessagePrefab", chatMessagePrefab);
    fields("emptyRoomText", emptyRoomText)("partyWidget", partyWidget)("inputPanel", inputPanel);
    fields("inputField", inputField)("submitButton", submitButton)("lockedPanel", lockedPanel);
    fields("minRankUnlockChatImage", minRankUnlockChatImage);
    fields("minRankUnlockChatDisclaimer", minRankUnlockChatDisclaimer);
    fields("clanChatLockedPanel", clanChatLockedPanel)("minRankToClanChatImage", minRankToClanChatImage);
    fields("minRankToClanChatDisclaimer", minRankToClanChatDisclaimer)("joinClanChatPanel", joinClanChatPanel);
    fields("joinClanButton", joinClanButton)("disclaimerPanel", disclaimerPanel)("disclaimerButton", disclaimerButton);
    fields("unavailableChatPanel", unavailableChatPanel)("reconnectButton", reconnectButton);
    fields("bannedGroup", bannedGroup)("bannedMessageText", bannedMessageText)("bannedPanel", bannedPanel);
    fields("appealsPortalButton", appealsPortalButton)("codeOfConductButton", codeOfConductButton);
}

void ChatView::OnCreate() {
    const std::pair<Tab&, ChatTopic> tabs[] = {{*globalTopicButton, ChatTopic::Global},
                                               {*regionalTopicButton, ChatTopic::Regional},
                                               {*clanTopicButton, ChatTopic::Clan},
                                               {*partyTopicButton, ChatTopic::Party}};
    for (auto& [tab, topic] : tabs) {
        tab.OnClick.Add([this, topic = topic](Tab&) {
            // The topic goes first, because its handler enables or disables the input field for
            // the room, and the handler of OnTabPressed needs the result to decide about the
            // focus.
            SetActiveTopic(topic);
            OnTabPressed();
        });
    }
    for (Engine::Button* button : {backdrop.Get(), closeButton.Get()}) {
        button->OnClick.Add([this] { OnClose(); });
    }
    submitButton->OnClick.Add([this] { OnSubmit(inputField->GetText()); });
    inputField->OnSubmit.Add([this](const std::string& text) {
        // The keyboard can submit without the button, so the button's state is checked here too.
        // It is disabled while a message is being sent, which prevents sending the same text
        // twice.
        if (submitButton->Interactable()) OnSubmit(text);
    });
}

/// Returns the position of the hidden panel, beyond the edge of the screen at which it is docked.
Engine::Vector2 ChatView::OutOfSight() const {
    // The panel hides at x = -1500 in languages read from the right, and at x = 1500 in the
    // others.
    return {Engine::ReadsFromRight(GetWorld()) ? -SlideWay : SlideWay, 0};
}

void ChatView::Show() {
    if (!Owner().ActiveSelf()) Engine::InterfaceInput::Of(GetWorld()).LetSettle(Owner());
    Owner().SetActive(true);
    // Stops a slide that is still running, or two tweens would pull the panel in opposite
    // directions when it is reopened while closing.
    Engine::KillTweens(*chatPanel);
    chatPanel->SetAnchoredPosition(OutOfSight());
    Engine::MoveAnchored(*chatPanel, {}, SlideSeconds).SetEase(Engine::Ease::OutCubic);
}

void ChatView::Hide() {
    Engine::KillTweens(*chatPanel);
    Engine::MoveAnchored(*chatPanel, OutOfSight(), SlideSeconds).SetEase(Engine::Ease::InCubic);
    // Passes the length of the slide, so that the view stays visible until the panel has left.
    RegularView::Hide({}, SlideSeconds);
}

void ChatView::ShowPanel(Panel panel) {
    messagesPanel->SetActive(panel == Panel::Messages);
    topicsButtons->SetActive(panel == Panel::Messages);
    disclaimerPanel->SetActive(panel == Panel::Disclaimer);
    unavailableChatPanel->SetActive(panel == Panel::Unavailable);
    bannedGroup->SetActive(panel == Panel::Banned);
    bannedPanel->SetVisibleStatus(panel == Panel::Banned);
}

void ChatView::ShowRoomPanel(RoomPanel panel) {
    messageList->Owner().SetActive(panel == RoomPanel::Messages);
    // The text for an empty room is only ever hidden here. Whether it appears depends on the
    // number of messages, which the controller knows after it has refreshed the room.
    if (panel != RoomPanel::Messages) emptyRoomText->Owner().SetActive(false);
    clanChatLockedPanel->SetActive(panel == RoomPanel::ClanLocked);
    joinClanChatPanel->SetActive(panel == RoomPanel::JoinClan);
}

void ChatView::ShowWriting(bool canWrite, const Rank* unlockRank) {
    inputPanel->SetActive(canWrite);
    // Without a rank to name, a player who can't write sees neither the input nor the locked
    // panel.
    lockedPanel->SetActive(!canWrite && unlockRank);
    if (!unlockRank) return;
    minRankUnlockChatImage->SetPicture(Engine::Sprite(unlockRank->Sprite()));
    minRankUnlockChatDisclaimer->SetText(
        Dravo::LocalizationManager::GetLocalizedString("unlockChatDisclaimer", unlockRank->AbbreviationDisplay()));
}

// Raises the event even if the topic is already selected. The controller relies on that to update
// a room after the rank, clan or connection has changed.
void ChatView::SetActiveTopic(ChatTopic topic) {
    globalTopicButton->SetIsSelected(topic == ChatTopic::Global);
    regionalTopicButton->SetIsSelected(topic == ChatTopic::Regional);
    clanTopicButton->SetIsSelected(topic == ChatTopic::Clan);
    partyTopicButton->SetIsSelected(topic == ChatTopic::Party);
    partyWidget->SetCanInvite(topic != ChatTopic::Party);
    OnTopicChanged(topic);
}

}  // namespace Stratolance
