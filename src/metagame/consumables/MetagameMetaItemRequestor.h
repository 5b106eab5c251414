#pragma once

#include "engine/base/OrderedMap.h"
#include "libs/analytics/Analytics.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

struct MetaItemConfig;

class MetagameMetaItemRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// For time skips: MetaItemConfig::DeliveryItemMetadata and the delivery's item id.
    using Metadata = Engine::OrderedMap<std::string, std::string>;

    /// Uses one up. The source is a word for the analytics: where the player did it. Nothing happens for one that he
    /// hasn't.
    void ActivateItem(const std::string& itemId, const std::string& source, const Metadata& metadata = {},
                      OnSuccess<> success = {}, OnFailure failure = {});

private:
    void ApplyEffect(const MetaItemConfig& item, const Metadata& metadata);
    /// For the analytics, once it has worked.
    Dravo::AnalyticsParameters DescribeOutcome(const MetaItemConfig& item) const;
};

}  // namespace Stratolance
