/*
 * Packs four checked components into one colour value.
 */
#include "libs/html/values/RColor.h"

#include <stdexcept>

namespace Html {

RColor RColor::FromArgb(int alpha, int red, int green, int blue) {
    for (int component : {alpha, red, green, blue}) {
        if (component < 0 || component > 255) throw std::invalid_argument("InvalidEx2BoundArgument");
    }
    // Each component is widened before the shift, because 255 << 24 doesn't fit into an int.
    return RColor(int64_t(alpha) << 24 | int64_t(red) << 16 | int64_t(green) << 8 | int64_t(blue));
}

}  // namespace Html
