#pragma once

#include "screens/hangar/scene/CameraFocusManager.h"
#include "screens/hangar/scene/HangarJet.h"

namespace Stratolance {

/// Everything in the hangar's scene that screens use.
class HangarController final : public Engine::Component {
public:
    Engine::Ref<Stratolance::HangarJet> HangarJet;
    Engine::Ref<Stratolance::CameraFocusManager> CameraFocusManager;

    /// Null while another scene is shown.
    static HangarController* Find();

    void Describe(Engine::Fields& fields) override {
        fields("hangarJet", HangarJet)("cameraFocusManager", CameraFocusManager);
    }
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
};

}  // namespace Stratolance
