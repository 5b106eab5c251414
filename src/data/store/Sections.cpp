/*
 * Explicitly instantiates MakeSection for AdsData, so that its code is generated here.
 */
#include "data/MakeSection.h"
#include "data/store/AdsData.h"

namespace Stratolance {

template SectionPointer MakeSection<AdsData>();

}  // namespace Stratolance
