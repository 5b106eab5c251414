/*
 * Shows the player's party inside the chat, with a button that invites the room. Each setter
 * stores its part of the state and calls Show, which derives both visibilities from all the flags,
 * so the setters can be called in any order. The invite button compares its deadline with the
 * clock in each frame and gives way to a countdown until then.
 */
#include "screens/chat/ChatPartyWidget.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/clock/AppDateTime.h"

namespace Stratolance {

const Engine::RegisterComponents<ChatPartyInviteButton, ChatPartyWidget> registered;

void ChatPartyInviteButton::Describe(Engine::Fields& fields) {
    fields("inviteButton", inviteButton)("invitedLabel", invitedLabel)("cooldown", cooldown);
}

void ChatPartyInviteButton::OnEnable() {
    click = inviteButton->OnClick.Subscribe([this] { OnClick(); });
    // Updates at once, because the deadline may have passed while the component was disabled.
    OnFrame();
}

void ChatPartyInviteButton::OnFrame() {
    const Engine::TimeSpan left = cooldownEndsAt - AppDateTime::UtcNow();
    const bool allowed = left <= Engine::TimeSpan::Zero();
    inviteButton->Owner().SetActive(allowed);
    invitedLabel->SetActive(!allowed);
    if (!allowed)
        cooldown->SetText(TextUtils::GetIconMesh(TextUtils::IconClock) + " " + FormatUtils::TimeSpanShort(left));
}

void ChatPartyWidget::Describe(Engine::Fields& fields) {
    fields("partyCodeText", partyCodeText)("shareButton", shareButton)("partySlots", partySlots);
    fields("inviteButton", inviteButton);
}

void ChatPartyWidget::OnCreate() {
    shareButton->OnClick.Add([this] { OnShareButtonClicked(); });
}

void ChatPartyWidget::SetCanDisplay(bool value) {
    canDisplay = value;
    Show();
}

void ChatPartyWidget::SetCanInvite(bool value) {
    canInvite = value;
    Show();
}

void ChatPartyWidget::Show() {
    Owner().SetActive(hasParty && canDisplay);
    inviteButton->SetActive(canInvite && hasFreeSeat);
}

void ChatPartyWidget::Setup(const MetagamePartyCache& cache) {
    hasParty = cache.HasParty();
    // There is one icon per seat: with 4 icons, a party of 3 has room and a party of 4 is full.
    hasFreeSeat = cache.PartySize() < int(partySlots->Icons().size());
    Show();
    if (!hasParty) return;
    partyCodeText->SetText(cache.PartyId());
    partySlots->Setup(*cache.Party());
}

}  // namespace Stratolance
