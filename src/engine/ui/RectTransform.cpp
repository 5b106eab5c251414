/*
 * Turns anchors, pivot, offset and size delta into a rectangle's size and its entity's local
 * position. Setters bring the rectangle up to date with Refresh, edit `place` and call Apply,
 * which records the result in `applied`, `size` and `appliedPosition` and passes a changed shape
 * on to the children. Other code may move the entity directly: the difference between its local
 * position and `appliedPosition` then counts as a change of the anchored position.
 */
#include "engine/ui/RectTransform.h"

#include "engine/ui/InterfaceTree.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<RectTransform> registered;
const ComponentType& RectType() {
    static const ComponentType& type = ComponentTypeOf<RectTransform>();
    return type;
}
Vector2 Across(Vector2 low, Vector2 high, Vector2 share) {
    return low + (high - low) * share;
}
}  // namespace

// Compares the addresses of the type objects, so a component of another type doesn't match.
// Returns null if there is none.
RectTransform* RectTransform::Find(const Entity& entity) {
    const ComponentType* type = &RectType();
    for (auto& component : entity.Components()) {
        if (&component->Type() == type) return static_cast<RectTransform*>(component.get());
    }
    return nullptr;
}

RectTransform& RectTransform::Of(Entity& entity) {
    RectTransform* found = Find(entity);
    return found ? *found : entity.Add<RectTransform>();
}

// Looks only at the direct parent. If that has no RectTransform, the result is null and Apply
// counts the parent's size as zero.
RectTransform* RectTransform::ParentRect() const {
    return Owner().Parent() ? Find(*Owner().Parent()) : nullptr;
}

Canvas* RectTransform::GetCanvas() const {
    return Owner().GetInParents<Canvas>(true);
}

// The entity's local position is that of its pivot, relative to the parent's pivot.

Vector2 RectTransform::AnchorPoint(Vector2 parentSize, Vector2 parentPivot) const {
    // With anchors from 0 to 1, a pivot of 0.5 and a parent 200 wide whose pivot is 0, this gives
    // (0.5 - 0) * 200 = 100.
    return (Across(place.anchorMin, place.anchorMax, place.pivot) - parentPivot) * parentSize;
}

void RectTransform::Refresh() const {
    if (everApplied && place == applied) return;
    // The parent goes first because Apply reads its size.
    if (RectTransform* parent = ParentRect()) parent->Refresh();
    const_cast<RectTransform*>(this)->Apply();
}

/// Adopts the new position if other code has moved the entity.
void RectTransform::TakeMovement() {
    // Before the first Apply, there is no applied position to compare with.
    if (!everApplied) return;
    Vector3 local = Owner().LocalPosition();
    Vector2 movedBy = Vector2{local.x, local.y} - appliedPosition;
    if (movedBy == Vector2()) return;
    place.anchoredPosition += movedBy;
    // Both values move together, so that the next call doesn't count the same movement again.
    appliedPosition += movedBy;
}

void RectTransform::Apply() {
    TakeMovement();
    Vector3 local = Owner().LocalPosition();
    Vector2 newSize, newPosition;
    // A driven size replaces the one from the anchors, and the entity then stays where it is.
    if (!drivenSize) {
        const RectTransform* parent = ParentRect();
        Vector2 parentSize = parent ? parent->size : Vector2();
        newSize = (place.anchorMax - place.anchorMin) * parentSize + place.sizeDelta;
        newPosition = place.anchoredPosition + AnchorPoint(parentSize, parent ? parent->place.pivot : Vector2());
    } else {
        newSize = *drivenSize;
        newPosition = {local.x, local.y};
    }
    // The pivot counts as shape because the local rectangle starts at -size * pivot and children
    // are placed relative to it.
    bool reshaped = !everApplied || newSize != size || place.pivot != applied.pivot;
    size = newSize;
    applied = place;
    everApplied = true;
    appliedPosition = newPosition;
    if (newPosition != Vector2{local.x, local.y}) Owner().SetLocalPosition({newPosition.x, newPosition.y, local.z});
    // Children are placed relative to this entity, so a mere movement needs no work on them.
    if (!reshaped) return;
    for (Graphic* graphic = graphics; graphic; graphic = graphic->nextHere) graphic->Redraw();
    if (mask) InterfaceTree::Of(GetWorld()).LookChanged();
    if (layout) InterfaceTree::Of(GetWorld()).NeedsLayout(*layout);
    for (int i = 0; i < Owner().ChildCount(); ++i) {
        // If this rectangle grows from 200 to 300, a child with anchors from 0 to 1 and a size
        // delta of -20 grows from 180 to 280.
        if (RectTransform* child = Find(Owner().Child(i))) child->Apply();
    }
}

