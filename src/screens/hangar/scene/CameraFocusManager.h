#pragma once

#include "screens/hangar/scene/FocusCameras.h"

namespace Stratolance {

/// Switches the hangar's camera from one view to another. Remembers the order of the views, because returning to a view
/// sounds and moves differently from opening a new one. Must be on the camera's entity, like the views.
class CameraFocusManager final : public Engine::Component {
public:
    Engine::Ref<HangarCamera> hangarCamera;
    Engine::Ref<UpgradeCamera> upgradeCamera;
    Engine::Ref<LootboxInventoryCamera> lootboxInventoryCamera, lootboxInventoryWithSlot5Camera;
    Engine::Ref<CustomizationsCamera> customizationsCamera;
    Engine::Ref<ScreenshotCamera> screenshotCamera;
    /// The lootbox shelf and the things around it. Hidden in views that are only about the aircraft.
    std::vector<Engine::Ref<Engine::Entity>> shelf;
    /// Seconds that the camera takes to return to a view.
    float transitionTime = 1;

    void ChangeFocusToHangar() { FocusOnHangar(true); }
    void ChangeFocusToAircrafts() { FocusOnHangar(false); }
    /// Choose the part with UpgradeCamera::SetPartView afterwards.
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

    /// The views that led to the current one, which is the last.
    std::vector<MovableCamera*> states;
    bool hangarHasShelf = true;
};

}  // namespace Stratolance
