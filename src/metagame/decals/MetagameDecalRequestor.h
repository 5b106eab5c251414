#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameAircraftsCache;
class MetagameConsumablesCache;
class MetagameDecalsCache;
class MetagamePlayerCache;
class RemoteConfigCollection;

class MetagameDecalRequestor final : public MetagameRequestor {
public:
    MetagameDecalRequestor(IMetagameClient& client, IMetagameRequestHandler& requestHandler,
                           const RemoteConfigCollection& configs, MetagameDecalsCache& decalsCache,
                           const MetagameAircraftsCache& aircraftsCache, MetagameConsumablesCache& consumablesCache,
                           const MetagamePlayerCache& playerCache)
        : MetagameRequestor(client, requestHandler),
          configs(configs),
          decalsCache(decalsCache),
          aircraftsCache(aircraftsCache),
          consumablesCache(consumablesCache),
          playerCache(playerCache) {}

    /// Puts it on the selected aircraft: one from the inventory, if the player uses none of its kind yet. Nothing happens
    /// when the aircraft has no slot for it.
    void SelectDecal(const std::string& decalId, OnSuccess<> success = {}, OnFailure failure = {});
    void UnselectDecal(const std::string& decalId, OnSuccess<> success = {}, OnFailure failure = {});

    /// For tests. The next login brings them.
    void UnlockAll(OnSuccess<> success = {}, OnFailure failure = {});

private:
    const RemoteConfigCollection& configs;
    MetagameDecalsCache& decalsCache;
    const MetagameAircraftsCache& aircraftsCache;
    MetagameConsumablesCache& consumablesCache;
    const MetagamePlayerCache& playerCache;
};

}  // namespace Stratolance
