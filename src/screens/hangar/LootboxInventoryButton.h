#pragma once

#include "engine/base/Time.h"
#include "engine/ui/Control.h"
#include "ui/framework/widgets/BadgeView.h"

namespace Stratolance {

/// Button that opens the player's lootboxes. Shows whether one can be opened, or how long it takes to unlock.
class LootboxInventoryButton final : public Engine::Component {
public:
    Engine::Event<> OnClickAction;

    /// Highlights the button while lootboxes contain more than usual.
    void SetupSupplyRushHighlight(bool active) { supplyRushHighlight->SetActive(active); }
    // States of the button. Each call replaces the previous state.
    void SetupOpen();
    void SetupUnlocking(Engine::DateTime unlockTime);
    void SetupIdle();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFixedStep() override;

private:
    void ShowTray(const char* style, const std::string& text);

    Engine::Ref<Engine::Button> button;
    Engine::Ref<BadgeView> badge;
    Engine::Ref<Engine::Entity> rightTrayPanel, supplyRushHighlight;
    Engine::Ref<Engine::Text> rightTrayText;
    /// When the lootbox that is being unlocked can be opened. The smallest DateTime if there is none.
    Engine::DateTime unlocksAt;
};

}  // namespace Stratolance
