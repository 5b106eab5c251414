#include "engine/ui/ScrollArea.h"

#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Mask.h"
#include "engine/ui/text/ContentText.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<ScrollArea> registered;

/// Speed below which a movement ends, in units per second.
constexpr float Standstill = 1;

/// Returns how far content moves if a finger drags it beyond its end. The farther, the harder it gets.
float Resist(float beyond, float length) {
    if (length <= 0) return 0;
    float share = 1 - 1 / (std::abs(beyond) * 0.55f / length + 1);
    return std::copysign(share * length, beyond);
}

/// Moves a value like a critically damped spring, which gets close to its target in about the given time.
float Spring(float from, float to, float& velocity, float seconds, float delta) {
    float omega = 2 / std::max(seconds, 1e-4f), x = omega * delta;
    float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    float distance = from - to, change = (velocity + omega * distance) * delta;
    velocity = (velocity - omega * change) * decay;
    float result = to + (distance + change) * decay;
    if ((to > from) == (result > to)) {  // arrived
        velocity = 0;
        return to;
    }
    return result;
}

/// Returns how far the content must move along one axis to leave no gap. Content shorter than the window is aligned by
/// its pivot.
float GapOf(float low, float high, float size, float pivot) {
    float missing = size - (high - low);
    if (missing > 0) {
        low -= missing * pivot;
        high += missing * (1 - pivot);
    }
    if (low > 0.001f) return -low;
    return high < size - 0.001f ? size - high : 0;
}
}  // namespace

void ScrollArea::MakeParts() {
    if (!viewport && !content) {
        Entity& window = Entity::Create("Viewport", &Owner());
        RectTransform::Of(window).Fill();
        window.Add<Mask>();
        window.Add<Image>().SetColor(Color::Clear);  // catches drags that begin between the widgets
        viewport = &RectTransform::Of(window);
    }
    if (!content) {
        RectTransform& moving = RectTransform::Of(Entity::Create("Content", &Viewport().Owner()));
        bool across = horizontal && !vertical;
        moving.SetPivot(across ? Vector2{0, 0.5f} : Vector2{0, 1});
        moving.SetAnchors(across ? Vector2{0, 0} : Vector2{0, 1}, across ? Vector2{0, 1} : Vector2{1, 1});
        moving.SetSizeDelta({});
        moving.SetAnchoredPosition({});
        content = &moving;
    }
}

RectTransform& ScrollArea::Viewport() const {
    return viewport ? *viewport : RectTransform::Of(Owner());
}

