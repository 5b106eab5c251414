/*
 * Compares the ids set in the scene with those last applied, and rebuilds the model or changes its
 * pattern only when they differ. The control surfaces are set again in each frame once the model
 * is done. UpdateAircraft must run before UpdatePaintjob: for a new model it clears the applied
 * paint id, so that a chosen pattern is applied again.
 */
#include "match/render/aircraft/AircraftTester.h"

#include "engine/world/EntityLoader.h"
#include "match/render/aircraft/GameplayAircraftVisualsController.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<AircraftTester> registered;

void AircraftTester::Describe(Engine::Fields& fields) {
    fields("aircraftType", aircraftType)("paintjobType", paintjobType);
    fields("flapLeftRotation", flapLeftRotation)("flapRightRotation", flapRightRotation);
    fields("elevatorRotation", elevatorRotation)("rudderRotation", rudderRotation)("wingRotators", wingRotators);
}

void AircraftTester::OnStart() {
    Engine::ReadJson(Engine::ContentJson("collections/aircraftpaintjobs"), aircraftPaintjobsCollection);
    aircraftPaintjobsCollection.Initialize();
}

void AircraftTester::OnFrame() {
    UpdateAircraft();
    UpdatePaintjob();
}

void AircraftTester::UpdateAircraft() {
    // The current id starts out empty, so the first frame already builds a model.
    if (aircraftType != currentAircraftType) {
        while (Owner().ChildCount()) Owner().Child(0).DestroyNow();
        currentAircraftType = aircraftType;
        currentPaintjobType.clear();
        model = aircraftVisualCollection.GetAircraftVisual(aircraftType).NewGameplayModel(Owner());
    }
    if (!model.Done()) return;
    auto& visuals = *model.Result()->Get<IGameplayAircraftVisuals>();
    visuals.UpdateFlaps(flapLeftRotation, flapRightRotation);
    visuals.UpdateElevators(elevatorRotation);
    visuals.UpdateRudder(rudderRotation);
    visuals.UpdateWingRotators(wingRotators);
}

void AircraftTester::UpdatePaintjob() {
    // While the model isn't done, the new id isn't recorded, so a later frame still notices the
    // change.
    if (paintjobType == currentPaintjobType || !model.Done()) return;
    // Recorded before the lookup, so that an unknown id throws once and not again in the next
    // frame.
    currentPaintjobType = paintjobType;
    const AircraftPaintjobData paintjob = paintjobType.empty()
                                              ? AircraftPaintjobData{.painjobStrength = 0}
                                              : aircraftPaintjobsCollection.GetPaintjobById(paintjobType);
    model.Result()->Get<GameplayAircraftVisualsController>()->SetPaintjobData(paintjob);
}

}  // namespace Stratolance::Match
