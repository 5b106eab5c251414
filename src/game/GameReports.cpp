/*
 * Turns events of the running game into analytics events by two routes. Some are built with
 * AnalyticsEvent, which collects its values through chained calls and goes out with Send, and
 * others pass a finished set of parameters straight to Dravo's SendEvent. The constructor's
 * subscriptions work by themselves, whereas ReportStart and the static functions send something
 * only when they are called. Data about the device comes from one helper, so that the milestone,
 * low memory and device events agree on names and values.
 */
#include "game/GameReports.h"

#include <malloc.h>

#include "analytics/AnalyticsEvent.h"
#include "core/input/ControllerInputManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/OnboardingConfigData.h"
#include "engine/world/World.h"
#include "libs/analytics/Analytics.h"
#include "libs/installation/DeviceInfo.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsRequestor.h"
#include "metagame/facts/PlayerStatus.h"
#include "metagame/platform/PlatformSetup.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "platform/HarrowenPlatform.h"
#include "platform/core/deviceinfo/DeviceParameters.h"
#include "ui/framework/Framework.h"

namespace Stratolance {

/// Returns details of the device for the game's own events. The platform's event "DeviceParameters" has a few more.
static Harrowen::Platform::AnalyticsParameters DeviceFacts() {
    auto facts = Harrowen::Platform::DeviceParameters({});
    // This is a list of exclusions: a parameter that the platform adds later will appear in the
    // game's events by itself unless its name is added here.
    for (const char* name :
         {"screenDPI", "screenHeight", "screenWidth", "supportsSetConstantBuffer", "androidDeviceGroupName"}) {
        facts.erase(name);
    }
    return facts;
}

// Sends one event per device, so two gamepads that connect together give two events with the same
// id. An unsupported device is reported too, with Compatible set to false.
static void ReportControllers(const char* id, const ControllerInputManager::Devices& devices) {
    for (const Engine::GamepadInfo& device : devices) {
        const ControllerType type = ControllerInputManager::GetConnectedControllerType(device);
        AnalyticsEvent event(id);
        event("Type", Engine::EnumName(type))("DeviceId", device.id)("Name", device.name);
        event("Manufacturer", device.manufacturer)("Product", device.product)("Class", device.deviceClass);
        event("Version", device.version)("InterfaceName", device.interfaceName);
        event("Compatible", type != ControllerType::Unsupported).Send();
    }
}

GameReports::GameReports() {
    subscriptions += Framework::Current().OnScreenDisplayed.Subscribe(
        [](const std::string& view) { AnalyticsEvent("ScreenDisplayed")("ScreenName", view).Send(); });
    ControllerInputManager& controllers = *ControllerInputManager::Instance();
    subscriptions += controllers.OnDevicesConnected.Subscribe(
        [](const ControllerInputManager::Devices& devices) { ReportControllers("ControllerConnected", devices); });
    subscriptions += controllers.OnDevicesDisconnected.Subscribe(
        [](const ControllerInputManager::Devices& devices) { ReportControllers("ControllerDisconnected", devices); });
}

void GameReports::ReportStart(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs,
                              MetagameRequestorCollection& requestors) {
    ReportDevice(caches.player->PlayerId());
    // The callback holds references, not copies. The caches and configs must therefore live until
    // the clan war request has been answered.
    const auto reportStatus = [&caches, &configs] { ReportPlayerStatus(caches, configs); };
    if (caches.clan->HasClan()) {
        // The report includes the clan's war, which isn't part of the login.
        requestors.clanWars->GetInfo(reportStatus, [reportStatus](const auto&) { reportStatus(); });
    } else {
        reportStatus();
    }
    AnalyticsEvent("GameInitializedOnline")("CountryCode", Dravo::Region::Id()).Send();
    // The test group is derived from the configured mode of the first practice match. Exactly
    // "skirmish" gives SkirmishGroup, and every other value, including an empty one, counts as
    // PayloadGroup.
    const bool beginsWithSkirmish = configs.OnboardingConfigData().FirstPracticeMatchMode() == "skirmish";
    AnalyticsEvent("GameInitializedABTestAttributions")("OnboardingABTest",
                                                        beginsWithSkirmish ? "SkirmishGroup" : "PayloadGroup")
        .Send();
    if (const auto* platform = PlatformSetup::Instance()) {
        // The answer about tracking can come after this method has returned, so the subscription
        // is kept in the object. Each call of ReportStart adds another one, and a second call
        // would make the consent be reported twice.
        subscriptions += platform->TrackingTransparency().OnStatusResolved([](auto status) {
            const bool granted = status == Harrowen::Platform::TrackingTransparencyStatus::Granted;
            AnalyticsEvent("IDFAConsent")("IDFAConsent", granted).Send();
        });
    }
}

void GameReports::ReportLogin(const std::string& playerId, bool isFirst, double seconds) {
    Dravo::Analytics::SendEvent("PlayerAuthenticated", {{"PlayerId", playerId},
                                                        {"IsFirstAuth", isFirst ? "True" : "False"},
                                                        {"AuthTimeInSeconds", ExactText(seconds)}});
}
void GameReports::ReportConfiguration(const std::string& playerId, double seconds) {
    Dravo::Analytics::SendEvent("ConfigsLoaded", {{"PlayerId", playerId}, {"LoadTimeInSeconds", ExactText(seconds)}});
}

// The caller's parameters are written after those of the device, so they win if both use the same
// name.
void GameReports::ReportMilestone(const std::string& id, const Dravo::AnalyticsParameters& more) {
    Dravo::AnalyticsParameters parameters;
    for (auto& [name, value] : DeviceFacts()) parameters[name] = value;
    for (auto& [name, value] : more) parameters[name] = value;
    Dravo::Analytics::SendEvent(id, parameters);
}

void GameReports::ReportLowMemory() {
    const auto device = DeviceFacts();
    // The event is sent even if the device doesn't tell its memory size; the value is then empty.
    // GCTotalMemory is the number of bytes that malloc has handed out and that are still in use.
    const std::string* memory = device.Find("systemMemorySize");
    Dravo::Analytics::SendEvent("ApplicationLowMemory", {{"SystemMemory", memory ? *memory : ""},
                                                         {"GCTotalMemory", std::to_string(mallinfo2().uordblks)}});
}

void GameReports::ReportDevice(const std::string& playerId) {
    AnalyticsEvent event("DeviceSettings");
    for (auto& [name, value] : DeviceFacts()) event(name, value);
    event("PlayerId", playerId).Send();
}

}  // namespace Stratolance
