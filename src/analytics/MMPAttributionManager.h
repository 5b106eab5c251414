#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/base/Time.h"

namespace Stratolance {

/// Reports the player's progress to the attribution service, which measures the success of advertising campaigns.
class MMPAttributionManager {
public:
    using Service = std::function<void(const std::string& eventName)>;
    /// Sets the function that sends events to the service. Until then, events are lost, even those that are only sent
    /// once per player.
    static void SetService(Service service);

    /// Reports one event for each of the first seven days after the account's creation on which the player returns.
    static void OnAuthenticate(Engine::DateTime accountCreatedAt);
    static void OnPurchaseSuccessful(float usdPrice);
    /// Pass the number of earlier battles. Don't call it for practice matches.
    static void OnMatchStarted(int totalBattles);
    static void OnRankUp(std::string_view newRankId);
    static void OnRequestedToJoinClan();
    static void OnReferralButtonTap();
    static void OnFacebookSync();
};

}  // namespace Stratolance