// Climbs to the nearest ancestor with a layout and tells it about the change. The search ends at
// the first ancestor that has neither a layout nor `control`.
void RectTransform::AskForRoom() {
    for (RectTransform* at = ParentRect(); at; at = at->ParentRect()) {
        if (at->layout) return at->layout->Changed();
        if (!at->control) return;  // other widgets don't depend on the size of their content
    }
}

void RectTransform::Drive(std::optional<Vector2> value) {
    drivenSize = value;
    Apply();
}

// Setting

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    Refresh();
    place.anchorMin = min;
    place.anchorMax = max;
    Apply();
}
void RectTransform::SetPivot(Vector2 value) {
    Refresh();
    place.pivot = value;
    Apply();
}

void RectTransform::SetPivotInPlace(Vector2 value) {
    // The edges must be read before the pivot changes. With edges at 0 and 100, a pivot going from
    // 0 to 1 moves the anchored position from 0 to 100, and the rectangle stays put.
    Vector2 min = OffsetMin(), max = OffsetMax();
    SetPivot(value);
    SetAnchoredPosition(Across(min, max, value));
}

Vector2 RectTransform::AnchoredPosition() const {
    Refresh();
    Vector3 local = Owner().LocalPosition();
    // Includes movement by other code that TakeMovement hasn't adopted yet, since Refresh returns
    // early if `place` is unchanged.
    return place.anchoredPosition + Vector2{local.x, local.y} - appliedPosition;
}
void RectTransform::SetAnchoredPosition(Vector2 value) {
    Refresh();
    Vector2 movedBy = value - AnchoredPosition();
    if (movedBy == Vector2()) return;
    Vector3 local = Owner().LocalPosition();
    // Setting both copies keeps `place` equal to `applied`, so the next Refresh has nothing to do.
    // Apply isn't needed, as the shape stays the same.
    place.anchoredPosition = applied.anchoredPosition = value;
    appliedPosition = Vector2{local.x, local.y} + movedBy;
    Owner().SetLocalPosition({appliedPosition.x, appliedPosition.y, local.z});
}

void RectTransform::SetSizeDelta(Vector2 value) {
    Refresh();
    if (place.sizeDelta == value) return;
    place.sizeDelta = value;
    Apply();
    AskForRoom();
}

Vector2 RectTransform::OffsetMin() const {
    // Distance of the lower left corner from the point of anchorMin in the parent.
    return AnchoredPosition() - place.sizeDelta * place.pivot;
}
Vector2 RectTransform::OffsetMax() const {
    return AnchoredPosition() + place.sizeDelta * (Vector2{1, 1} - place.pivot);
}
void RectTransform::SetOffsetMin(Vector2 value) {
    // The new size grows or shrinks around the pivot, so the opposite edge is read first and
    // restored by the position. With a pivot of 0.5 and edges at 0 and 100, a value of 20 gives a
    // size delta of 80 and a position of 60.
    Vector2 max = OffsetMax();
    SetSizeDelta(max - value);
    SetAnchoredPosition(Across(value, max, place.pivot));
}
void RectTransform::SetOffsetMax(Vector2 value) {
    Vector2 min = OffsetMin();
    SetSizeDelta(value - min);
    SetAnchoredPosition(Across(min, value, place.pivot));
}

Vector2 RectTransform::Size() const {
    Refresh();
    return size;
}
void RectTransform::SetSize(Vector2 value) {
    // Adds only the missing difference, which leaves the share from the anchors alone. At a size
    // delta of -20 and a size of 180, asking for 150 gives -50.
    SetSizeDelta(place.sizeDelta + value - Size());
}

void RectTransform::Dock(Side side, Vector2 dockedSize, Vector2 inset) {
    Vector2 share = ShareOf(side);
    place.anchorMin = place.anchorMax = place.pivot = share;
    place.sizeDelta = dockedSize;
    // The sign flips at the right and top, so that a positive inset points inwards there too.
    place.anchoredPosition = {share.x > 0.5f ? -inset.x : inset.x, share.y > 0.5f ? -inset.y : inset.y};
    Replace();
    AskForRoom();
}

