#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameAircraftsCache;
class MetagamePendingDeliveriesCache;
class MetagamePlayerCache;
class RemoteConfigCollection;

class MetagameDeliveryRequestor final : public MetagameRequestor {
public:
    MetagameDeliveryRequestor(IMetagameClient& client, IMetagameRequestHandler& requestHandler,
                              const MetagamePlayerCache& playerCache, MetagameAircraftsCache& aircraftsCache,
                              MetagamePendingDeliveriesCache& deliveriesCache, const RemoteConfigCollection& configs)
        : MetagameRequestor(client, requestHandler),
          playerCache(playerCache),
          aircraftsCache(aircraftsCache),
          deliveriesCache(deliveriesCache),
          configs(configs) {}

    /// Fits the part that has been delivered. Nothing happens for an unknown upgrade, or for one that the aircraft has.
    void ClaimAircraftUpgrade(const std::string& upgradeId, OnSuccess<> success = {}, OnFailure failure = {});

private:
    const MetagamePlayerCache& playerCache;
    MetagameAircraftsCache& aircraftsCache;
    MetagamePendingDeliveriesCache& deliveriesCache;
    const RemoteConfigCollection& configs;
};

}  // namespace Stratolance
