#pragma once

#include "libs/analytics/Analytics.h"

namespace Dravo {

/// Turns messages into what the analytics back-ends take: a name and texts by name.
class ProtobufQuarnParser {
public:
    /// "catalog.modules.store.IAPStarted"
    static std::string GetProtoName(const google::protobuf::Message& message);
    /// The fields that hold more than their default, by their names in the schema and in the order of their numbers.
    /// Lists, maps and messages become compact JSON, whose texts are not escaped: those who evaluate the events expect
    /// them so.
    static AnalyticsParameters ToStringMap(const google::protobuf::Message& message);
};

}  // namespace Dravo
