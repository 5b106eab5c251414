#pragma once

#include "engine/ui/Control.h"
#include "screens/common/PartySlots.h"

namespace Stratolance {

/// Shows the members of the player's party. Hidden if the player has no party.
class HangarPartyWidget final : public Engine::Component {
public:
    Engine::Event<> OnShareButtonClicked;

    void Setup(const MetagamePartyCache& party);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override {
        partyShare->OnClick.Add([this] { OnShareButtonClicked(); });
    }

private:
    Engine::Ref<Engine::Button> partyShare;
    Engine::Ref<Engine::Text> partyCodeText;
    Engine::Ref<PartySlots> partySlots;
};

}  // namespace Stratolance
