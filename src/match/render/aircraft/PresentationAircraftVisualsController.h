#pragma once

#include "match/render/aircraft/AircraftLook.h"
#include "match/render/aircraft/AircraftPaintjobs.h"

namespace Stratolance::Match {

/// Model of an aircraft outside of matches, for example in the hangar.
class PresentationAircraftVisualsController : public Engine::Component {
public:
    /// Creates the model below its entity.
    void Setup(const AircraftShape& shape);
    /// Shows a test pattern on the aircraft.
    void SetPaintjobData(const AircraftPaintjobData& paintjobData) const { paintjobData.ShowOn(meshRenderers); }

private:
    std::vector<Engine::Renderer*> meshRenderers;
};

}  // namespace Stratolance::Match
