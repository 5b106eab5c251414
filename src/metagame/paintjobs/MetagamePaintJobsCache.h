#pragma once

#include <string_view>
#include <vector>

#include "data/cosmetics/MetagamePaintJob.h"
#include "metagame/cache/MetagameCache.h"

namespace Stratolance {

/// The paint jobs that the player owns. Each is for one aircraft, and an aircraft can wear only one at a time.
class MetagamePaintJobsCache final : public MetagameCache<MetagamePaintJobsCache> {
public:
    void UpdateCache(const MessageList<protos::PaintJob>& messages);

    const std::vector<MetagamePaintJob>& OwnedPaintJobs() const { return paintJobs; }

    // The following functions return null if there is no such paint job. The pointers are valid until the next change
    // of the cache.

    const MetagamePaintJob* GetPaintJobByIdAndAircraftId(std::string_view id, std::string_view aircraftId) const;
    bool HasPaintJobByIdAndAircraftId(std::string_view id, std::string_view aircraftId) const {
        return GetPaintJobByIdAndAircraftId(id, aircraftId) != nullptr;
    }
    const MetagamePaintJob* GetSelectedPaintJobForAircraft(std::string_view aircraftId) const;

    /// Does nothing if the player already owns the paint job for this aircraft.
    void Add(const MetagamePaintJob& paintJob);
    /// Puts the paint job on the aircraft, in place of its current paint job.
    void Select(std::string_view id, std::string_view aircraftId);
    void UnselectAllFromAircraft(std::string_view aircraftId) { Select("", aircraftId); }

private:
    void AddWithoutNotify(const MetagamePaintJob& paintJob);

    std::vector<MetagamePaintJob> paintJobs;
};

}  // namespace Stratolance
