#pragma once

#include "data/cosmetics/PaintJob.h"

namespace Stratolance {

/// Returns the name of the picture that shows an aircraft's model in a paint job, or without one in its original
/// colours.
inline std::string PaintedThumbnail(const std::string& prefabIdentifier, const PaintJob* paintJob = nullptr) {
    return prefabIdentifier + (paintJob ? "+" + paintJob->TextureReference() : "") + "_Thumbnail";
}

}  // namespace Stratolance
