/*
 * Gathers the facts about player, game and device that accompany a support request, then fills
 * gaps with what the provider supplied. The values are read anew on each call, so battery and
 * network reflect the moment of the request.
 */
#include "platform/services/support/Metadata.h"

#include "engine/base/Format.h"
#include "engine/device/Device.h"
#include "engine/device/MachineInfo.h"
#include "engine/render/GraphicsDevice.h"
#include "libs/installation/BuildInfo.h"
#include "libs/installation/DeviceInfo.h"
#include "libs/installation/PlayerProfile.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {

/// Returns whether the text is empty, or the default one that some hardware makers leave in place of the model.
bool IsUnknownModel(std::string_view model) {
    return model.empty() || model == "System Product Name" || model == "System Product Name (System manufacturer)";
}

const char* NetworkText() {
    switch (Engine::MachineInfo::Network()) {
        case Engine::NetworkKind::Carrier:
            return "Mobile Network";
        case Engine::NetworkKind::Local:
            return "WiFi";
        case Engine::NetworkKind::None:
            // Leaves the switch so that having no network shares the final return, which also
            // gives a text for any unexpected value.
            break;
    }
    return "None";
}

std::string BatteryText() {
    const std::optional<float> level = Engine::MachineInfo::BatteryLevel();
    // The level is a fraction, so 0.5 is shown as 50 percent. A machine that reports no level
    // gives "n/a".
    return level ? Engine::Format("{0}%", *level * 100) : "n/a";
}

}  // namespace

Metadata GetMetadata(const Metadata& fromProvider) {
    using namespace MetadataConfig;
    const std::string model = DeviceInfo::Model();
    Engine::Device& device = Engine::Device::Current();
    Metadata metadata{
        {PLAYER_ID_CUSTOM_FIELD_KEY, PlayerProfile::PlayerId()},
        {APP_NAME_CUSTOM_FIELD_KEY, BuildInfo::Data().productName},
        {APP_VERSION_CUSTOM_FIELD_KEY, BuildInfo::AppVersion()},
        // The engine is built together with the game, so both have the same version.
        {ENGINE_VERSION_CUSTOM_FIELD_KEY, BuildInfo::AppVersion()},
        {PLATFORM_CUSTOM_FIELD_KEY, "Linux"},
        {OS_VERSION_CUSTOM_FIELD_KEY, DeviceInfo::SystemVersion()},
        {REGION_CUSTOM_FIELD_KEY, device.Get<std::string>("DeviceInfo", "getRegionName") + " (" + Region::Id() + ")"},
        {LANGUAGE_CUSTOM_FIELD_KEY, device.Get<std::string>("DeviceInfo", "getLanguageName")},
        {DEVICE_MODEL_CUSTOM_FIELD_KEY, IsUnknownModel(model) ? "n/a" : model},
        {DEVICE_SYSTEM_MEMORY_CUSTOM_FIELD_KEY, std::to_string(Engine::MachineInfo::Get().memoryMegabytes)},
        {DEVICE_GRAPHIC_MEMORY_CUSTOM_FIELD_KEY,
         std::to_string(Engine::GraphicsDevice::Current().Facts().memoryMegabytes)},
        {DEVICE_BATTERY_LEVEL_CUSTOM_FIELD_KEY, BatteryText()},
        {NETWORK_TYPE_CUSTOM_FIELD_KEY, NetworkText()}};
    for (auto& [id, text] : fromProvider) {
        // Fields set above win. SDK_VERSION_CUSTOM_FIELD_KEY isn't among them, so it appears only
        // if the provider brings it.
        if (!metadata.contains(id)) metadata[id] = text;
    }
    return metadata;
}

}  // namespace Dravo::Modules::CustomerSupportModule
