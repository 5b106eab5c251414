#include "libs/support/CustomerSupport.h"

#include <unistd.h>

#include "engine/device/Device.h"
#include "libs/modules/BuildInfo.h"
#include "libs/modules/DeviceInfo.h"
#include "libs/modules/ModuleData.h"
#include "libs/modules/PlayerProfile.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {

/// Where the help desk is on the web.
struct HelpSite : ModuleData<HelpSite> {
    std::string address;

    void Describe(Engine::Fields& fields) { fields("address", address); }
};

/// The help desk's numbers of what it wants to know.
enum MetadataField : int64_t {
    PlayerIdField = 12585062559377,
    AppNameField = 12805574505489,
    AppVersionField = 12709236023569,
    PlatformField = 12709209229969,
    OsVersionField = 12709291207185,
    RegionField = 12709374881169,
    LanguageField = 12805570941585,
    DeviceModelField = 12709293568401,
    SystemMemoryField = 12709314978833,
};

std::string MemoryInMegabytes() {
    return std::to_string(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / (1024 * 1024));
}

}  // namespace

void UrlSupportProvider::OpenUrl() const {
    if (!url.empty()) Engine::Device::Current().OpenUrl(url);
}

CustomerSupport::CustomerSupport() : CustomerSupport(std::make_unique<UrlSupportProvider>(HelpSite::Data().address)) {}

Metadata CustomerSupport::GetMetadata() {
    const std::string model = DeviceInfo::Model();
    return {{PlayerIdField, PlayerProfile::PlayerId()},
            {AppNameField, BuildInfo::Data().productName},
            {AppVersionField, BuildInfo::AppVersion()},
            {PlatformField, "Linux"},
            {OsVersionField, DeviceInfo::SystemVersion()},
            {RegionField, Region::Id()},
            {LanguageField, Region::Locale()},
            {DeviceModelField, model.empty() ? "n/a" : model},
            {SystemMemoryField, MemoryInMegabytes()}};
}

ICustomerSupportProvider& CustomerSupport::Provider() {
    provider->SetMetadata(GetMetadata());
    return *provider;
}

}  // namespace Dravo::Modules::CustomerSupportModule
