#pragma once

#include <functional>

#include "engine/base/Event.h"
#include "platform/more/playerjourney/JourneyRecords.h"

namespace Harrowen::Platform::Journeys {

/// The connection to the game's server, by which journeys are pushed. Games with one of their own implement it.
class IPlayerJourneyMetagameAdapter {
public:
    virtual ~IPlayerJourneyMetagameAdapter() = default;

    /// Every time, also after a break.
    Engine::Event<> OnConnected, OnDisconnected;
    virtual bool IsConnected() const = 0;
    virtual Engine::Subscription Subscribe(const std::string& route,
                                           std::function<void(const PlayerJourneys& journeys)> callback) = 0;
};

}  // namespace Harrowen::Platform::Journeys
