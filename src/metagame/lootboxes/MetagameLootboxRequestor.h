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

    /// Fetches the player's lootboxes into the cache.
    void GetLootboxes(OnSuccess<> success = {}, OnFailure failure = {});
    /// Starts to open the lootbox. Fails with "QV-500" if another one is being opened, and with "QV-400" if the player
    /// doesn't have it.
    void UnlockLootbox(const std::string& lootboxId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the contents of an opened lootbox to the player.
    void ClaimLootboxReward(const std::string& lootboxId, OnSuccess<protos::Rewards> success = {},
                            OnFailure failure = {});
    /// Reports to the server that the player has watched a video to open the lootbox sooner. Doesn't shorten the
    /// delivery in the cache: the caller must do that if the result allows it.
    void SkipTimeWithAds(const std::string& lootboxId, OnSuccess<protos::AdsTimeSkipResult> success = {},
                         OnFailure failure = {});
};

}  // namespace Stratolance
