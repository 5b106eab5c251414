/*
 * Instantiates MakeSection for the configuration classes of the events, so that its code for them
 * is generated here; a further class needs its own line.
 */
#include "data/MakeSection.h"
#include "data/events/ArmsRaceData.h"
#include "data/events/EventsData.h"
#include "data/events/SeasonalEventsData.h"
#include "data/events/StratoConquestData.h"
#include "data/events/StratoCupData.h"

namespace Stratolance {

template SectionPointer MakeSection<ArmsRaceData>();
template SectionPointer MakeSection<EventsData>();
template SectionPointer MakeSection<SeasonalEventsData>();
template SectionPointer MakeSection<StratoConquestData>();
template SectionPointer MakeSection<StratoCupData>();

}  // namespace Stratolance
