#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace protos {
class AdsTimeSkipResult;
class Rewards;
}  // namespace protos

namespace Stratolance {

class MetagameLootboxRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fills the cache anew.
    void GetLootboxes(OnSuccess<> success = {}, OnFailure failure = {});
    /// Begins to open it, one at a time: fails with "QV-500" while another is being opened, and with "QV-400" for one
    /// that the player hasn't.
    void UnlockLootbox(const std::string& lootboxId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the player what was in it.
    void ClaimLootboxReward(const std::string& lootboxId, OnSuccess<protos::Rewards> success = {},
                            OnFailure failure = {});
    /// For a video that was watched. The caller shortens the delivery when the result says so.
    void SkipTimeWithAds(const std::string& lootboxId, OnSuccess<protos::AdsTimeSkipResult> success = {},
                         OnFailure failure = {});
};

}  // namespace Stratolance
