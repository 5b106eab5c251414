/*
 * Animates properties of widgets by pairing a getter with a setter and leaving the course between
 * the two values to Change; Count builds its Tween directly. The lambdas capture the widget by
 * reference, so they act on the live object and must not run after it is gone.
 */
#include "engine/ui/Canvas.h"
#include "engine/ui/Change.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Engine {

using Detail::Change;

Tween Fade(CanvasGroup& group, float alpha, float seconds) {
    return Change(
        group, alpha, seconds, [&group] { return group.Alpha(); }, [&group](float value) { group.SetAlpha(value); });
}
Tween Fade(Graphic& graphic, float alpha, float seconds) {
    return Change(
        graphic, alpha, seconds, [&graphic] { return graphic.Alpha(); },
        [&graphic](float value) { graphic.SetAlpha(value); });
}
Tween Tint(Graphic& graphic, Color color, float seconds) {
    return Change(
        graphic, color, seconds, [&graphic] { return graphic.GetColor(); },
        [&graphic](Color value) { graphic.SetColor(value); });
}
Tween Fill(Image& image, float amount, float seconds) {
    return Change(
        image, amount, seconds, [&image] { return image.FillAmount(); },
        [&image](float value) { image.SetFillAmount(value); });
}
Tween Slide(Slider& slider, float value, float seconds) {
    return Change(
        slider, value, seconds, [&slider] { return slider.Value(); },
        [&slider](float between) { slider.SetValue(between); });
}
// Starts at `from`, whatever the text shows now. The scaled difference is rounded before it is
// added, so the text shows whole numbers: from 10 to 20 at t = 0.25, 2.5 rounds to 3 and the text
// is "13".
Tween Count(Text& text, int64_t from, int64_t to, float seconds) {
    return Tween(&text, seconds, {}, [&text, from, to](float t) {
        text.SetText(std::to_string(from + int64_t(std::round(double(to - from) * double(t)))));
    });
}

Tween MoveAnchored(RectTransform& rect, Vector2 position, float seconds) {
    return Change(
        rect, position, seconds, [&rect] { return rect.AnchoredPosition(); },
        [&rect](Vector2 value) { rect.SetAnchoredPosition(value); });
}
// Reads the current y at each step instead of keeping the initial one, so a MoveAnchoredY on the
// same rectangle can run at the same time.
Tween MoveAnchoredX(RectTransform& rect, float x, float seconds) {
    return Change(
        rect, x, seconds, [&rect] { return rect.AnchoredPosition().x; },
        [&rect](float value) { rect.SetAnchoredPosition({value, rect.AnchoredPosition().y}); });
}
Tween MoveAnchoredY(RectTransform& rect, float y, float seconds) {
    return Change(
        rect, y, seconds, [&rect] { return rect.AnchoredPosition().y; },
        [&rect](float value) { rect.SetAnchoredPosition({rect.AnchoredPosition().x, value}); });
}
Tween Resize(RectTransform& rect, Vector2 sizeDelta, float seconds) {
    return Change(
        rect, sizeDelta, seconds, [&rect] { return rect.SizeDelta(); },
        [&rect](Vector2 value) { rect.SetSizeDelta(value); });
}

}  // namespace Engine
