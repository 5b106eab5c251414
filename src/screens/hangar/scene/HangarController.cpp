/*
 * Connects screens with the hangar's scene: it works out the camera shift that makes room for a
 * panel, and swaps the hall's lights for those of the lootbox shelf. A performance marker runs
 * from the component's creation to its destruction.
 */
#include "screens/hangar/scene/HangarController.h"

#include "art/JetModel.h"
#include "core/performance/Tessal.h"
#include "data/aircraft/AircraftData.h"
#include "engine/ui/text/ContentText.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<HangarController> registered;
/// In metres, for the shortest aircraft. Longer ones are shown from farther away, as far as the hall's wall allows.
constexpr float ShortLength = 14.6f, BesideThePanel = 4.5f, FurtherAway = 1.5f, ForTwiceTheLength = 6;
}  // namespace

HangarController* HangarController::Find() {
    return Engine::World::Current().FindFirst<HangarController>();
}

void HangarController::MakeRoomForPanel(const Aircraft& aircraft) {
    const float longer = std::max(Art::JetRecipe::For(aircraft.prefabIdentifier).length / ShortLength, 1.0f);
    const float side = Engine::ReadsFromRight(GetWorld()) ? -1 : 1;
    // An aircraft of 21.9 m is 1.5 times as long as the shortest, so it appears 1.5 + 6 * 0.5 =
    // 4.5 m farther away.
    CameraFocusManager->hangarCamera->ChangeVisualState(
        {side * BesideThePanel, 0, FurtherAway + ForTwiceTheLength * (longer - 1)});
}

void HangarController::SetLootboxLights(bool on) {
    // The hall may be missing here, but the shelf must be set.
    if (HangarRoom) HangarRoom->SetMainLights(!on);
    LootboxInventory->SetSpotlights(on);
}

void HangarController::OnCreate() {
    Tessal::StartMarker("Hangar");
}

void HangarController::OnDestroy() {
    Tessal::StopMarker("Hangar");
}

}  // namespace Stratolance
