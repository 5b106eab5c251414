#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameDecalRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Puts the decal on the selected aircraft. Reuses the player's decal of this kind if it hasn't expired; otherwise
    /// uses up one from the inventory. Fails if the inventory has none, or if the aircraft has no free slot.
    void SelectDecal(const std::string& decalId, OnSuccess<> success = {}, OnFailure failure = {});
    void UnselectDecal(const std::string& decalId, OnSuccess<> success = {}, OnFailure failure = {});

    /// Cheat for testing. The unlocked decals appear after the next login.
    void UnlockAll(OnSuccess<> success = {}, OnFailure failure = {});
};

}  // namespace Stratolance
