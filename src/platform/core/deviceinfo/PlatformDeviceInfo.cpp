#include "platform/core/deviceinfo/PlatformDeviceInfo.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Format.h"
#include "engine/device/Device.h"
#include "engine/device/MachineInfo.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Texture.h"
#include "platform/core/deviceinfo/DeviceParameters.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* DeviceInfoClass = "riz.ovivididazorada.zeruvavo.DeviceInfo";

std::string Flag(bool value) {
    return value ? "True" : "False";
}

/// Returns the names of all texture formats that the engine knows. OpenGL 4.5 guarantees them on every device.
std::string TextureFormatNames(bool isTarget) {
    std::string names;
    for (int i = 0; i <= int(Engine::TextureFormat::Depth32F); ++i) {
        if (!isTarget && i == int(Engine::TextureFormat::Depth32F)) continue;
        names += (names.empty() ? "" : ",") + std::string(Engine::EnumName(Engine::TextureFormat(i)));
    }
    return names;
}

}  // namespace

AnalyticsParameters DeviceParameters(const std::string& deviceGroup) {
    const Engine::MachineInfo& machine = Engine::MachineInfo::Get();
    const Engine::GraphicsDevice& graphics = Engine::GraphicsDevice::Current();
    const Engine::DeviceFacts& facts = graphics.Facts();
    const Engine::DisplayFacts& display = graphics.Display();
    // OpenGL 4.5 guarantees these features, so they are there whenever the engine can draw.
    const std::string able = Flag(graphics.Draws());
    return {{"deviceModel", machine.model},
            {"operatingSystem", machine.operatingSystem},
            {"systemMemorySize", std::to_string(machine.memoryMegabytes)},
            {"processorCount", std::to_string(machine.processorCount)},
            {"processorFrequency", std::to_string(machine.processorMegahertz)},
            {"processorType", machine.processorType},
            {"supportsInstancing", able},
            {"supportsShadows", able},
            {"graphicsDeviceType", facts.interface},
            {"graphicsDeviceName", facts.name},
            {"graphicsDeviceVendor", facts.vendor},
            {"graphicsDeviceVersion", facts.version},
            {"graphicsMemorySize", std::to_string(facts.memoryMegabytes)},
            {"graphicsMultiThreaded", Flag(false)},
            {"graphicsShaderLevel", std::to_string(facts.shaderLevel)},
            {"maxTextureSize", std::to_string(facts.maxTextureSize)},
            {"maxCubemapSize", std::to_string(facts.maxTextureSize)},
            {"screenDPI", Engine::Format("{0}", display.dotsPerInch)},
            {"screenHeight", std::to_string(display.height)},
            {"screenWidth", std::to_string(display.width)},
            {"supports2DArrayTextures", able},
            {"supports3DRenderTextures", able},
            {"supports3DTextures", able},
            {"supportedRenderTargetCount", std::to_string(facts.targetCount)},
            {"supportsComputeShaders", able},
            {"supportsCubemapArrayTextures", able},
            {"supportsSeparatedRenderTargetsBlend", able},
            {"supportsSetConstantBuffer", able},
            {"supportedTextureFormat", graphics.Draws() ? TextureFormatNames(false) : ""},
            {"supportedRenderTextureFormat", graphics.Draws() ? TextureFormatNames(true) : ""},
            {"androidDeviceGroupName", deviceGroup}};
}

std::string SystemInfo::ToString() const {
    std::string android;
    if (Android) {
        android = Engine::Format(
            "SystemAndroidInfo: APILevel={0}, Brand={1}, Device={2}, AndroidId={3}, isGooglePlayServicesAvailable={4}",
            Android->APILevel, Android->Brand, Android->Device, Android->AndroidId,
            Flag(Android->IsGooglePlayServicesAvailable));
    }
    return Engine::Format("SystemInfo: Platform={0}, Version={1}, TotalMemorySize={2}MB, GPUName={3}, ",
                          Engine::EnumName(Platform), Version, TotalMemorySize, GPUName) +
           "Android={ " + android + " }, iOS={  }";
}

std::string RegionInfo::ToString() const {
    return "RegionInfo: CountryCode=" + CountryCode + ", LanguageCode=" + LanguageCode +
           ", TimeZoneOffset=" + TimeZoneOffset;
}

PlatformDeviceInfo::PlatformDeviceInfo(PlatformApplicationEvents& events)
    : foreground(events.ApplicationEnteredForeground.Subscribe([this] { Refresh(); })) {
    Refresh();
}

void PlatformDeviceInfo::Refresh() {
    Engine::Device& device = Engine::Device::Current();
    auto text = [&device](const char* method) { return device.Get<std::string>(DeviceInfoClass, method); };
    SystemInfo read;
    read.Version = text("getSystemVersion");
    read.TotalMemorySize = Engine::MachineInfo::Get().memoryMegabytes;
    read.GPUName = Engine::GraphicsDevice::Current().Facts().name;
    if (const int apiLevel = device.Get<int>(DeviceInfoClass, "getSystemSdkInt")) {
        read.Platform = PlatformType::Android;
        read.Android = {apiLevel, text("getBrand"), text("getDevice"), text("getAndroidId"),
                        device.Get<bool>(DeviceInfoClass, "isGooglePlayServicesAvailable")};
    }
    system = std::move(read);
    region = {text("getRegionCode"), text("getLanguageCode"), text("getRegionTimezone")};
    model = text("getDeviceModel");
}

std::vector<HarrowenApp> PlatformDeviceInfo::FetchInstalledHarrowenApps() const {
    const ZorvAppsInfo& known = ZorvAppsInfo::Data();
    Engine::Json packages = Engine::Json::array();
    for (const HarrowenApp& app : known.Apps) packages.push_back(app.PackageName);
    std::vector<HarrowenApp> installed;
    for (const auto& name :
         Engine::Device::Current().Get<std::vector<std::string>>(DeviceInfoClass, "getInstalledApps", {packages})) {
        if (const HarrowenApp* app = known.AppByPackageName(name)) installed.push_back(*app);
    }
    return installed;
}

void PlatformDeviceInfo::EnableAnalytics(IAnalytics& analytics) const {
    const SystemAndroidInfo android = system.Android.value_or(SystemAndroidInfo());
    analytics.SendEvent("DeviceParameters", DeviceParameters(android.Brand + " " + android.Device), false);
}

}  // namespace Harrowen::Platform
