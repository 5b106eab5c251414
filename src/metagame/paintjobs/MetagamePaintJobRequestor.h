#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagamePaintJobRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    // The following functions change the paint job of the selected aircraft. The cache is updated when the server has
    // accepted the change.

    void Select(const std::string& paintJobId, OnSuccess<> success = {}, OnFailure failure = {});
    void Unselect(const std::string& paintJobId, OnSuccess<> success = {}, OnFailure failure = {});

    /// Cheat for testing. The unlocked paint jobs appear after the next login.
    void UnlockAllPaintJobs(OnSuccess<> success = {}, OnFailure failure = {});
};

}  // namespace Stratolance
