#pragma once

#include "match/render/aircraft/AircraftLook.h"
#include "match/render/aircraft/AircraftPaintjobs.h"

namespace Stratolance::Match {

/// An aircraft that one looks at outside of matches.
class PresentationAircraftVisualsController : public Engine::Component {
public:
    /// Makes the model below its object.
    void Setup(const AircraftShape& shape);
    /// Shows a pattern to try.
    void SetPaintjobData(const AircraftPaintjobData& paintjobData) const { paintjobData.ShowOn(meshRenderers); }

private:
    std::vector<Engine::Renderer*> meshRenderers;
};

}  // namespace Stratolance::Match
