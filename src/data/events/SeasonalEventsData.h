#pragma once

#include <optional>
#include <string>

#include "data/RemoteConfigurableData.h"
#include "data/time/RepeatableLiveOpsInfo.h"

namespace Stratolance {

struct SeasonalEventConfig {
    std::optional<TimePeriodInfo> liveOpsInfo;

    void Describe(Engine::Fields& fields) { fields("LiveOpsInfo", liveOpsInfo); }
    bool IsAvailable() const { return liveOpsInfo && liveOpsInfo->IsValid() && liveOpsInfo->IsAvailable(); }
};

/// Events by name.
struct SeasonalEventsConfig : Engine::OrderedMap<std::string, SeasonalEventConfig> {};

/// Configuration of events that take place only once. The game supports one of them, the UFOs.
class SeasonalEventsData : public RemoteConfigurableData<SeasonalEventsConfig> {
public:
    static constexpr const char* UfoEventKey = "Ufo";

    const Stratolance::SeasonalEventsConfig& SeasonalEventsConfig() const { return RemoteConfig(); }
    bool IsUfoAvailable() const {
        const SeasonalEventConfig* event = RemoteConfig().Find(UfoEventKey);
        return event && event->IsAvailable();
    }
};

}  // namespace Stratolance
