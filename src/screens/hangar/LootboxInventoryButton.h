#pragma once

#include "engine/base/Time.h"
#include "engine/ui/Control.h"
#include "ui/framework/widgets/BadgeView.h"

namespace Stratolance {

/// Leads to the player's boxes, and tells whether one waits for him.
class LootboxInventoryButton final : public Engine::Component {
public:
    Engine::Event<> OnClickAction;

    /// While boxes hold more than usual.
    void SetupSupplyRushHighlight(bool active) { supplyRushHighlight->SetActive(active); }
    // One of them
    void SetupOpen();
    void SetupUnlocking(Engine::DateTime unlockTime);
    void SetupIdle();

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicked = {}; }
    void OnFixedStep() override;

private:
    void ShowTray(const char* style, const std::string& text);

    Engine::Ref<Engine::Button> button;
    Engine::Ref<BadgeView> badge;
    Engine::Ref<Engine::Entity> rightTrayPanel, supplyRushHighlight;
    Engine::Ref<Engine::Text> rightTrayText;
    /// The smallest date while none is being unlocked.
    Engine::DateTime unlocksAt;
    Engine::Subscription clicked;
};

}  // namespace Stratolance
