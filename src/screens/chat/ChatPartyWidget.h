#pragma once

#include "engine/ui/Control.h"
#include "screens/common/PartySlots.h"

namespace Stratolance {

/// Invites everybody in the room to the player's party, once in a while.
class ChatPartyInviteButton final : public Engine::Component {
public:
    Engine::Event<> OnClick;

    /// When it can be used again; until then it tells how long that is.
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

/// The player's party, shown in the chat while he can write there.
class ChatPartyWidget final : public Engine::Component {
public:
    Engine::Event<> OnShareButtonClicked;

    ChatPartyInviteButton& InviteButton() const { return *inviteButton; }
    void SetCanDisplay(bool value);
    /// Not in the party's own room. Nobody is invited while all seats are taken.
    void SetCanInvite(bool value);
    void Setup(const MetagamePartyCache& cache);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { click.Reset(); }

private:
    void Show();

    Engine::Ref<Engine::Text> partyCodeText;
    Engine::Ref<Engine::Button> shareButton;
    Engine::Ref<PartySlots> partySlots;
    Engine::Ref<ChatPartyInviteButton> inviteButton;
    bool hasParty = false, canDisplay = false, canInvite = true, hasFreeSeat = false;
    Engine::Subscription click;
};

}  // namespace Stratolance
