#pragma once

#include "data/cosmetics/PaintJob.h"

namespace Stratolance {

/// The name of an aircraft's picture in a paint job; null for its own colours.
inline std::string PaintedThumbnail(const std::string& aircraftId, const PaintJob* paintJob) {
    return aircraftId + (paintJob ? "+" + paintJob->TextureReference() : "") + "_Thumbnail";
}

}  // namespace Stratolance
