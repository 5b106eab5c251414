#pragma once

#include "metagame/chat/ChatClient.h"
#include "screens/chat/ChatView.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

class IAppDelegate;
class MatchmakingViewController;

/// The chat as players see it. It stays hidden between two calls of Show.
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

    // What state the chat is in
    void SetupPanels();
    bool CanWrite() const;
    void HandleTopic(ChatTopic topic);
    void HandleParty();

    // The messages of the present room
    int GetNumberOfCells(Engine::RecyclingList& list) override;
    float GetCellViewSize(Engine::RecyclingList& list, int index) override;
    Engine::RecyclingListCell* GetCellView(Engine::RecyclingList& list, int index, int cellIndex) override;
    void RefreshRoom(ChatTopic topic, bool jump = false);
    void JumpToNewest();
    /// After another screen has covered the chat: the list doesn't follow it there.
    void CatchUp();
    std::string LastOwnMessage() const;
    void PrepareMessage(ChatMessageView& row, const ChatMessage& message);

    void BeginToWrite();
    void Submit(const std::string& text);
    void InviteToParty();
    void JoinParty(const std::string& partyId);
    void ShowOptions(const ChatMessage& message);
    void ShowClan(const std::string& clanId);
    void JoinClan();
    void CloseChatView();

    /// Below the chat; null while no battle is looked for.
    MatchmakingViewController* FindSearch() const;
    Engine::Routine FollowSearch();

    ChatClient& chat;
    IAppDelegate& app;
    ChatTopic shownTopic = ChatTopic::Global;
    /// Those in the list, which stay there until it is told of others.
    std::vector<ChatMessage> messages;
    Engine::RoutineHandle search;
};

}  // namespace Stratolance
