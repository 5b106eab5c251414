#pragma once

#include "engine/base/Event.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

class Camera;

/// A surface that widgets are drawn on; every widget needs one above it. Canvases are drawn in order of their sorting
/// order, equal ones in the order of the scene. An overlay covers the whole screen, in units that suit its size: its
/// world positions are pixels of the screen.
class Canvas final : public Component {
public:
    enum class Mode : uint8_t {
        Overlay,  // over everything, as large as the screen
        Camera,   // as large as the view of one camera, drawn after what that camera sees
        World     // stands in the scene where its entity stands, as large as its rectangle says
    };

    Mode GetMode() const { return mode; }
    void SetMode(Mode value);
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value);
    /// A canvas below another one is drawn as a part of it, unless it has a sorting order of its own.
    bool OverridesSorting() const { return overridesSorting; }
    void SetOverridesSorting(bool value);

    /// The camera that shows it, for the other two modes, while it is on; null when there is none.
    const Camera* ShownBy() const;

    /// Pixels of the screen per unit, so that at least the reference size fits on the screen.
    float ScaleFactor() const { return scaleFactor; }
    void SetReferenceSize(Vector2 value);

    /// Whether pointers reach its widgets.
    bool ReceivesPointers() const { return receivesPointers; }
    void SetReceivesPointers(bool value) { receivesPointers = value; }

    /// Takes the screen's size; happens by itself whenever that changes.
    void FitScreen();
    /// Not part of another one, or sorted on its own.
    bool IsRoot() const;
    /// The one that this one is laid out in, or itself.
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
    Ref<Entity> camera;  // none means the main one
    Vector2 referenceSize{1920, 1080};
    float scaleFactor = 1;
    Subscription screenChanged;
};

/// Fades, locks or opens to touches everything on its entity and below, as one.
class CanvasGroup final : public Component {
public:
    /// From 0, invisible, to 1.
    float Alpha() const { return alpha; }
    void SetAlpha(float value);
    /// Whether controls react.
    bool Interactable() const { return interactable; }
    void SetInteractable(bool value);
    /// Whether its widgets stop pointers; otherwise what lies behind gets them.
    bool BlocksRaycasts() const { return blocksRaycasts; }
    void SetBlocksRaycasts(bool value) { blocksRaycasts = value; }
    /// Leaves the groups above out of account.
    bool IgnoresParentGroups() const { return ignoresParentGroups; }
    void SetIgnoresParentGroups(bool value);

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    /// The controls below may have become usable, or useless.
    void ShowStates();
    static void ShowStates(Entity& entity);

    float alpha = 1;
    bool interactable = true, blocksRaycasts = true, ignoresParentGroups = false;
};

}  // namespace Engine
