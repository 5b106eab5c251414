/*
 * Downloads the configuration document, stores its text in the preferences and passes it to the
 * device class for native code. Download sends a request and HandleAnswer gives the text to
 * UpdateLocalConfig, which replaces document, dataCached and the stored copy together. Load reads
 * the stored copy once, at the first need. While isOutdated is set, Data and Document act as if
 * there were no document. The weak pointers to self make late answers harmless: after End or
 * destruction they find nothing to call.
 */
#include "platform/more/remoteconfig/RemoteConfig.h"

#include <algorithm>

#include "engine/base/EnumNames.h"
#include "engine/device/Device.h"
#include "libs/settings/ModuleData.h"

namespace Harrowen::Platform {
namespace {

/// Name of the device class that reads the document for native code.
constexpr const char* DeviceClass = "RemoteConfigWrapper";
// Eleven minutes, counted from the start of the last download, whether or not it succeeded.
constexpr double SecondsBetweenDownloads = 660;

struct RemoteConfigCredentials : Dravo::ModuleData<RemoteConfigCredentials> {
    std::string User, Password, StagingPassword;
    void Describe(Engine::Fields& f) { f("User", User)("Password", Password)("StagingPassword", StagingPassword); }
};

// The sender used when the constructor gets none. Without a response it reports failure with an
// empty text; with an unsuccessful one it passes on the text received.
void GetFromService(const RemoteConfigApiCredentials& credentials, const std::string& path,
                    const SecureNetworking::Values& queryParameters,
                    std::function<void(bool, const std::string&)> answer) {
    SecureNetworking::Get(
        credentials.Endpoint, path, credentials.User, credentials.Password,
        [answer = std::move(answer)](const SecureNetworking::Response* response) {
            answer(response && response->IsSuccess(), response ? response->DataAsText() : std::string());
        },
        queryParameters);
}

}  // namespace

RemoteConfigApiCredentials RemoteConfigApiCredentials::DefaultCredentials(std::string endpoint,
                                                                          PlatformEnvironment environment) {
    const auto& known = RemoteConfigCredentials::Data();
    // Alpha shares the password of Production; other environments get the staging one. The user is
    // the same for both.
    const bool isForPlayers =
        environment == PlatformEnvironment::Production || environment == PlatformEnvironment::Alpha;
    return {std::move(endpoint), known.User, isForPlayers ? known.Password : known.StagingPassword};
}

RemoteConfig::RemoteConfig(RemoteConfigApiCredentials credentials, const Services& services,
                           HTTPClientGet httpClientGet)
    : credentials(std::move(credentials)),
      services(services),
      httpClientGet(httpClientGet ? std::move(httpClientGet) : GetFromService) {
    Engine::World& world = Engine::World::Current();
    Engine::Device::Current().Call(DeviceClass, "Init");
    pausing = world.OnPause.Subscribe([this, &world](bool paused) {
        if (!paused && world.Time().RealSinceStart() - downloadTime > SecondsBetweenDownloads) Download();
    });
    // Waiting for the next frame lets the creator subscribe to events and add custom parameters
    // before the first request is built.
    world.Post([weak = std::weak_ptr(self)] {
        const auto alive = weak.lock();
        if (!alive) return;
        RemoteConfig& config = **alive;
        config.Download();
        // Native code gets the stored document now and needn't wait for the download.
        if (!config.Data().empty()) Engine::Device::Current().Call(DeviceClass, "SetData", {config.Data()});
    });
}

void RemoteConfig::End() {
    // The storage key depends on services.Identification, which is guaranteed only until End, so
    // the stored text must be read now.
    Load();
    // The answer to a running forced update will be ignored, so the old document has to become
    // visible again here.
    isOutdated = false;
    pausing = {};
    self.reset();
}

// The document

std::string RemoteConfig::PrefsKeyCacheData() const {
    // A separate key for each environment keeps a staging document from being loaded in
    // production.
    return "RemoteConfig.CacheData." + std::string(Engine::EnumName(services.Identification.Environment()));
}

void RemoteConfig::Load() {
    // Marked as loaded before reading, so an absent or damaged copy isn't tried again.
    if (std::exchange(isLoaded, true)) return;
    const std::string stored = Engine::World::Current().GetPreferences().GetString(PrefsKeyCacheData());
    if (stored.empty()) return;
    try {
        document = Engine::ParseJson(stored);
        // dataCached stays empty for JSON that isn't an object, and Document then returns null.
        if (document.is_object()) dataCached = stored;
    } catch (const Engine::JsonError& error) {
        SayDamaged(error);
    }
}

const std::string& RemoteConfig::Data() {
    // Data returns a reference, so the empty text must outlive the call.
    static const std::string none;
    Load();
    return isOutdated ? none : dataCached;
}

const Engine::Json* RemoteConfig::Document() {
    return Data().empty() ? nullptr : &document;
}

void RemoteConfig::SayDamaged(const Engine::JsonError& error) {
    Engine::Log(Engine::LogLevel::Error,
                std::string("[RemoteConfig] Could not deserialize server response. Error=") + error.what());
}

bool RemoteConfig::UpdateLocalConfig(const std::string& newConfig) {
    if (!self) return false;
    // Data also triggers Load, which therefore can't overwrite the new document later. During a
    // forced update it returns an empty text, so even an identical document takes the long way and
    // raises ConfigChanged.
    if (newConfig == Data() && !newConfig.empty()) {
        ConfigUnchanged.Raise();
        return true;
    }
    try {
        // Parsed into a separate value, so a damaged text leaves the current document untouched.
        Engine::Json read = Engine::ParseJson(newConfig);
        if (!read.is_object()) throw Engine::JsonError("no JSON object");
        document = std::move(read);
    } catch (const Engine::JsonError& error) {
        SayDamaged(error);
        return false;
    }
    dataCached = newConfig;
    isOutdated = false;
    // Drops converted sections and remembered defaults. This must precede ConfigChanged, whose
    // subscribers may call Get at once.
    objectCache.clear();
    Engine::Preferences& store = Engine::World::Current().GetPreferences();
    store.SetString(PrefsKeyCacheData(), newConfig);
    store.Save();
    Engine::Device::Current().Call(DeviceClass, "SetData", {newConfig});
    ConfigChanged.Raise();
    return true;
}

void RemoteConfig::ForceUpdate() {
    if (!self || credentials.Endpoint.empty()) return;
    Load();
    // Must be read before Download sets isDownloading. If a request is already running, Download
    // below does nothing and HandleAnswer starts the second one.
    shouldDownloadAgain = isDownloading;
    isOutdated = true;
    objectCache.clear();
    Download();
}

// Downloads

void RemoteConfig::Download() {
    if (isDownloading || credentials.Endpoint.empty()) return;
    isDownloading = true;
    downloadTime = Engine::World::Current().Time().RealSinceStart();
    const SecureNetworking::Values parameters = GetQueryParameters();
    DownloadStarted.Raise();
    httpClientGet(credentials, "/config", parameters,
                  [weak = std::weak_ptr(self)](bool success, const std::string& text) {
                      // A failed lock means that End was called or the object is gone.
                      if (const auto alive = weak.lock()) (*alive)->HandleAnswer(success, text);
                  });
}

void RemoteConfig::HandleAnswer(bool success, const std::string& text) {
    // Reset first, because Download would otherwise return at once.
    isDownloading = false;
    // This answer belongs to a request sent before ForceUpdate, so it is dropped even if it
    // succeeded. The old document stays hidden until the next answer.
    if (std::exchange(shouldDownloadAgain, false)) return Download();
    // The login page of a public Wi-Fi also counts as success, but can't be parsed.
    if (success && UpdateLocalConfig(text)) return DownloadFinished.Raise();
    isOutdated = false;
    DownloadFailed.Raise(text);
}

SecureNetworking::Values RemoteConfig::GetQueryParameters() const {
    if (!self) return {};
    const PlatformIdentification& who = services.Identification;
    const PlatformDeviceInfo& device = services.DeviceInfo;
    const std::string build = who.GameBuildNumber();
    const auto installed = Engine::DateTime::FromUnixSeconds(who.FirstInstall().gameInstallTimestamp);
    SecureNetworking::Values values{
        {"region", device.Region().CountryCode},
        {"language", device.Region().LanguageCode},
        {"os_v", device.System().Version},
        {"device_type", device.Model()},
        {"adid", services.TrackingTransparency.AdvertisementId()},
        {"activation_date", installed.ToString("yyyy-MM-dd")},
        {"fiu", who.DeviceId()},
        {"fresh_install", who.IsFirstSession() ? "True" : "False"},
        {"platform", "android"},
        {"lib_v", PlatformIdentification::PLATFORM_VERSION},
        {"game_v", who.GameVersion()},
        {"bundle_id", who.BundleId()},
        {"build_n", build == "0" ? "1" : build},
        {"player_id", who.Player().AccountId()},
        {"project_id", who.ProjectId()},
        {"project_environment", std::string(ToLowercaseString(who.Environment()))},
    };
    // Appended without replacing a pair of the same name above. The values are read through the
    // pointers now, so changes by their owner take effect with the next request.
    for (const auto& more : customParametersList) values.insert(values.end(), more->begin(), more->end());
    return values;
}

void RemoteConfig::AddCustomParameters(std::shared_ptr<const SecureNetworking::Values> parameters) {
    // Compares pointers, not contents: two objects with equal values are both added.
    if (!parameters || std::ranges::find(customParametersList, parameters) != customParametersList.end()) return;
    customParametersList.push_back(std::move(parameters));
}

}  // namespace Harrowen::Platform
