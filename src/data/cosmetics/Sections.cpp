/*
 * Instantiates MakeSection for decals and paint jobs, for other sources to link against.
 */
#include "data/MakeSection.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"

namespace Stratolance {

template SectionPointer MakeSection<DecalData>();
template SectionPointer MakeSection<PaintJobData>();

}  // namespace Stratolance
