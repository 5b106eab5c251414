#pragma once

#include "screens/hangar/scene/AircraftBooths.h"
#include "screens/hangar/scene/CameraFocusManager.h"
#include "screens/hangar/scene/HangarJet.h"
#include "screens/hangar/scene/HangarRoom.h"
#include "screens/hangar/scene/LootboxInventory.h"

namespace Stratolance {

/// Everything in the hangar's scene that screens use.
class HangarController final : public Engine::Component {
public:
    Engine::Ref<Stratolance::HangarJet> HangarJet;
    Engine::Ref<Stratolance::CameraFocusManager> CameraFocusManager;
    Engine::Ref<Stratolance::LootboxInventory> LootboxInventory;
    Engine::Ref<Stratolance::HangarRoom> HangarRoom;
    Engine::Ref<Stratolance::AircraftBoothTable> AircraftBoothTable;

    /// Null while another scene is shown.
    static HangarController* Find();

    /// Puts the view of an aircraft to the side, and farther away for long ones, so that a panel hides no part of it.
    void MakeRoomForPanel(const std::string& aircraftId);
    void TakeRoomBack() { CameraFocusManager->hangarCamera->ChangeVisualState({}); }

    /// The shelf's own lights instead of those of the hall.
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
