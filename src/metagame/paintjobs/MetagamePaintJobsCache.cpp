/*
 * Holds the owned paint jobs in a plain list that is searched from the start. The id and the
 * aircraft together identify an entry, so the same id may occur once for each aircraft.
 */
#include "metagame/paintjobs/MetagamePaintJobsCache.h"

#include "protocol/economy/paint_job.pb.h"

namespace Stratolance {

void MetagamePaintJobsCache::UpdateCache(const MessageList<protos::PaintJob>& messages) {
    paintJobs.clear();
    // If the messages repeat a pair of id and aircraft, the first one stays. Observers are
    // notified once, after the whole list is in place.
    for (auto& message : messages) AddWithoutNotify(MetagamePaintJob(message));
    NotifyObservers();
}

const MetagamePaintJob* MetagamePaintJobsCache::GetPaintJobByIdAndAircraftId(std::string_view id,
                                                                             std::string_view aircraftId) const {
    for (const MetagamePaintJob& paintJob : paintJobs) {
        if (paintJob.id == id && paintJob.aircraftId == aircraftId) return &paintJob;
    }
    return nullptr;
}
const MetagamePaintJob* MetagamePaintJobsCache::GetSelectedPaintJobForAircraft(std::string_view aircraftId) const {
    for (const MetagamePaintJob& paintJob : paintJobs) {
        if (paintJob.IsApplied(aircraftId)) return &paintJob;
    }
    return nullptr;
}

void MetagamePaintJobsCache::Add(const MetagamePaintJob& paintJob) {
    AddWithoutNotify(paintJob);
    NotifyObservers();
}
void MetagamePaintJobsCache::AddWithoutNotify(const MetagamePaintJob& paintJob) {
    if (!HasPaintJobByIdAndAircraftId(paintJob.id, paintJob.aircraftId)) paintJobs.push_back(paintJob);
}

void MetagamePaintJobsCache::Select(std::string_view id, std::string_view aircraftId) {
    for (MetagamePaintJob& paintJob : paintJobs) {
        // Assigning the comparison also clears the previous choice: if A is selected and B is
        // wanted, A becomes false and B true. An id that isn't owned leaves the aircraft without a
        // paint job.
        if (paintJob.aircraftId == aircraftId) paintJob.selected = paintJob.id == id;
    }
    NotifyObservers();
}

}  // namespace Stratolance
