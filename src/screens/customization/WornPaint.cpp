/*
 * Turns the ids that the caches hold for an aircraft into the decals and paint job that the hangar
 * jet can show.
 */
#include "screens/customization/WornPaint.h"

#include "data/GameCollections.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"

namespace Stratolance {

AircraftPaint WornPaint(const MetagameCacheCollection& caches, const GameCollections& collections,
                        const std::string& aircraftId) {
    const MetagamePaintJob* paintJob = caches.paintJobs->GetSelectedPaintJobForAircraft(aircraftId);
    // The paint job is null if none is selected.
    return {collections.decals.BuildListByIds(caches.decals->GetSelectedAndActiveDecals(aircraftId)),
            paintJob ? collections.paintJobs.GetPaintJobById(paintJob->id) : nullptr};
}

}  // namespace Stratolance
