#pragma once

#include "engine/world/Entity.h"

namespace Stratolance {

class SeasonalEventsData;

/// Shows seasonal events in the hangar, with their own music, sounds and objects. Each child entity contains one event
/// and has its name.
class SeasonalEvents final : public Engine::Component {
public:
    /// Activates the children of the events that are running. When an event ends, starts the hangar's own sounds again.
    void Follow(const SeasonalEventsData& events);
};

}  // namespace Stratolance
