#pragma once

#include <array>

#include "engine/ui/Control.h"
#include "metagame/arena/ArenaSquad.h"

namespace Stratolance {

struct ScreenServices;

/// A place of the squad, with the aircraft that flies there.
class ArenaSquadSlotItem final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> slotButton;

    /// An empty id for a free one.
    void UpdateSlotItem(const ScreenServices& services, const std::string& aircraftId);
    void ToggleHighlight(bool on) { highlightImage->Owner().SetActive(on); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> aircraftImage, rarityImage, emptySlotImage, highlightImage;
    Engine::Ref<Engine::Text> nameLabel;
};

/// The squad as it flies: three aircraft behind two.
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
