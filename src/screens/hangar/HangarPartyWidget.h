#pragma once

#include "engine/ui/Control.h"
#include "screens/common/PartySlots.h"

namespace Stratolance {

/// Who flies with the player. Hidden while he is alone.
class HangarPartyWidget final : public Engine::Component {
public:
    Engine::Event<> OnShareButtonClicked;

    void Setup(const MetagamePartyCache& party);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override {
        clicked = partyShare->OnClick.Subscribe([this] { OnShareButtonClicked(); });
    }
    void OnDisable() override { clicked = {}; }

private:
    Engine::Ref<Engine::Button> partyShare;
    Engine::Ref<Engine::Text> partyCodeText;
    Engine::Ref<PartySlots> partySlots;
    Engine::Subscription clicked;
};

}  // namespace Stratolance
