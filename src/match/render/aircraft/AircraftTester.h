#pragma once

#include "match/render/aircraft/AircraftPaintjobs.h"
#include "match/render/aircraft/AircraftVisualCollection.h"

namespace Stratolance::Match {

/// Shows one aircraft as in a match, without a match, for those who make them:
///     stratolance --scene AircraftTester
/// What it shows stands in the scene's file.
class AircraftTester final : public Engine::Component {
public:
    // Ids; without a paint job it shows its own colours.
    std::string aircraftType = "dart", paintjobType;
    // From -1 to 1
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
