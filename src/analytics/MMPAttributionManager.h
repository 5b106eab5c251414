#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/base/Time.h"

namespace Stratolance {

/// Tells the attribution service which players that its campaigns brought got how far.
class MMPAttributionManager {
public:
    using Service = std::function<void(const std::string& eventName)>;
    /// Until there is one, nothing is told; what is told only once, never will be then.
    static void SetService(Service service);

    /// One event for each of the first seven days on which he comes back.
    static void OnAuthenticate(Engine::DateTime accountCreatedAt);
    static void OnPurchaseSuccessful(float usdPrice);
    /// Not for practice. Counted without this battle.
    static void OnMatchStarted(int totalBattles);
    static void OnRankUp(std::string_view newRankId);
    static void OnRequestedToJoinClan();
    static void OnReferralButtonTap();
    static void OnFacebookSync();
};

}  // namespace Stratolance
