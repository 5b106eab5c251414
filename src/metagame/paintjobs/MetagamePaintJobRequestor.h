#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagamePaintJobRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    // On the selected aircraft. The cache changes once the server agrees.

    void Select(const std::string& paintJobId, OnSuccess<> success = {}, OnFailure failure = {});
    void Unselect(const std::string& paintJobId, OnSuccess<> success = {}, OnFailure failure = {});

    /// For tests. The next login brings them.
    void UnlockAllPaintJobs(OnSuccess<> success = {}, OnFailure failure = {});
};

}  // namespace Stratolance
