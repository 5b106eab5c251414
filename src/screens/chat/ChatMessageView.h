#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/RecyclingList.h"
#include "metagame/chat/ChatMessage.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

/// A row of the chat: a player's message, an invitation to their party, or news of the clan or party.
class ChatMessageView final : public Engine::RecyclingListCell {
public:
    void SetupPlayerMessage(const ChatMessage& message, bool isItMe, const Engine::Sprite& flag,
                            const Engine::Sprite& rank, std::function<void()> onTopBarClick);
    /// A message without onClick can't be pressed.
    void SetupSystemMessage(const ChatMessage& message, const Engine::Sprite& icon, const std::string& text,
                            std::function<void()> onClick = {});
    /// canJoin is called every frame and enables the button. An expired invitation has no button.
    void SetupInvitePartyMessage(const ChatMessage& message, bool expired, std::function<bool()> canJoin,
                                 std::function<void()> onJoinClick);
    /// Returns the height that a row needs for the message. Call it on the template. systemText is only used for news.
    float HeightFor(const ChatMessage& message, const std::string& systemText) const;

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    enum class Kind { Player, System, Invitation };
    void Show(Kind kind, std::function<void()> onClick);

    // Message of a player. The local player's own messages are aligned to the other side.
    Engine::Ref<Engine::Entity> playerMessageItem, ownSpace, othersSpace, ownBackground, othersBackground;
    Engine::Ref<Engine::Button> topBarButton;
    Engine::Ref<PlayerNameView> playerNameView;
    Engine::Ref<Engine::Text> messageText, timestampText;
    // News of the clan or party
    Engine::Ref<Engine::Button> systemMessageItem;
    Engine::Ref<Engine::Image> systemIcon;
    Engine::Ref<Engine::Text> systemText, systemTimestampText;
    // Invitation to a party
    Engine::Ref<Engine::Entity> invitePartyItem;
    Engine::Ref<Engine::Text> inviteText, teamCodeText, inviteTimestampText;
    Engine::Ref<Engine::Button> joinButton, joinInactiveButton;

    float textWidth = 700, systemTextWidth = 640;
    std::function<void()> clicked;
    std::function<bool()> canJoinParty;
};

}  // namespace Stratolance
