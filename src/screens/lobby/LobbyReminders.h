#pragma once

#include "data/items/ConsumablesData.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// Before a match: what the player may have forgotten in his lobby. Each reminder comes once in a lobby, and most not
/// again for a while once he has waved them away.
class LobbyReminders {
public:
    /// The lobby on which they stand, and what starts the match again after one was waved away.
    LobbyReminders(ViewController& lobby, const ScreenServices& services, std::function<void()> start)
        : lobby(lobby), services(services), start(std::move(start)) {}

    /// True when there is something to say: the match has to wait.
    bool Show();
    /// The player wants to fill his loadouts. Tells that there is something new to point at.
    Engine::Event<> OnEquipWanted;
    /// The first kind with a free place and an item for it, once the player wants to fill it.
    ConsumableType KindToEquip() const;

private:
    bool CanEquip(ConsumableType type) const;
    bool OwnsOther(ConsumableType type) const;
    bool LacksCountermeasures() const;
    void ShowNoCountermeasuresWarning();
    bool MustShowUnequippedConsumablesWarning() const;
    void ShowUnequippedConsumableWarning();
    bool MustShowLootboxSlotsFullWarning() const;
    void ShowLootboxSlotsFullWarning();

    ViewController& lobby;
    const ScreenServices& services;
    std::function<void()> start;
    bool showingUnequippedConsumablesBubbles = false, showedUnequippedConsumablesWarning = false;
    bool showedNoCountermeasuresWarning = false, showedLootboxSlotsFullWarning = false;
};

}  // namespace Stratolance
