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
    LootboxInventory->SetSpotlights(on);
}

void HangarController::OnCreate() {
    Tessal::StartMarker("Hangar");
}

void HangarController::OnDestroy() {
    Tessal::StopMarker("Hangar");
}

}  // namespace Stratolance
