#pragma once

#include "engine/world/Entity.h"

namespace Stratolance {

class SeasonalEventsData;

/// What seasonal events bring into the hangar, music for example: a child for each, which has the event's name.
class SeasonalEvents final : public Engine::Component {
public:
    /// Switches on what belongs to the events that run now. At an event's end the hangar's own sounds come back.
    void Follow(const SeasonalEventsData& events);
};

}  // namespace Stratolance
