/*
 * Resizes a picture by area averaging. ScalePicture splits the part into one rectangle per target
 * pixel, and Average weighs each source pixel by the area it shares with that rectangle and by its
 * opacity.
 */
#include "engine/ui/text/ScalePicture.h"

#include <algorithm>

namespace Engine {
namespace {

/// Returns how much of a row or column lies between two places.
float Cover(float from, float to, int index) {
    // From 0.5 to 2.25, index 0 gives 0.5, index 1 gives 1 and index 2 gives 0.25.
    return std::min(to, float(index + 1)) - std::max(from, float(index));
}

Color Average(const Picture& picture, const Rect& part) {
    Color sum{0, 0, 0, 0};  // premultiplied by the opacity
    for (int y = std::max(int(part.y), 0); y < picture.height && float(y) < part.Top(); ++y) {
        const float high = Cover(part.y, part.Top(), y);
        for (int x = std::max(int(part.x), 0); x < picture.width && float(x) < part.Right(); ++x) {
            const Color color = UnpackColor(picture.At(x, y));
            const float share = high * Cover(part.x, part.Right(), x) * color.a;
            sum = {sum.r + color.r * share, sum.g + color.g * share, sum.b + color.b * share, sum.a + share};
        }
    }
    // Without any opacity there is no colour to recover, and the divisions below would be by zero.
    if (sum.a <= 0) return Color::Clear;
    // Opacity is divided by the whole area, so a rectangle half outside an opaque picture gets an
    // opacity of 0.5 but keeps its full colour.
    return {sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / (part.width * part.height)};
}

}  // namespace

Picture ScalePicture(const Picture& picture, const Rect& part, int width, int height) {
    Picture scaled(width, height);
    const Vector2 step{part.width / float(width), part.height / float(height)};
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const Rect replaced{part.x + float(x) * step.x, part.y + float(y) * step.y, step.x, step.y};
            scaled.At(x, y) = PackColor(Average(picture, replaced));
        }
    }
    return scaled;
}

}  // namespace Engine
