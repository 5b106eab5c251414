#include "screens/hangar/HangarPartyWidget.h"

#include "core/utilities/ClanUtils.h"
#include "core/utilities/TextUtils.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<HangarPartyWidget> registeredPartyWidget;
}

void HangarPartyWidget::Setup(const MetagamePartyCache& party) {
    Owner().SetActive(party.HasParty());
    if (!party.HasParty()) return;
    partyCodeText->SetText(party.PartyId());
    const auto& members = party.Party()->members;
    for (size_t i = 0; i < partySlots.size(); ++i) {
        partySlots[i]->Owner().SetActive(i < members.size());
        if (i >= members.size()) continue;
        const Party::Member& member = members[i];
        partySlots[i]->SetText(TextUtils::GetIconMesh(member.Ready() ? "check" : TextUtils::IconHourglass) + " " +
                               ClanUtils::GetNameTagWithDefaultColor(member.profile.name, "", false));
    }
}

void HangarPartyWidget::Describe(Engine::Fields& fields) {
    fields("partyShare", partyShare)("partyCodeText", partyCodeText)("partySlots", partySlots);
}

}  // namespace Stratolance
