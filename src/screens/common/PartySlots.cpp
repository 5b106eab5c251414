/*
 * Shows a party as a row of seats. PartySlots::Setup deals the members out to the icons, and each
 * icon picks its picture from leadership and readiness.
 */
#include "screens/common/PartySlots.h"

namespace Stratolance {

const Engine::RegisterComponents<PartySlotIcon, PartySlots> registered;

void PartySlotIcon::Describe(Engine::Fields& fields) {
    fields("regularReadyIcon", regularReadyIcon)("regularNotReadyIcon", regularNotReadyIcon);
    fields("leaderReadyIcon", leaderReadyIcon)("leaderNotReadyIcon", leaderNotReadyIcon);
    fields("vacantColor", vacantColor)("occupiedColor", occupiedColor);
}

void PartySlotIcon::Show(bool isLeader, bool ready, Engine::Color regularColor) {
    // The four conditions exclude one another, so exactly one picture is active. The colour
    // reaches the regular pictures only, so SetLeader can pass an empty one.
    leaderReadyIcon->Owner().SetActive(isLeader && ready);
    leaderNotReadyIcon->Owner().SetActive(isLeader && !ready);
    regularReadyIcon->Owner().SetActive(!isLeader && ready);
    regularNotReadyIcon->Owner().SetActive(!isLeader && !ready);
    regularReadyIcon->SetColor(regularColor);
    regularNotReadyIcon->SetColor(regularColor);
}

void PartySlots::Setup(const Party& party) {
    // Seat 0 is kept for the leader, wherever the leader stands in the list: members B, A, C with
    // leader A are shown as A, B, C. Members beyond the last icon are left out.
    size_t next = 1;
    for (const Party::Member& member : party.members) {
        if (member.playerId == party.leaderId) {
            partySlotIcons[0]->SetLeader(member.Ready());
        } else if (next < partySlotIcons.size()) {
            partySlotIcons[next++]->SetOccupied(member.Ready());
        }
    }
    // Continues after the last seat filled, which also clears seats of members who have left.
    for (; next < partySlotIcons.size(); ++next) partySlotIcons[next]->SetVacant();
}

void PartySlots::Describe(Engine::Fields& fields) {
    fields("partySlotIcons", partySlotIcons);
}

}  // namespace Stratolance
