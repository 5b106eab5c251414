#pragma once

#include <functional>

#include "engine/base/Event.h"
#include "platform/more/playerjourney/JourneyRecords.h"

namespace Harrowen::Platform::Journeys {

/// Connection to the game's server, which pushes updates of the journeys. Games that have their own connection
/// implement this interface.
class IPlayerJourneyMetagameAdapter {
public:
    virtual ~IPlayerJourneyMetagameAdapter() = default;

    /// OnConnected is also raised when a lost connection was restored.
    Engine::Event<> OnConnected, OnDisconnected;
    virtual bool IsConnected() const = 0;
    virtual Engine::Subscription Subscribe(const std::string& route,
                                           std::function<void(const PlayerJourneys& journeys)> callback) = 0;
};

}  // namespace Harrowen::Platform::Journeys
