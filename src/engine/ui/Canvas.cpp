/*
 * Fits outermost screen canvases to the screen and passes changes on to the interface tree and the
 * controls below a group. FitScreen does the sizing: creation, a new mode, reference size or
 * parent, and changes of the screen size all lead to it. Canvases are listed in the InterfaceTree
 * while enabled, and setters that affect drawing report to it. A CanvasGroup is found through its
 * RectTransform and walks down its entities to refresh their controls.
 */
#include "engine/ui/Canvas.h"

#include "engine/render/Camera.h"
#include "engine/ui/Control.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/Screen.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<Canvas, CanvasGroup> registered;
}

bool Canvas::IsRoot() const {
    return overridesSorting || !Owner().Parent() || !Owner().Parent()->GetInParents<Canvas>(true);
}

const Canvas& Canvas::Outermost() const {
    // Walks past canvases that override sorting, unlike IsRoot, because mode and scale come from
    // the topmost one. Each search starts at the parent so that a canvas can't find itself.
    const Canvas* outermost = this;
    while (Entity* parent = outermost->Owner().Parent()) {
        const Canvas* outer = parent->GetInParents<Canvas>(true);
        if (!outer) break;
        outermost = outer;
    }
    return *outermost;
}

const Camera* Canvas::ShownBy() const {
    // The main camera stands in only if no entity is assigned. An assigned camera that is disabled
    // gives null.
    const Camera* shown = camera ? camera->Get<Camera>() : Camera::Main();
    return shown && shown->IsActiveAndEnabled() ? shown : nullptr;
}

void Canvas::SetMode(Mode value) {
    mode = value;
    FitScreen();
    InterfaceTree::Of(GetWorld()).OrderChanged();
}

void Canvas::SetSortingOrder(int value) {
    if (sortingOrder == value) return;
    sortingOrder = value;
    InterfaceTree::Of(GetWorld()).OrderChanged();
}

void Canvas::SetOverridesSorting(bool value) {
    overridesSorting = value;
    InterfaceTree::Of(GetWorld()).OrderChanged();
}

void Canvas::SetReferenceSize(Vector2 value) {
    referenceSize = value;
    FitScreen();
}

void Canvas::FitScreen() {
    RectTransform& rect = RectTransform::Of(Owner());
    Canvas* outer = Owner().Parent() ? Owner().Parent()->GetInParents<Canvas>(true) : nullptr;
    if (outer || mode == Mode::World) {
        scaleFactor = outer ? outer->scaleFactor : 1;
        rect.Drive(std::nullopt);
        return;
    }
    Vector2 screen = Screen::Of(GetWorld()).Size();
    // The smaller ratio makes both reference sides fit: 2400 by 1080 pixels with a reference of
    // 1920 by 1080 give min(1.25, 1) = 1 and a rectangle of 2400 by 1080 units. The floor prevents
    // a division by zero if the screen has no size.
    scaleFactor = std::max(std::min(screen.x / referenceSize.x, screen.y / referenceSize.y), 1e-3f);
    rect.Drive(screen / scaleFactor);
    Vector2 center = screen * rect.Pivot();
    Owner().SetPlace({center.x, center.y, 0}, Quaternion());
    Vector3 above = Owner().Parent() ? Owner().Parent()->LossyScale() : Vector3::One;
    // Divides out the scale of the parents: a factor of 1.5 below a parent scaled by 2 becomes
    // 0.75. An axis scaled to zero can't be divided out and takes the plain factor.
    auto share = [&](float scale) { return scale == 0 ? scaleFactor : scaleFactor / scale; };
    Owner().SetLocalScale({share(above.x), share(above.y), share(above.z)});
}

void Canvas::Describe(Fields& fields) {
    fields("mode", mode)("sortingOrder", sortingOrder)("overridesSorting", overridesSorting)("camera", camera);
    fields("receivesPointers", receivesPointers)("referenceSize", referenceSize);
}

void Canvas::OnCreate() {
    RectTransform::Of(Owner()).canvas = this;
    FitScreen();
    screenChanged = Screen::Of(GetWorld()).OnChanged.Subscribe([this] { FitScreen(); });
}
void Canvas::OnEnable() {
    InterfaceTree::Of(GetWorld()).AddCanvas(*this);
}
void Canvas::OnDisable() {
    InterfaceTree::Of(GetWorld()).RemoveCanvas(*this);
}
void Canvas::OnDestroy() {
    RectTransform::Of(Owner()).canvas = nullptr;
}
void Canvas::OnParentChanged() {
    FitScreen();
}

void CanvasGroup::ShowStates() {
    ShowStates(Owner());
}
void CanvasGroup::ShowStates(Entity& entity) {
    if (RectTransform* rect = RectTransform::Find(entity); rect && rect->control) rect->control->ShowState();
    for (int i = 0; i < entity.ChildCount(); ++i) ShowStates(entity.Child(i));
}

void CanvasGroup::SetAlpha(float value) {
    if (alpha == value) return;
    alpha = value;
    InterfaceTree::Of(GetWorld()).LookChanged();
}

void CanvasGroup::SetInteractable(bool value) {
    if (interactable == value) return;
    interactable = value;
    ShowStates();
}

void CanvasGroup::SetIgnoresParentGroups(bool value) {
    ignoresParentGroups = value;
    InterfaceTree::Of(GetWorld()).OrderChanged();
    ShowStates();
}

void CanvasGroup::Describe(Fields& fields) {
    fields("alpha", alpha)("interactable", interactable)("blocksRaycasts", blocksRaycasts);
    fields("ignoresParentGroups", ignoresParentGroups);
}

void CanvasGroup::OnEnable() {
    // Must come before ShowStates, because controls find their groups through this pointer.
    // OnDisable clears it first for the same reason.
    RectTransform::Of(Owner()).group = this;
    InterfaceTree::Of(GetWorld()).OrderChanged();
    if (!interactable) ShowStates();
}
void CanvasGroup::OnDisable() {
    RectTransform::Of(Owner()).group = nullptr;
    InterfaceTree::Of(GetWorld()).OrderChanged();
    if (!interactable) ShowStates();
}

}  // namespace Engine
