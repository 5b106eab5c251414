#pragma once

#include "engine/ui/Image.h"
#include "metagame/party/MetagamePartyCache.h"

namespace Stratolance {

/// One seat of a party. It shows the leader, another member or a vacant seat.
class PartySlotIcon final : public Engine::Component {
public:
    void SetVacant() { Show(false, false, vacantColor); }
    void SetOccupied(bool ready) { Show(false, ready, occupiedColor); }
    void SetLeader(bool ready) { Show(true, ready, {}); }

    void Describe(Engine::Fields& fields) override;

private:
    void Show(bool isLeader, bool ready, Engine::Color regularColor);

    // The "ready" icons are shown while the player is ready, the "not ready" icons otherwise.
    Engine::Ref<Engine::Image> regularReadyIcon, regularNotReadyIcon, leaderReadyIcon, leaderNotReadyIcon;
    Engine::Color vacantColor{1, 1, 1, 0.25f}, occupiedColor;
};

/// Shows who is in a party and who is ready, one icon per seat.
class PartySlots final : public Engine::Component {
public:
    /// Shows the leader first, then the other members in the party's order.
    void Setup(const Party& party);

    const std::vector<Engine::Ref<PartySlotIcon>>& Icons() const { return partySlotIcons; }
    void Describe(Engine::Fields& fields) override;

private:
    std::vector<Engine::Ref<PartySlotIcon>> partySlotIcons;
};

}  // namespace Stratolance
