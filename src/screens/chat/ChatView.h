#pragma once

#include "screens/account/AccountBannedViewController.h"
#include "screens/chat/ChatMessageView.h"
#include "screens/chat/ChatPartyWidget.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

/// The panel that slides in over whatever is shown: one room at a time, or why there is no chat now.
class ChatView final : public RegularView {
public:
    ChatView() { sortingOrder = OverlayOrder::Chat; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    Engine::Event<const std::string&> OnSubmit;
    Engine::Event<ChatTopic> OnTopicChanged;
    /// The player has pressed the tab of a room, also of the one that is shown.
    Engine::Event<> OnTabPressed;
    Engine::Event<> OnClose;

    void Show();
    /// Slides out.
    void Hide();

    /// Exactly one of them is there.
    enum class Panel { Messages, Disclaimer, Unavailable, Banned };
    void ShowPanel(Panel panel);
    /// What stands in the room instead of its messages.
    enum class RoomPanel { Messages, ClanLocked, JoinClan };
    void ShowRoomPanel(RoomPanel panel);
    /// Shows the input field if the player can write, or else the rank that unlocks it.
    void ShowWriting(bool canWrite, const Rank* unlockRank);
    void SetActiveTopic(ChatTopic topic);
    /// That a battle is being looked for, which the chat covers. Empty while none is.
    void ShowSearch(const std::string& progress);

    Engine::Ref<Engine::RecyclingList> messageList;
    Engine::Ref<ChatMessageView> chatMessagePrefab;
    Engine::Ref<Engine::InputField> inputField;
    Engine::Ref<Engine::Button> submitButton, reconnectButton, disclaimerButton, joinClanButton, appealsPortalButton,
        codeOfConductButton, cancelSearchButton;
    Engine::Ref<Tab> globalTopicButton, regionalTopicButton, clanTopicButton, partyTopicButton;
    Engine::Ref<ChatPartyWidget> partyWidget;
    Engine::Ref<BannedView> bannedPanel;
    Engine::Ref<Engine::Image> minRankToClanChatImage;
    Engine::Ref<Engine::Text> minRankToClanChatDisclaimer, emptyRoomText;

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Engine::Vector2 OutOfSight() const;

    Engine::Ref<Engine::RectTransform> chatPanel;
    Engine::Ref<Engine::Button> backdrop, closeButton;
    Engine::Ref<Engine::Entity> messagesPanel, topicsButtons, inputPanel, lockedPanel, disclaimerPanel,
        unavailableChatPanel, bannedGroup, clanChatLockedPanel, joinClanChatPanel, searchPanel;
    Engine::Ref<Engine::Text> searchText;
    Engine::Ref<Engine::Image> minRankUnlockChatImage;
    Engine::Ref<Engine::Text> minRankUnlockChatDisclaimer;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
