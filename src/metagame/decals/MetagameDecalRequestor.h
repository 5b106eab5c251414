#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameDecalRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Puts it on the selected aircraft: one from the inventory, if the player uses none of its kind yet. Fails when
    /// the aircraft has no slot for it.
    void SelectDecal(const std::string& decalId, OnSuccess<> success = {}, OnFailure failure = {});
    void UnselectDecal(const std::string& decalId, OnSuccess<> success = {}, OnFailure failure = {});

    /// For tests. The next login brings them.
    void UnlockAll(OnSuccess<> success = {}, OnFailure failure = {});
};

}  // namespace Stratolance
