#include "platform/services/playtest/DeviceInformation.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Text.h"

namespace Harrowen::Platform::Playtest {

DeviceInformation::DeviceInformation(const PlatformDeviceInfo& device, const PlatformIdentification& identification,
                                     const TrackingTransparencyService& tracking)
    : ActivationDate(
          Engine::DateTime::FromUnixSeconds(identification.FirstInstall().gameInstallTimestamp).ToString("yyyy-MM-dd")),
      FirstInstallId(identification.DeviceId()),
      AdvertisingId(Engine::ToLower(tracking.AdvertisementId())),
      LanguageCode(device.Region().LanguageCode),
      DeviceModel(device.Model()),
      RegionCode(device.Region().CountryCode),
      AppVersion(identification.GameVersion()),
      TenantId(identification.TenantId()),
      OSVersion(device.System().Version),
      Platform(Engine::ToLower(Engine::EnumName(device.System().Platform))),
      PlayerId(identification.Player().AccountId()),
      SDKVersion(PlatformIdentification::PLATFORM_VERSION) {}

}  // namespace Harrowen::Platform::Playtest
