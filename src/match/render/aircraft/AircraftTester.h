#pragma once

#include "match/render/aircraft/AircraftPaintjobs.h"
#include "match/render/aircraft/AircraftVisualCollection.h"

namespace Stratolance::Match {

/// Tool for artists: shows one aircraft as it looks in a match. Start it with
///     stratolance --scene AircraftTester
/// The fields below are set in the scene's file.
class AircraftTester final : public Engine::Component {
public:
    // Ids. Without a paint job, the aircraft shows its own colours.
    std::string aircraftType = "dart", paintjobType;
    // Positions of the control surfaces, from -1 to 1.
    float flapLeftRotation = 0, flapRightRotation = 0, elevatorRotation = 0, rudderRotation = 0, wingRotators = 0;

    void Describe(Engine::Fields& fields) override;
    void OnStart() override;
    void OnFrame() override;

private:
    void UpdateAircraft();
    void UpdatePaintjob();

    AircraftVisualCollection aircraftVisualCollection;
    AircraftPaintjobsCollection aircraftPaintjobsCollection;
    std::string currentAircraftType, currentPaintjobType;
    Engine::Task<Engine::Ref<Engine::Entity>> model;
};

}  // namespace Stratolance::Match
