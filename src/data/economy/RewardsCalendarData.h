#pragma once

#include "data/RemoteConfigurableData.h"
#include "data/economy/Reward.h"

namespace Stratolance {

/// A calendar of daily rewards that is for sale in the store.
struct RewardsCalendarTrack {
    bool enabled = false;
    /// Id by which the store refers to the calendar.
    std::string eventId;
    /// Rewards of each day.
    std::vector<Reward> rewards;
    Engine::OrderedMap<std::string, std::string> metadata;
    int64_t activeDurationInSeconds = 0;

    void Describe(Engine::Fields& fields) {
        fields("Enabled", enabled)("EventId", eventId)("Rewards", rewards)("Metadata", metadata);
        fields("ActiveDurationInSeconds", activeDurationInSeconds);
    }
};

struct RewardsCalendarConfig {
    Engine::OrderedMap<std::string, RewardsCalendarTrack> premium;
    void Describe(Engine::Fields& fields) { fields("Premium", premium); }
};

class RewardsCalendarData : public RemoteConfigurableData<RewardsCalendarConfig> {
public:
    /// Finds a calendar by its event id. Null if there is none.
    const RewardsCalendarTrack* GetPremiumCalendarByID(std::string_view trackId) const {
        for (auto& [key, track] : RemoteConfig().premium) {
            if (track.eventId == trackId) return &track;
        }
        return nullptr;
    }
};

}  // namespace Stratolance
