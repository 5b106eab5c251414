#pragma once

#include "screens/customization/CustomizationActions.h"

namespace Stratolance {

/// A tab of the workshop with decals and paint jobs for the selected aircraft. The aircraft in the hangar previews what
/// the player selects.
class CustomizationViewController final : public AttachableViewControllerImplementation<CustomizationView>,
                                          private ScreenServices {
public:
    explicit CustomizationViewController(const ScreenServices& services);

    /// Raised after the player has opened the tab.
    Engine::Event<> OnDecalTabPresented, OnPaintJobTabPresented;

    void HandleDecalTabClick();
    void HandlePaintJobTabClick();
    /// Opens the paint jobs tab and selects this paint job. If the id is empty or isn't in the list, the selection
    /// doesn't change.
    void ShowPaintJob(const std::string& id);
    bool ShowsPaintJobs() const { return currentAircraft && currentCustomizationActions == paintJobActions.get(); }

    // Public for CustomizationActions

    using ViewController::WhileAlive;
    /// Slots that show what the aircraft wears.
    const std::vector<CustomizationSlotView*>& Slots() const { return slots; }
    /// Previews the paint until the player selects something else or leaves the screen.
    void TryOn(const AircraftPaint& paint);
    /// Calls purchase if the player can pay and has confirmed.
    void PurchaseCustomization(const std::string& name, const PurchaseInfo& price, std::function<void()> purchase);
    void ShowNotAllowed(CustomizationNotAllowedReason reason);

private:
    void Present() override;
    void Dismiss() override;
    void HandleShown();
    void TakeOff();
    void MakeSlots();
    void SubscribeToButtons();

    /// The aircraft that was selected when the screen was created. Null if there was none, for example before the
    /// login.
    const Aircraft* currentAircraft;
    std::vector<CustomizationSlotView*> slots;
    std::unique_ptr<DecalActions> decalActions;
    std::unique_ptr<PaintJobActions> paintJobActions;
    CustomizationActions* currentCustomizationActions = nullptr;
    /// Shared by all buttons for the selected item, because a click can replace one button with another in the same
    /// place.
    ClickCooldown cooldown;
};

}  // namespace Stratolance
