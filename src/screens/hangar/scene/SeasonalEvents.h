#pragma once

#include "engine/world/Entity.h"

namespace Stratolance {

class SeasonalEventsData;

/// Controls what seasonal events bring into the hangar, such as music. It belongs to child entities, each with the name
/// of its event.
class SeasonalEvents final : public Engine::Component {
public:
    /// Activates the children of the events that are running. When an event ends, starts the hangar's own sounds again.
    void Follow(const SeasonalEventsData& events);
};

}  // namespace Stratolance
