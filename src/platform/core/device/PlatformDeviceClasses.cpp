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
    // The decision that the game itself once asked for; its numbers are the platform's.
    add("PlayerConsentWrapper", "getLegacyConsent", [] { return int(Dravo::GDPRHelper::GetCurrentConsentStatus()); });
}

}  // namespace Harrowen::Platform
