#pragma once

#include "engine/world/Entity.h"

namespace Stratolance {

class SeasonalEventsData;

/// Switches what seasonal events bring into the hangar, such as music. Each child entity belongs to the event with its
/// name.
class SeasonalEvents final : public Engine::Component {
public:
    /// Activates the children of the events that are running. When an event ends, starts the hangar's own sounds again.
    void Follow(const SeasonalEventsData& events);
};

}  // namespace Stratolance
