/*
 * Shows the code and the slots of the player's party. Without a party, Setup hides the widget and
 * returns before dereferencing party.Party(), so call it again whenever the party changes.
 */
#include "screens/hangar/HangarPartyWidget.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<HangarPartyWidget> registered;
}

void HangarPartyWidget::Setup(const MetagamePartyCache& party) {
    Owner().SetActive(party.HasParty());
    if (!party.HasParty()) return;
    partyCodeText->SetText(party.PartyId());
    partySlots->Setup(*party.Party());
}

void HangarPartyWidget::Describe(Engine::Fields& fields) {
    fields("partyShare", partyShare)("partyCodeText", partyCodeText)("partySlots", partySlots);
}

}  // namespace Stratolance
