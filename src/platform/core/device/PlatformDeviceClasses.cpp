#include "platform/core/device/PlatformDeviceClasses.h"

#include "engine/base/Text.h"
#include "engine/device/MachineInfo.h"
#include "libs/installation/GDPRHelper.h"

namespace Harrowen::Platform {

void AddPlatformDeviceClasses(Engine::Device& device) {
    auto add = [&device](const char* name, const char* method, auto answer) {
        if (device.HasClass(name)) return;
        device.SetClass(name, [method, answer](std::string_view called, const auto&, const auto&) {
            return called == method ? Engine::Json(answer()) : Engine::Json();
        });
    };
    add("RaroruziZirovo", "getDeviceName", [] {
        const Engine::MachineInfo& machine = Engine::MachineInfo::Get();
        return Engine::Trim(machine.brand + " " + machine.model);
    });
    // Consent that older versions of the game asked for by themselves. Its numbers are those of
    // DataCollectionConsentStatus.
    add("PlayerConsentWrapper", "getLegacyConsent", [] { return int(Dravo::GDPRHelper::GetCurrentConsentStatus()); });
}

}  // namespace Harrowen::Platform
