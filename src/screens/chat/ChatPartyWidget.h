#pragma once

#include "engine/ui/Control.h"
#include "screens/common/PartySlots.h"

namespace Stratolance {

/// Button that invites everybody in the chat room to the player's party. After each use it is disabled for a while.
class ChatPartyInviteButton final : public Engine::Component {
public:
    Engine::Event<> OnClick;

    /// Shows the remaining time in place of the button until the deadline.
    void SetCooldownDeadline(Engine::DateTime deadline) { cooldownEndsAt = deadline; }
    void SetInteractable(bool value) { inviteButton->SetInteractable(value); }
    void SetActive(bool visible) { Owner().SetActive(visible); }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { click.Reset(); }
    void OnFrame() override;

private:
    Engine::Ref<Engine::Button> inviteButton;
    Engine::Ref<Engine::Entity> invitedLabel;
    Engine::Ref<Engine::Text> cooldown;
    Engine::DateTime cooldownEndsAt;
    Engine::Subscription click;
};

/// Shows the player's party in the chat while the player can write there.
class ChatPartyWidget final : public Engine::Component {
public:
    Engine::Event<> OnShareButtonClicked;

    ChatPartyInviteButton& InviteButton() const { return *inviteButton; }
    void SetCanDisplay(bool value);
    /// Sets whether the invite button is visible. It is always hidden while the party is full.
    void SetCanInvite(bool value);
    void Setup(const MetagamePartyCache& cache);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void Show();

    Engine::Ref<Engine::Text> partyCodeText;
    Engine::Ref<Engine::Button> shareButton;
    Engine::Ref<PartySlots> partySlots;
    Engine::Ref<ChatPartyInviteButton> inviteButton;
    bool hasParty = false, canDisplay = false, canInvite = true, hasFreeSeat = false;
};

}  // namespace Stratolance
