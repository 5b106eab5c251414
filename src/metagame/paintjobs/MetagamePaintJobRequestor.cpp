/*
 * Asks the server to change the paint job of the selected aircraft and repeats the change in the
 * cache once the server agrees. The caller's success callback runs after the cache update, so it
 * already sees the new state. A failed request leaves the cache as it was.
 */
#include "metagame/paintjobs/MetagamePaintJobRequestor.h"

#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "protocol/economy/select_paint_job.pb.h"

namespace Stratolance {

void MetagamePaintJobRequestor::Select(const std::string& paintJobId, OnSuccess<> success, OnFailure failure) {
    protos::SelectPaintJobArgs args;
    args.set_paint_job_id(paintJobId);
    // Remember the aircraft: the player may select another one before the answer arrives.
    auto selected = [=, this, aircraftId = caches.aircrafts->SelectedAircraftId()] {
        caches.paintJobs->Select(paintJobId, aircraftId);
        success();
    };
    Request("metagame.paintJobHandler.select", args, selected, std::move(failure));
}

void MetagamePaintJobRequestor::Unselect(const std::string& paintJobId, OnSuccess<> success, OnFailure failure) {
    protos::SelectPaintJobArgs args;
    args.set_paint_job_id(paintJobId);
    auto unselected = [=, this, aircraftId = caches.aircrafts->SelectedAircraftId()] {
        // The id goes only to the server. The cache clears whatever the aircraft wears by now,
        // even if that is a different paint job.
        caches.paintJobs->UnselectAllFromAircraft(aircraftId);
        success();
    };
    Request("metagame.paintJobHandler.unselect", args, unselected, std::move(failure));
}

void MetagamePaintJobRequestor::UnlockAllPaintJobs(OnSuccess<> success, OnFailure failure) {
    Request("metagame.paintJobCheatsHandler.unlockAllPaintJobs", nullptr, std::move(success), std::move(failure));
}

}  // namespace Stratolance
