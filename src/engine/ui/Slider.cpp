/*
 * Turns a number in a range into a bar with an optional handle, and turns presses and drags back
 * into a number. Pointer input runs through Follow and SetNormalizedValue to SetValue, which fits
 * the number to the range, redraws and reports a real change. MakeParts creates or restyles the
 * parts, PlaceParts sizes them from the style, and Show then places fill and handle by the current
 * share of the range.
 */
#include "engine/ui/Control.h"
#include "engine/ui/Style.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<Slider> registered;
}

float Slider::Fitted(float wanted) const {
    // The limits may be given in either order: a range from 10 to 0 clamps to the same values as
    // one from 0 to 10.
    wanted = Clamp(wanted, std::min(minValue, maxValue), std::max(minValue, maxValue));
    return wholeNumbers ? std::round(wanted) : wanted;
}

void Slider::SetValue(float wanted) {
    float before = value;
    SetValueWithoutNotice(wanted);
    // Compares after fitting, so listeners hear only of real changes. With whole numbers and a
    // value of 2, asking for 2.3 reports nothing.
    if (value != before) OnValueChanged(value);
}

void Slider::SetValueWithoutNotice(float wanted) {
    wanted = Fitted(wanted);
    if (wanted == value) return;
    value = wanted;
    Show();
}

float Slider::NormalizedValue() const {
    return InverseLerp(minValue, maxValue, value);
}
void Slider::SetNormalizedValue(float share) {
    // In a range from 10 to 20, a share of 0.25 asks for 12.5. With whole numbers this becomes 13,
    // and NormalizedValue then returns 0.3.
    SetValue(Lerp(minValue, maxValue, share));
}

void Slider::SetRange(float min, float max) {
    minValue = min;
    maxValue = max;
    SetValue(value);
    // SetValue redraws only if the value changes. A value of 5 stays 5 when the range grows from
    // 0–10 to 0–20, but its share falls from 0.5 to 0.25.
    Show();
}

void Slider::SetWholeNumbers(bool wanted) {
    wholeNumbers = wanted;
    SetValue(value);
}

void Slider::SetFromRight(bool wanted) {
    fromRight = wanted;
    Show();
}

void Slider::MakeParts() {
    Control::MakeParts();
    const ControlStyle& look = Look();
    if (range && look.mark.empty()) range->Owner().DestroyNow();  // left over from the previous style
    // Parts are created only once. Later calls, for example after a change of style, keep them and
    // replace their pictures below.
    if (!fill && !handle && !look.fill.empty()) {
        background->SetColor(Color::Clear);  // the visible track is thinner than the area for touches
        track = &Part(Owner(), "Track", look.normal).GetRect();
        fill = &Part(track->Owner(), "Fill", look.fill).GetRect();
        if (!look.mark.empty()) {
            range = &RectTransform::Of(Entity::Create("Range", &Owner()));
            handle = &Part(range->Owner(), "Handle", look.mark).GetRect();
        }
    } else if (track && !look.fill.empty()) {  // left over from the previous style
        track->Owner().Get<Image>()->SetPicture(look.normal);
        fill->Owner().Get<Image>()->SetPicture(look.fill);
    }
    if (!handle) interactable = false;  // without a handle, it is a progress bar
    PlaceParts();
}

void Slider::PlaceParts() {
    const ControlStyle& look = Look();
    if (track) {
        // Uses the thickness from the style or, if that has none, the slider's own.
        float thickness = look.size.y - look.padding.Vertical();
        track->Fill();
        if (look.padding.Vertical() > 0) {
            // The anchors span the slider's whole length but lie on its middle line, so the
            // track's length follows the slider while its thickness stays fixed. A style of height
            // 72 with a padding of 12 above and below gives 48.
            track->SetAnchors(vertical ? Vector2{0.5f, 0} : Vector2{0, 0.5f},
                              vertical ? Vector2{0.5f, 1} : Vector2{1, 0.5f});
            track->SetSizeDelta(vertical ? Vector2{thickness, 0} : Vector2{0, thickness});
        }
    }
    if (range) {
        // Leaves room for the whole handle at both ends.
        float end = look.size.y / 2;
        // The handle's centre moves along the range. With a handle of 72, the range ends 36 before
        // each end of the slider, so the handle just reaches the end at a share of 0 or 1.
        vertical ? range->Fill(0, end, 0, end) : range->Fill(end, 0, end, 0);
        handle->SetSizeDelta({look.size.y, look.size.y});
    }
    Show();
}

void Slider::Show() {
    const float share = NormalizedValue();
    const bool mirrored = fromRight && !vertical;
    if (fill) {
        // The anchors alone set the filled length: a share of 0.25 covers the first quarter of the
        // track. Size and position are therefore reset to zero.
        fill->SetAnchors({0, 0}, vertical ? Vector2{1, share} : Vector2{share, 1});
        fill->SetSizeDelta({});
        fill->SetAnchoredPosition({});
        // Must follow the calls above, which set the unmirrored layout anew, so that each call of
        // Show mirrors exactly once.
        if (mirrored) fill->Mirror();
    }
    if (handle) {
        Vector2 place = vertical ? Vector2{0.5f, share} : Vector2{share, 0.5f};
        handle->SetAnchors(place, place);
        handle->SetAnchoredPosition({});
        if (mirrored) handle->Mirror();
    }
}

void Slider::Follow(const PointerData& pointer) {
    if (!CanInteract()) return;
    // Measures within the rectangle in which the handle or the fill moves, so that the shown
    // position matches the pointer. The slider's own rectangle serves if there is neither.
    const RectTransform* moves = handle ? handle->ParentRect() : fill ? fill->ParentRect() : nullptr;
    if (!moves) moves = &GetRect();
    Rect area = moves->LocalRect();
    Vector2 point = moves->FromScreen(pointer.position);
    const float across = InverseLerp(area.x, area.Right(), point.x);
    // Filling from the right reverses the share: a pointer at 0.2 from the left gives 0.8. A
    // vertical slider ignores this, as Show does.
    SetNormalizedValue(vertical ? InverseLerp(area.y, area.Top(), point.y) : fromRight ? 1 - across : across);
}

void Slider::OnPointerDown(const PointerData& pointer) {
    Control::OnPointerDown(pointer);
    // Moves the value to the pressed point at once, without waiting for a drag.
    Follow(pointer);
}
void Slider::OnDrag(const PointerData& pointer) {
    Follow(pointer);
}

void Slider::ShowState() {
    if (!IsActiveAndEnabled()) return;
    // A progress bar isn't interactive but must not look disabled.
    Color shade = handle ? ContentShade() : Color::White;
    for (RectTransform* part : {fill.Get(), handle.Get()}) {
        if (auto graphic = part ? part->Get<Graphic>() : nullptr) Shade(*graphic, shade);
    }
}

void Slider::Describe(Fields& fields) {
    Control::Describe(fields);
    fields("minValue", minValue)("maxValue", maxValue)("value", value)("wholeNumbers", wholeNumbers);
    fields("vertical", vertical)("fromRight", fromRight)("fill", fill)("handle", handle)("track", track)("range",
                                                                                                         range);
}

}  // namespace Engine
