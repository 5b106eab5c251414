#pragma once

#include "metagame/chat/ChatClient.h"
#include "screens/chat/ChatView.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

class IAppDelegate;

/// The chat screen. It is created once and stays hidden until Show is called.
class ChatViewController final : public ViewControllerImplementation<ChatView, IChatViewController>,
                                 Engine::IRecyclingListSource,
                                 ScreenServices {
public:
    ChatViewController(const ScreenServices& services, IAppDelegate& app);

    void Show() override;

private:
    void Present() override;
    void Dismiss() override;
    void Back() override { CloseChatView(); }

    // Availability of the chat
    void SetupPanels();
    bool CanWrite() const;
    void HandleTopic(ChatTopic topic);
    void HandleParty();

    // Messages of the current room
    int GetNumberOfCells(Engine::RecyclingList& list) override;
    float GetCellViewSize(Engine::RecyclingList& list, int index) override;
    Engine::RecyclingListCell* GetCellView(Engine::RecyclingList& list, int index, int cellIndex) override;
    void RefreshRoom(ChatTopic topic, bool jump = false);
    void JumpToNewest();
    /// Marks the messages as read and updates the list after a screen on top of the chat has closed. The list isn't
    /// updated while it is hidden.
    void CatchUp();
    std::string LastOwnMessage() const;
    void PrepareMessage(ChatMessageView& row, const ChatMessage& message);

    void BeginToWrite();
    void Submit(const std::string& text);
    void InviteToParty();
    void JoinParty(const std::string& partyId);
    void ShowOptions(const ChatMessage& message);
    /// Opens a clan's page in place of the current screen. OpenClan isn't used, because it would put the page on top of
    /// that screen and report a failed request.
    void ShowClan(const std::string& clanId);
    void JoinClan();
    void CloseChatView();

    ChatClient& chat;
    IAppDelegate& app;
    ChatTopic shownTopic = ChatTopic::Global;
    /// The messages in the list, which accesses them by index. Change them only together with a reload of the list.
    std::vector<ChatMessage> messages;
};

}  // namespace Stratolance
