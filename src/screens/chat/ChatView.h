#pragma once

#include "screens/account/AccountBannedViewController.h"
#include "screens/chat/ChatMessageView.h"
#include "screens/chat/ChatPartyWidget.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

/// The chat panel, which slides in over any screen. Shows one room at a time, or why the chat is unavailable.
class ChatView final : public RegularView {
public:
    ChatView() { sortingOrder = OverlayOrder::Chat; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    Engine::Event<const std::string&> OnSubmit;
    Engine::Event<ChatTopic> OnTopicChanged;
    /// Raised when the player presses the tab of any room, including the one that is shown.
    Engine::Event<> OnTabPressed;
    Engine::Event<> OnClose;

    void Show();
    /// Slides the panel out, then hides the view.
    void Hide();

    /// Contents of the whole chat. Exactly one is visible.
    enum class Panel { Messages, Disclaimer, Unavailable, Banned };
    void ShowPanel(Panel panel);
    /// Contents of a room: its messages, or why the player can't read them.
    enum class RoomPanel { Messages, ClanLocked, JoinClan };
    void ShowRoomPanel(RoomPanel panel);
    /// Shows the input field if the player can write, otherwise the rank that unlocks writing.
    void ShowWriting(bool canWrite, const Rank* unlockRank);
    void SetActiveTopic(ChatTopic topic);

    Engine::Ref<Engine::RecyclingList> messageList;
    Engine::Ref<ChatMessageView> chatMessagePrefab;
    Engine::Ref<Engine::InputField> inputField;
    Engine::Ref<Engine::Button> submitButton, reconnectButton, disclaimerButton, joinClanButton, appealsPortalButton,
        codeOfConductButton;
    Engine::Ref<Tab> globalTopicButton, regionalTopicButton, clanTopicButton, partyTopicButton;
    Engine::Ref<ChatPartyWidget> partyWidget;
    Engine::Ref<BannedView> bannedPanel;
    Engine::Ref<Engine::Image> minRankToClanChatImage;
    Engine::Ref<Engine::Text> minRankToClanChatDisclaimer, emptyRoomText, bannedMessageText;

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Vector2 OutOfSight() const;

    Engine::Ref<Engine::RectTransform> chatPanel;
    Engine::Ref<Engine::Button> backdrop, closeButton;
    Engine::Ref<Engine::Entity> messagesPanel, topicsButtons, inputPanel, lockedPanel, disclaimerPanel,
        unavailableChatPanel, bannedGroup, clanChatLockedPanel, joinClanChatPanel;
    Engine::Ref<Engine::Image> minRankUnlockChatImage;
    Engine::Ref<Engine::Text> minRankUnlockChatDisclaimer;
};

}  // namespace Stratolance
