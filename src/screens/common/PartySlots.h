#pragma once

#include "engine/ui/Image.h"
#include "metagame/party/MetagamePartyCache.h"

namespace Stratolance {

/// A seat of a party: its leader's, another member's, or a free one.
class PartySlotIcon final : public Engine::Component {
public:
    void SetVacant() { Show(false, false, vacantColor); }
    void SetOccupied(bool ready) { Show(false, ready, occupiedColor); }
    void SetLeader(bool ready) { Show(true, ready, {}); }

    void Describe(Engine::Fields& fields) override;

private:
    void Show(bool isLeader, bool ready, Engine::Color regularColor);

    // While a player is ready, and while he isn't
    Engine::Ref<Engine::Image> regularReadyIcon, regularNotReadyIcon, leaderReadyIcon, leaderNotReadyIcon;
    Engine::Color vacantColor{1, 1, 1, 0.25f}, occupiedColor;
};

/// Who has come to a party and who is ready, seat by seat.
class PartySlots final : public Engine::Component {
public:
    /// The leader first, the others in their order.
    void Setup(const Party& party);

    const std::vector<Engine::Ref<PartySlotIcon>>& Icons() const { return partySlotIcons; }
    void Describe(Engine::Fields& fields) override;

private:
    std::vector<Engine::Ref<PartySlotIcon>> partySlotIcons;
};

}  // namespace Stratolance