void RectTransform::Mirror() {
    Refresh();
    place.pivot.x = 1 - place.pivot.x;
    // The new maximum is computed from the old minimum before the exchange hands back the old
    // maximum. Anchors 0.25 and 1 become 0 and 0.75.
    place.anchorMin.x = 1 - std::exchange(place.anchorMax.x, 1 - place.anchorMin.x);
    place.anchoredPosition.x = -place.anchoredPosition.x;
    Replace();
}

void RectTransform::Fill(float left, float top, float right, float bottom) {
    place.anchorMin = {0, 0};
    place.anchorMax = {1, 1};
    place.sizeDelta = {-left - right, -top - bottom};
    // Keeps the current pivot. With 10 left, 30 right, a pivot of 0.5 and a parent 200 wide, the
    // size delta is -40, the width 160 and the position 10 - 20 = -10.
    place.anchoredPosition = Vector2{left, bottom} + place.sizeDelta * place.pivot;
    Replace();
    AskForRoom();
}

/// Applies a completely new place. Unlike Apply, this discards earlier movements of the entity by other code.
void RectTransform::Replace() {
    if (RectTransform* parent = ParentRect()) parent->Refresh();
    Vector3 local = Owner().LocalPosition();
    // Makes TakeMovement find no difference in Apply, so the new anchored position is used exactly
    // as given.
    appliedPosition = {local.x, local.y};
    Apply();
}

// Corners

Rect RectTransform::LocalRect() const {
    Vector2 s = Size();
    return {-s.x * place.pivot.x, -s.y * place.pivot.y, s.x, s.y};
}

// The order is lower left, upper left, upper right, lower right.
std::array<Vector3, 4> RectTransform::LocalCorners() const {
    Rect r = LocalRect();
    return {Vector3{r.x, r.y, 0}, {r.x, r.Top(), 0}, {r.Right(), r.Top(), 0}, {r.Right(), r.y, 0}};
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
    auto corners = LocalCorners();
    for (Vector3& corner : corners) corner = Owner().TransformPoint(corner);
    return corners;
}

Vector2 RectTransform::FromScreen(Vector2 screenPoint) const {
    return InterfaceTree::Of(GetWorld()).ToLocal(*this, screenPoint);
}

bool RectTransform::Contains(Vector2 screenPoint) const {
    return LocalRect().Contains(FromScreen(screenPoint));
}

// Hooks

void RectTransform::Describe(Fields& fields) {
    // Adopts outside movement first, so that the described position matches where the entity is.
    TakeMovement();
    fields("anchorMin", place.anchorMin)("anchorMax", place.anchorMax)("pivot", place.pivot);
    fields("anchoredPosition", place.anchoredPosition)("sizeDelta", place.sizeDelta);
}

void RectTransform::OnCreate() {
    Refresh();
}
void RectTransform::OnEnable() {
    InterfaceTree::Of(GetWorld()).OrderChanged();
}
void RectTransform::OnDisable() {
    InterfaceTree::Of(GetWorld()).OrderChanged();
}
void RectTransform::OnParentChanged() {
    // The anchors now refer to another parent, so size and position are computed again.
    if (everApplied) Apply();
}
void RectTransform::OnChildrenChanged() {
    InterfaceTree::Of(GetWorld()).OrderChanged();
    if (layout) layout->Changed();
}

Side Mirrored(Side side) {
    switch (side) {
        case Side::Left:
            return Side::Right;
        case Side::Right:
            return Side::Left;
        case Side::TopLeft:
            return Side::TopRight;
        case Side::TopRight:
            return Side::TopLeft;
        case Side::BottomLeft:
            return Side::BottomRight;
        case Side::BottomRight:
            return Side::BottomLeft;
        // Top, bottom and the centre lie on the mirror axis and stay the same.
        default:
            return side;
    }
}

// Gives the side as a fraction of width and height, from the lower left. Dock uses it for both
// anchors and the pivot.
Vector2 ShareOf(Side side) {
    switch (side) {
        case Side::Left:
            return {0, 0.5f};
        case Side::Right:
            return {1, 0.5f};
        case Side::Top:
            return {0.5f, 1};
        case Side::Bottom:
            return {0.5f, 0};
        case Side::TopLeft:
            return {0, 1};
        case Side::TopRight:
            return {1, 1};
        case Side::BottomLeft:
            return {0, 0};
        case Side::BottomRight:
            return {1, 0};
        default:
            return {0.5f, 0.5f};
    }
}

}  // namespace Engine
