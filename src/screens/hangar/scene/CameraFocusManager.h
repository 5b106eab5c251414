#pragma once

#include "screens/hangar/scene/FocusCameras.h"

namespace Stratolance {

/// Leads the hangar's camera from view to view, remembers the way, and flies it back to where it stood when the player
/// returns. Stands on the camera's object, with the views.
class CameraFocusManager final : public Engine::Component {
public:
    Engine::Ref<HangarCamera> hangarCamera;
    Engine::Ref<UpgradeCamera> upgradeCamera;
    Engine::Ref<LootboxInventoryCamera> lootboxInventoryCamera, lootboxInventoryWithSlot5Camera;
    Engine::Ref<CustomizationsCamera> customizationsCamera;
    Engine::Ref<ScreenshotCamera> screenshotCamera;
    /// With what belongs to it. Where only the aircraft matters it would stand around like a stage set.
    std::vector<Engine::Ref<Engine::Entity>> shelf;
    /// Of a way back, in seconds.
    float transitionTime = 1;
    Engine::Curve animationCurve = Engine::Curve::EaseInOut();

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
    struct State {
        Engine::Ref<MovableCamera> camera;
        // Where it was left
        Engine::Vector3 position;
        Engine::Quaternion rotation;

        IFocusableCamera& View() const { return dynamic_cast<IFocusableCamera&>(*camera); }
    };

    void FocusOnHangar(bool withShelf);
    void ChangeFocusTo(MovableCamera& target);
    void Activate(const State& state);
    void ShowShelf(bool visible);
    Engine::Routine Recover(State state);

    /// The way to the present view, which is the last one.
    std::vector<State> states;
    bool hangarHasShelf = true;
    Engine::RoutineHandle recovering;
};

}  // namespace Stratolance
