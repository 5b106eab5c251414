#pragma once

#include "engine/base/OrderedMap.h"
#include "libs/analytics/Analytics.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

struct MetaItemConfig;

class MetagameMetaItemRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Extra data of the request. Items that skip waiting time need the delivery's item id under the key
    /// MetaItemConfig::DeliveryItemMetadata.
    using Metadata = Engine::OrderedMap<std::string, std::string>;

    /// Uses up one item and applies its effect. `source` names the place in the game where the player did it, for
    /// analytics. Does nothing if the player has no such item.
    void ActivateItem(const std::string& itemId, const std::string& source, const Metadata& metadata = {},
                      OnSuccess<> success = {}, OnFailure failure = {});

private:
    void ApplyEffect(const MetaItemConfig& item, const Metadata& metadata);
    /// Returns the analytics parameters that describe the item's effect. Call it after the effect was applied.
    Dravo::AnalyticsParameters DescribeOutcome(const MetaItemConfig& item) const;
};

}  // namespace Stratolance
