#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameAircraftsCache;
class MetagamePaintJobsCache;

class MetagamePaintJobRequestor final : public MetagameRequestor {
public:
    MetagamePaintJobRequestor(IMetagameClient& client, IMetagameRequestHandler& requestHandler,
                              MetagamePaintJobsCache& paintJobsCache, const MetagameAircraftsCache& aircraftsCache)
        : MetagameRequestor(client, requestHandler), paintJobsCache(paintJobsCache), aircraftsCache(aircraftsCache) {}

    // On the selected aircraft. The cache changes once the server agrees.

    void Select(const std::string& paintJobId, OnSuccess<> success = {}, OnFailure failure = {});
    void Unselect(const std::string& paintJobId, OnSuccess<> success = {}, OnFailure failure = {});

    /// For tests. The next login brings them.
    void UnlockAllPaintJobs(OnSuccess<> success = {}, OnFailure failure = {});

private:
    MetagamePaintJobsCache& paintJobsCache;
    const MetagameAircraftsCache& aircraftsCache;
};

}  // namespace Stratolance
