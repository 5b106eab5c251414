#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// A pattern for artists to try on an aircraft. Players use PaintJob instead.
struct AircraftPaintjobData {
    std::string paintjobId;
    /// Opacity from 0 (invisible) to 1 (covers the aircraft's own colours).
    float painjobStrength = 1;
    /// Name of a picture for Art::DrawPicture. Without a name, the pattern is white.
    std::string textureImage;

    void Describe(Engine::Fields& fields) {
        fields("paintjobId", paintjobId)("painjobStrength", painjobStrength)("textureImage", textureImage);
    }
    /// Draws the pattern over the renderers' materials, without changing the materials.
    void ShowOn(const std::vector<Engine::Renderer*>& renderers) const;
};

/// All test patterns, from content/collections/aircraftpaintjobs.
class AircraftPaintjobsCollection {
public:
    void Describe(Engine::Fields& fields) { fields("aircraftPainjobs", aircraftPainjobs); }
    /// Builds the index of ids. Throws std::invalid_argument if two patterns have the same id.
    void Initialize();
    /// Throws std::out_of_range if the id is unknown.
    const AircraftPaintjobData& GetPaintjobById(const std::string& id) const { return *byId.at(id); }
    const AircraftPaintjobData& GetRandomPaintjob() const;

private:
    std::vector<AircraftPaintjobData> aircraftPainjobs;
    std::map<std::string, const AircraftPaintjobData*> byId;
};

}  // namespace Stratolance::Match
