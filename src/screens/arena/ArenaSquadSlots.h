#pragma once

#include <array>

#include "engine/ui/Control.h"
#include "metagame/arena/ArenaSquad.h"

namespace Stratolance {

struct ScreenServices;

/// Shows one slot of the squad and its aircraft.
class ArenaSquadSlotItem final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> slotButton;

    /// An empty aircraftId shows the slot as free.
    void UpdateSlotItem(const ScreenServices& services, const std::string& aircraftId);
    void ToggleHighlight(bool on) { highlightImage->Owner().SetActive(on); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> aircraftImage, rarityImage, emptySlotImage, highlightImage;
    Engine::Ref<Engine::Text> nameLabel;
};

/// Shows the five slots of a squad in formation: two in front, three behind.
class ArenaSquadSlotsView final : public Engine::Component {
public:
    Engine::Event<ArenaSquadSlotName> OnSelect;

    void UpdateSquad(const ScreenServices& services, const SquadInfo& squad);
    void HighlightAllSlots(bool on);
    void HighlightSlot(ArenaSquadSlotName slot, bool on) { GetSlotByName(slot).ToggleHighlight(on); }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

private:
    static constexpr std::array AllSlots{ArenaSquadSlotName::FrontTop, ArenaSquadSlotName::FrontBottom,
                                         ArenaSquadSlotName::RearTop, ArenaSquadSlotName::RearMiddle,
                                         ArenaSquadSlotName::RearBottom};
    ArenaSquadSlotItem& GetSlotByName(ArenaSquadSlotName slot) const;

    Engine::Ref<ArenaSquadSlotItem> frontTop, frontBottom, rearTop, rearMiddle, rearBottom;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
