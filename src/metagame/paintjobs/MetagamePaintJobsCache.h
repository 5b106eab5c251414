#pragma once

#include <string_view>
#include <vector>

#include "data/cosmetics/MetagamePaintJob.h"
#include "metagame/cache/MetagameCache.h"

namespace Stratolance {

/// The paint jobs that the player owns. He buys each for one aircraft, which wears one at a time.
class MetagamePaintJobsCache final : public MetagameCache<MetagamePaintJobsCache> {
public:
    void UpdateCache(const MessageList<protos::PaintJob>& messages);

    const std::vector<MetagamePaintJob>& OwnedPaintJobs() const { return paintJobs; }

    // Null when there is none. Good until the next change.

    const MetagamePaintJob* GetPaintJobByIdAndAircraftId(std::string_view id, std::string_view aircraftId) const;
    bool HasPaintJobByIdAndAircraftId(std::string_view id, std::string_view aircraftId) const {
        return GetPaintJobByIdAndAircraftId(id, aircraftId) != nullptr;
    }
    const MetagamePaintJob* GetSelectedPaintJobForAircraft(std::string_view aircraftId) const;

    /// One that is there already stays as it is.
    void Add(const MetagamePaintJob& paintJob);
    /// Takes the aircraft's others off.
    void Select(std::string_view id, std::string_view aircraftId);
    void UnselectAllFromAircraft(std::string_view aircraftId) { Select("", aircraftId); }

private:
    void AddWithoutNotify(const MetagamePaintJob& paintJob);

    std::vector<MetagamePaintJob> paintJobs;
};

}  // namespace Stratolance
