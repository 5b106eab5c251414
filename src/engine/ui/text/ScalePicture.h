#pragma once

#include "engine/base/Picture.h"

namespace Engine {

/// Returns a part of a picture at another size. Each pixel is the average of those that it replaces. The part may
/// extend beyond the picture, which is transparent there.
Picture ScalePicture(const Picture& picture, const Rect& part, int width, int height);

}  // namespace Engine
