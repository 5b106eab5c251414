#pragma once

#include "data/items/ConsumablesData.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// Warns the player before a match if they may have forgotten something in the lobby, such as empty loadout slots. Each
/// warning appears once per lobby. Most aren't repeated for a while if the player chooses to play anyway.
class LobbyReminders {
public:
    /// lobby presents the warnings. start runs if the player chooses to play anyway.
    LobbyReminders(ViewController& lobby, const ScreenServices& services, std::function<void()> start)
        : lobby(lobby), services(services), start(std::move(start)) {}

    /// Shows the next warning that applies. Returns false if there is none; otherwise the match must not start yet.
    bool Show();
    /// Raised if the player wants to fill their loadouts. KindToEquip then returns where to begin.
    Engine::Event<> OnEquipWanted;
    /// Returns the first kind of item of which the player could equip more. None until the player wants to fill their
    /// loadouts.
    ConsumableType KindToEquip() const;

private:
    bool CanEquip(ConsumableType type) const;
    bool OwnsOther(ConsumableType type) const;
    bool MustShowUnequippedConsumablesWarning() const;
    void ShowUnequippedConsumableWarning();
    bool MustShowLootboxSlotsFullWarning() const;
    void ShowLootboxSlotsFullWarning();

    ViewController& lobby;
    const ScreenServices& services;
    std::function<void()> start;
    bool showingUnequippedConsumablesBubbles = false, showedUnequippedConsumablesWarning = false;
    bool showedLootboxSlotsFullWarning = false;
};

}  // namespace Stratolance
