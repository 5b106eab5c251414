#pragma once

#include "data/cosmetics/PaintJob.h"

namespace Stratolance {

/// Returns the name of the aircraft's picture with this paint job. Pass null for the aircraft's original colours.
inline std::string PaintedThumbnail(const std::string& aircraftId, const PaintJob* paintJob) {
    return aircraftId + (paintJob ? "+" + paintJob->TextureReference() : "") + "_Thumbnail";
}

}  // namespace Stratolance
