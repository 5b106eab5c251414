#include "screens/hangar/scene/HangarController.h"

#include "core/performance/Tessal.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<HangarController> registered;
}

HangarController* HangarController::Find() {
    return Engine::World::Current().FindFirst<HangarController>();
}

void HangarController::SetLootboxLights(bool on) {
    if (HangarRoom) HangarRoom->SetMainLights(!on);
    for (auto& slot : LootboxInventory->Slots()) slot->SetSpotlight(on);
}

void HangarController::OnCreate() {
    Tessal::StartMarker("Hangar");
}

void HangarController::OnDestroy() {
    Tessal::StopMarker("Hangar");
}

void HangarController::OnStart() {
    // Until a screen knows which one the player flies.
    if (HangarJet->CurrentJetId().empty()) HangarJet->ChangeJet("titan");
}

}  // namespace Stratolance
