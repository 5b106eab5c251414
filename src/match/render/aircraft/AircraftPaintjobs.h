#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// A pattern that artists try on an aircraft. What players wear is a PaintJob.
struct AircraftPaintjobData {
    std::string paintjobId;
    /// 0 hides it, 1 covers the aircraft's own colours.
    float painjobStrength = 1;
    /// Name of the drawn picture; white without one.
    std::string textureImage;

    void Describe(Engine::Fields& fields) {
        fields("paintjobId", paintjobId)("painjobStrength", painjobStrength)("textureImage", textureImage);
    }
    /// Over whatever these renderers show, without a material of their own.
    void ShowOn(const std::vector<Engine::Renderer*>& renderers) const;
};

/// All patterns to try.
class AircraftPaintjobsCollection {
public:
    void Describe(Engine::Fields& fields) { fields("aircraftPainjobs", aircraftPainjobs); }
    /// Throws std::invalid_argument when two have the same id.
    void Initialize();
    /// Throws std::out_of_range for an unknown id.
    const AircraftPaintjobData& GetPaintjobById(const std::string& id) const { return *byId.at(id); }
    const AircraftPaintjobData& GetRandomPaintjob() const;

private:
    std::vector<AircraftPaintjobData> aircraftPainjobs;
    std::map<std::string, const AircraftPaintjobData*> byId;
};

}  // namespace Stratolance::Match
