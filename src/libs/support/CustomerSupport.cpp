/*
 * Gathers facts about the player, the build and the device, and hands them to the support provider
 * just before a help page or ticket is opened. The default constructor takes its addresses and key
 * from the HelpSite settings and builds a provider that opens a web page, plus the API that takes
 * reports. Calls that show something go through Provider(), which refreshes the metadata first.
 * Reports bypass it and carry none of these facts.
 */
#include "libs/support/CustomerSupport.h"

#include "engine/base/Format.h"
#include "engine/device/Device.h"
#include "engine/device/MachineInfo.h"
#include "engine/render/GraphicsDevice.h"
#include "libs/installation/BuildInfo.h"
#include "libs/installation/DeviceInfo.h"
#include "libs/installation/PlayerProfile.h"
#include "libs/settings/ModuleData.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {

/// Where the help desk is on the web, and where it takes reports.
struct HelpSite : ModuleData<HelpSite> {
    std::string address, reportsAddress, reportsApiKey;

    // The quoted names must match the keys in the settings file. A key that isn't listed here is
    // logged as unknown and its value is ignored.
    void Describe(Engine::Fields& fields) {
        fields("address", address)("reportsAddress", reportsAddress)("reportsApiKey", reportsApiKey);
    }
};

/// The help desk's numbers of what it wants to know.
enum MetadataField : int64_t {
    // These numbers are the keys of the metadata map, so a changed number files the value under
    // another field. They don't fit in 32 bits, hence the int64_t base.
    PlayerIdField = 12585062559377,
    AppNameField = 12805574505489,
    AppVersionField = 12709236023569,
    EngineVersionField = 12709256359953,
    PlatformField = 12709209229969,
    OsVersionField = 12709291207185,
    RegionField = 12709374881169,
    LanguageField = 12805570941585,
    DeviceModelField = 12709293568401,
    SystemMemoryField = 12709314978833,
    GraphicMemoryField = 12709316592529,
    BatteryLevelField = 12709334803985,
    NetworkTypeField = 12805517558289,
};

/// What makers of parts write when nobody told them what becomes of it.
constexpr const char* UnknownModel = "System Product Name (System manufacturer)";

// The level is a fraction: 0.25 is multiplied to 25 before the percent sign is added. A device
// that reports no level gives "n/a", which differs from an empty battery.
std::string BatteryText() {
    const std::optional<float> level = Engine::MachineInfo::BatteryLevel();
    return level ? Engine::Format("{0}%", *level * 100) : "n/a";
}

}  // namespace

void UrlSupportProvider::OpenUrl() const {
    if (!url.empty()) Engine::Device::Current().OpenUrl(url);
}

// The two addresses are independent: without the first, Initialized() is false, but reports can
// still be sent.
CustomerSupport::CustomerSupport()
    : CustomerSupport(std::make_unique<UrlSupportProvider>(HelpSite::Data().address),
                      {HelpSite::Data().reportsAddress, HelpSite::Data().reportsApiKey}) {}

Metadata CustomerSupport::GetMetadata() {
    const std::string model = DeviceInfo::Model();
    Engine::Device& device = Engine::Device::Current();
    return {{PlayerIdField, PlayerProfile::PlayerId()},
            {AppNameField, BuildInfo::Data().productName},
            {AppVersionField, BuildInfo::AppVersion()},
            // Both are built together.
            {EngineVersionField, BuildInfo::AppVersion()},
            {PlatformField, "Linux"},
            {OsVersionField, DeviceInfo::SystemVersion()},
            {RegionField, device.Get<std::string>("DeviceInfo", "getRegionName") + " (" + Region::Id() + ")"},
            {LanguageField, device.Get<std::string>("DeviceInfo", "getLanguageName")},
            {DeviceModelField, model.empty() || model == UnknownModel ? "n/a" : model},
            {SystemMemoryField, std::to_string(Engine::MachineInfo::Get().memoryMegabytes)},
            {GraphicMemoryField, std::to_string(Engine::GraphicsDevice::Current().Facts().memoryMegabytes)},
            {BatteryLevelField, BatteryText()},
            {NetworkTypeField, Engine::MachineInfo::HasNetwork() ? "WiFi" : "None"}};
}

// The provider must not be null, since it is used unchecked.
ICustomerSupportProvider& CustomerSupport::Provider() {
    provider->SetMetadata(GetMetadata());
    return *provider;
}

}  // namespace Dravo::Modules::CustomerSupportModule
