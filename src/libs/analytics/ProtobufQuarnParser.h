#pragma once

#include "libs/analytics/Analytics.h"

namespace Dravo {

/// Converts protobuf messages to the format of the analytics services: an event name and text parameters.
class ProtobufQuarnParser {
public:
    /// Returns the full name of the message's type, such as "catalog.modules.store.IAPStarted".
    static std::string GetProtoName(const google::protobuf::Message& message);
    /// Returns the fields that differ from their default, with their names in the schema, ordered by field number.
    /// Lists, maps and nested messages become compact JSON. Texts in this JSON aren't escaped, because the receivers of
    /// the events expect that.
    static AnalyticsParameters ToStringMap(const google::protobuf::Message& message);
};

}  // namespace Dravo
