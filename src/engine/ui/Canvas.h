#pragma once

#include "engine/base/Event.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

class Camera;

/// A surface that widgets are drawn on. Each widget needs a canvas on an entity above it. Canvases with a higher
/// sorting order cover those with a lower one; if it is equal, the order in the scene decides. World positions on an
/// overlay canvas are pixels of the screen.
class Canvas final : public Component {
public:
    enum class Mode : uint8_t {
        Overlay,  // covers the whole screen, above everything else
        Camera,   // like Overlay, but below all overlays, and shown only while its camera is enabled
        World     // part of the 3D scene, at its entity's position and with the size of its rectangle
    };

    Mode GetMode() const { return mode; }
    void SetMode(Mode value);
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value);
    /// Only matters if there is another canvas above this one in the hierarchy. If true, this canvas has its own place
    /// in the sorting order; if false, it is drawn as a part of the other canvas.
    bool OverridesSorting() const { return overridesSorting; }
    void SetOverridesSorting(bool value);

    /// Returns the enabled camera that shows the canvas in the modes Camera and World, or null if there is none.
    const Camera* ShownBy() const;

    /// Returns the number of screen pixels per unit. It is chosen so that at least the reference size fits on the
    /// screen.
    float ScaleFactor() const { return scaleFactor; }
    void SetReferenceSize(Vector2 value);

    /// If false, pointers ignore all widgets on this canvas.
    bool ReceivesPointers() const { return receivesPointers; }
    void SetReceivesPointers(bool value) { receivesPointers = value; }

    /// Adapts to the screen's size. Called automatically when the size changes.
    void FitScreen();
    /// Returns true if the canvas is drawn on its own, not as a part of another canvas.
    bool IsRoot() const;
    /// Returns the topmost canvas above this one, which determines its mode and scale, or this canvas if there is none.
    const Canvas& Outermost() const;

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnParentChanged() override;

private:
    friend class InterfaceTree;

    Mode mode = Mode::Overlay;
    int sortingOrder = 0;
    bool overridesSorting = false;
    bool receivesPointers = true;
    Ref<Entity> camera;  // null for the main camera
    Vector2 referenceSize{1920, 1080};
    float scaleFactor = 1;
    Subscription screenChanged;
};

/// Sets the opacity and the reaction to touches for its entity and everything below it.
class CanvasGroup final : public Component {
public:
    /// Opacity, from 0 (invisible) to 1.
    float Alpha() const { return alpha; }
    void SetAlpha(float value);
    /// If false, all controls in the group are disabled.
    bool Interactable() const { return interactable; }
    void SetInteractable(bool value);
    /// While held, all controls in the group ignore the player but keep their look, so that a short wait doesn't make
    /// them flash. The hold ends when Release was called as often as Hold.
    bool IsHeld() const { return holds > 0; }
    void Hold() { ++holds; }
    void Release() { --holds; }
    /// If false, pointers pass through the group to the widgets behind it.
    bool BlocksRaycasts() const { return blocksRaycasts; }
    void SetBlocksRaycasts(bool value) { blocksRaycasts = value; }
    /// If true, the groups above this one don't affect it.
    bool IgnoresParentGroups() const { return ignoresParentGroups; }
    void SetIgnoresParentGroups(bool value);

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    /// Updates the look of all controls in the group after they may have been enabled or disabled.
    void ShowStates();
    static void ShowStates(Entity& entity);

    float alpha = 1;
    bool interactable = true, blocksRaycasts = true, ignoresParentGroups = false;
    int holds = 0;
};

}  // namespace Engine