/// Returns the content's rectangle, relative to the lower left corner of the window.
Rect ScrollArea::ContentArea() const {
    const RectTransform& window = Viewport();
    Rect frame = window.LocalRect(), inner = content->LocalRect();
    auto seen = [&](Vector2 corner) {
        Vector3 place =
            content->Owner().Parent() == &window.Owner()
                ? content->Owner().LocalPosition() + Scale({corner.x, corner.y, 0}, content->Owner().LocalScale())
                : window.Owner().InverseTransformPoint(content->Owner().TransformPoint({corner.x, corner.y, 0}));
        return Vector2{place.x - frame.x, place.y - frame.y};
    };
    Vector2 low = seen({inner.x, inner.y}), high = seen({inner.Right(), inner.Top()});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Vector2 ScrollArea::Gap(Vector2 movement) const {
    if (!content) return {};
    Rect area = ContentArea();
    Vector2 window = Viewport().Size(), pivot = content->Pivot(), gap;
    if (horizontal) gap.x = GapOf(area.x + movement.x, area.Right() + movement.x, window.x, pivot.x);
    if (vertical) gap.y = GapOf(area.y + movement.y, area.Top() + movement.y, window.y, pivot.y);
    return gap;
}

Vector2 ScrollArea::NormalizedPosition() const {
    if (!content) return {0, 1};
    LayOutNow(Owner());
    Rect area = ContentArea();
    Vector2 window = Viewport().Size();
    auto share = [](float low, float length, float visible) {
        if (length <= visible + 0.001f) return low < 0 ? 1.0f : 0.0f;
        return -low / (length - visible);
    };
    return {share(area.x, area.width, window.x), share(area.y, area.height, window.y)};
}

void ScrollArea::SetNormalizedPosition(Vector2 value) {
    if (!content) return;
    LayOutNow(Owner());
    Rect area = ContentArea();
    Vector2 window = Viewport().Size(), position = content->AnchoredPosition();
    if (area.width > window.x) position.x -= value.x * (area.width - window.x) + area.x;
    if (area.height > window.y) position.y -= value.y * (area.height - window.y) + area.y;
    velocity = {};
    content->SetAnchoredPosition(position);
}
void ScrollArea::SetHorizontalPosition(float value) {
    SetNormalizedPosition({value, NormalizedPosition().y});
}
void ScrollArea::SetVerticalPosition(float value) {
    SetNormalizedPosition({NormalizedPosition().x, value});
}

void ScrollArea::MoveContent(Vector2 position) {
    Vector2 now = content->AnchoredPosition();
    content->SetAnchoredPosition({horizontal ? position.x : now.x, vertical ? position.y : now.y});
}

// Drags

void ScrollArea::OnTouched(const PointerData&) {
    velocity = {};
}

/// Leaves movements along the other axis to a scroll area around this one. Doesn't drag content that fits, so that
/// players with an unsteady hand can press its buttons.
bool ScrollArea::WantsDrag(const PointerData& pointer) {
    if (!content) return false;
    const Vector2 moved = pointer.position - pointer.pressPosition, window = Viewport().Size();
    const bool across = std::abs(moved.x) > std::abs(moved.y);
    const Rect area = ContentArea();
    return across ? horizontal && area.width > window.x + 0.001f : vertical && area.height > window.y + 0.001f;
}

void ScrollArea::OnBeginDrag(const PointerData& pointer) {
    dragging = true;
    // Starts at the current position, not where the pointer was pressed, so that the content doesn't jump.
    dragStart = Viewport().FromScreen(pointer.position);
    contentStart = content->AnchoredPosition();
    OnDragBegun();
}

void ScrollArea::OnDrag(const PointerData& pointer) {
    if (!dragging || !content) return;
    Vector2 position = contentStart + Viewport().FromScreen(pointer.position) - dragStart;
    Vector2 beyond = Gap(position - content->AnchoredPosition());
    position += beyond;
    if (edge == Edge::Elastic) {
        Vector2 window = Viewport().Size();
        position -= Vector2{Resist(beyond.x, window.x), Resist(beyond.y, window.y)};
    }
    MoveContent(position);
}

void ScrollArea::OnEndDrag(const PointerData&) {
    dragging = false;
    OnDragEnded();
}

void ScrollArea::OnScroll(const PointerData& pointer) {
    if (!content) return;
    Vector2 steps = pointer.scroll;
    const float pivot = content->Pivot().x;
    const bool fromRight = pivot == 0.5f ? ReadsFromRight(GetWorld()) : pivot > 0.5f;
    if (horizontal && !vertical && steps.x == 0) steps.x = fromRight ? steps.y : -steps.y;
    Vector2 movement = Vector2{-steps.x, -steps.y} * scrollSensitivity;
    if (!horizontal) movement.x = 0;
    if (!vertical) movement.y = 0;
    // Desktops report 10 to 15 pixels on a touchpad as a whole step of a mouse wheel, so two fingers would throw a list
    // with large steps to its end.
    const float distance = std::max(std::abs(movement.x), std::abs(movement.y));
    if (distance > wheelReserve) movement = movement * (wheelReserve / distance);
    wheelReserve = std::max(wheelReserve - distance, 0.0f);
    velocity = {};
    MoveContent(content->AnchoredPosition() + movement + Gap(movement));
}

// Frames

void ScrollArea::OnCreate() {
    MakeParts();
}

void ScrollArea::OnDisable() {
    dragging = false;
    velocity = {};
}

void ScrollArea::Swing(float seconds) {
    Vector2 gap = Gap(), position = content->AnchoredPosition();
    if (gap == Vector2() && velocity == Vector2()) return;
    auto move = [&](float& at, float& speed, float missing) {
        if (edge == Edge::Elastic && missing != 0) {
            at = Spring(at, at + missing, speed, elasticity, seconds);
        } else if (inertia) {
            speed *= std::pow(deceleration, seconds);
            at += speed * seconds;
        } else {
            speed = 0;
        }
        if (std::abs(speed) < Standstill) {
            speed = 0;
            if (edge == Edge::Elastic && std::abs(missing) < 0.5f) at += missing;
        }
    };
    Vector2 before = position;
    move(position.x, velocity.x, gap.x);
    move(position.y, velocity.y, gap.y);
    if (edge == Edge::Clamped) position += Gap(position - before);
    MoveContent(position);
}

void ScrollArea::OnLateFrame() {
    if (!content) return;
    float seconds = GetWorld().Time().UnscaledDelta();
    constexpr float WheelSpeed = 4800;
    wheelReserve = std::min(wheelReserve + WheelSpeed * seconds, LongestWheelTurn);
    if (seconds > 0) {
        if (!dragging) {
            Swing(seconds);
        } else if (inertia) {
            Vector2 speed = (content->AnchoredPosition() - shown.position) / seconds;
            velocity = Lerp(velocity, speed, seconds * 20);
        }
    }
    Shown now{content->AnchoredPosition(), content->Size(), Viewport().Size()};
    if (now == shown) return;
    shown = now;
    OnValueChanged(NormalizedPosition());
}

void ScrollArea::Describe(Fields& fields) {
    fields("content", content)("viewport", viewport)("horizontal", horizontal)("vertical", vertical)("edge", edge);
    fields("inertia", inertia)("deceleration", deceleration)("elasticity", elasticity);
    fields("scrollSensitivity", scrollSensitivity);
}

}  // namespace Engine
