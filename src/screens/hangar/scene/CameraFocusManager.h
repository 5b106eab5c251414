#pragma once

#include "screens/hangar/scene/FocusCameras.h"

namespace Stratolance {

/// Hands the hangar's camera from view to view and remembers the way, so that returning to a view sounds and moves
/// differently from opening a new one. Stands on the camera's object, with the views.
class CameraFocusManager final : public Engine::Component {
public:
    Engine::Ref<HangarCamera> hangarCamera;
    Engine::Ref<UpgradeCamera> upgradeCamera;
    Engine::Ref<LootboxInventoryCamera> lootboxInventoryCamera, lootboxInventoryWithSlot5Camera;
    Engine::Ref<CustomizationsCamera> customizationsCamera;
    Engine::Ref<ScreenshotCamera> screenshotCamera;
    /// With what belongs to it. Where only the aircraft matters it would stand around like a stage set.
    std::vector<Engine::Ref<Engine::Entity>> shelf;
    /// Seconds that the camera takes to return to a view.
    float transitionTime = 1;

    void ChangeFocusToHangar() { FocusOnHangar(true); }
    void ChangeFocusToAircrafts() { FocusOnHangar(false); }
    /// Then choose the part with UpgradeCamera::SetPartView.
    void ChangeFocusToUpgrades() { ChangeFocusTo(*upgradeCamera); }
    void ChangeFocusToCustomizationsDecal();
    void ChangeFocusToCustomizationsPaintJob();
    void ChangeFocusToLootboxInventory();
    void ChangeFocusToLootboxInventoryWithSlot5();
    void ChangeFocusToScreenshotView();

    void Describe(Engine::Fields& fields) override;
    void OnStart() override;

private:
    void FocusOnHangar(bool withShelf);
    void ChangeFocusTo(MovableCamera& target);
    void Activate(const MovableCamera& view);
    void ShowShelf(bool visible);

    /// The views on the way to the present one, which is the last.
    std::vector<MovableCamera*> states;
    bool hangarHasShelf = true;
};

}  // namespace Stratolance
