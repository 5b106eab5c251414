#pragma once

#include "screens/customization/CustomizationActions.h"

namespace Stratolance {

/// A tab of the workshop: decals and paint jobs for the selected aircraft, which tries on what the player looks at.
class CustomizationViewController final : public AttachableViewControllerImplementation<CustomizationView>,
                                          private ScreenServices {
public:
    explicit CustomizationViewController(const ScreenServices& services);

    /// After the player has come there.
    Engine::Event<> OnDecalTabPresented, OnPaintJobTabPresented;

    void HandleDecalTabClick();
    void HandlePaintJobTabClick();
    /// Of the aircraft's paint jobs. An empty id stands for what it wears.
    void ShowPaintJob(const std::string& id);
    bool ShowsPaintJobs() const { return currentAircraft && currentCustomizationActions == paintJobActions.get(); }

    // For its two halves

    using ViewController::WhileAlive;
    /// Places for what the aircraft wears.
    const std::vector<CustomizationSlotView*>& Slots() const { return slots; }
    /// Until the player looks at something else, or leaves.
    void TryOn(const AircraftPaint& paint);
    /// If the player can pay, and agrees to.
    void PurchaseCustomization(const std::string& name, const PurchaseInfo& price, std::function<void()> purchase);
    void ShowNotAllowed(CustomizationNotAllowedReason reason);

private:
    void Present() override;
    void Dismiss() override;
    void HandleShown();
    void TakeOff();
    void MakeSlots();
    void SubscribeToButtons();

    /// The one that was selected when the tab was made; null before the login.
    const Aircraft* currentAircraft;
    std::vector<CustomizationSlotView*> slots;
    std::unique_ptr<DecalActions> decalActions;
    std::unique_ptr<PaintJobActions> paintJobActions;
    CustomizationActions* currentCustomizationActions = nullptr;
    /// Of all buttons for the shown item: they stand in the same place.
    ClickCooldown cooldown;
};

}  // namespace Stratolance
