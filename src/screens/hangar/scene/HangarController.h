#pragma once

#include "screens/hangar/scene/AircraftBooths.h"
#include "screens/hangar/scene/CameraFocusManager.h"
#include "screens/hangar/scene/HangarJet.h"
#include "screens/hangar/scene/HangarRoom.h"
#include "screens/hangar/scene/LootboxInventory.h"

namespace Stratolance {

struct Aircraft;

/// Gives screens access to the objects in the hangar's scene.
class HangarController final : public Engine::Component {
public:
    Engine::Ref<Stratolance::HangarJet> HangarJet;
    Engine::Ref<Stratolance::CameraFocusManager> CameraFocusManager;
    Engine::Ref<Stratolance::LootboxInventory> LootboxInventory;
    Engine::Ref<Stratolance::HangarRoom> HangarRoom;
    Engine::Ref<Stratolance::AircraftBoothTable> AircraftBoothTable;

    /// Returns null while another scene is loaded.
    static HangarController* Find();

    /// Moves the aircraft to the side of the picture, so that a panel doesn't cover it. Long aircraft also move farther
    /// away.
    void MakeRoomForPanel(const Aircraft& aircraft);
    void TakeRoomBack() { CameraFocusManager->hangarCamera->ChangeVisualState({}); }

    /// Switches to the lights of the lootbox shelf, or back to those of the hall.
    void SetLootboxLights(bool on);

    void Describe(Engine::Fields& fields) override {
        fields("hangarJet", HangarJet)("cameraFocusManager", CameraFocusManager);
        fields("lootboxInventory", LootboxInventory)("hangarRoom", HangarRoom);
        fields("aircraftBoothTable", AircraftBoothTable);
    }
    void OnCreate() override;
    void OnDestroy() override;
};

}  // namespace Stratolance
