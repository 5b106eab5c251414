/*
 * Instantiates MakeSection for the aircraft catalogue and the store order, so that other source
 * files can link to them.
 */
#include "data/MakeSection.h"
#include "data/aircraft/AircraftData.h"
#include "data/aircraft/JetStoreOrderData.h"

namespace Stratolance {

template SectionPointer MakeSection<AircraftData>();
template SectionPointer MakeSection<JetStoreOrderData>();

}  // namespace Stratolance
