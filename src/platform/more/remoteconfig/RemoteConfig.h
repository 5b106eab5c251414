#pragma once

#include <any>
#include <map>
#include <typeindex>

#include "engine/base/Json.h"
#include "libs/networking/SecureNetworking.h"
#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"

namespace Harrowen::Platform {

/// Login data for the older configuration service.
struct RemoteConfigApiCredentials {
    std::string Endpoint, User, Password;

    /// Reads user and password from settings/RemoteConfigCredentials.json.
    static RemoteConfigApiCredentials DefaultCredentials(std::string endpoint, PlatformEnvironment environment);
};

/// The game's configuration from the studio's older service: one JSON document with named sections. It is downloaded at
/// each start of the game and when the game resumes after a long pause, and is stored between runs. Use it only on the
/// main thread.
class RemoteConfig {
public:
    /// Sends one HTTP request. Tests replace it.
    using HTTPClientGet = std::function<void(const RemoteConfigApiCredentials& credentials, const std::string& path,
                                             const SecureNetworking::Values& queryParameters,
                                             std::function<void(bool success, const std::string& text)> answer)>;
    /// Platform services that RemoteConfig uses until End.
    struct Services {
        const PlatformDeviceInfo& DeviceInfo;
        const PlatformIdentification& Identification;
        const TrackingTransparencyService& TrackingTransparency;
    };
    /// Starts the first download in the next frame. Without an endpoint nothing is ever downloaded.
    RemoteConfig(RemoteConfigApiCredentials credentials, const Services& services, HTTPClientGet httpClientGet = {});
    RemoteConfig(const RemoteConfig&) = delete;
    RemoteConfig& operator=(const RemoteConfig&) = delete;
    /// Keeps the current document for good: from now on, nothing is downloaded or changed.
    void End();

    Engine::Event<> DownloadStarted, DownloadFinished;
    /// The argument is the text that was received instead of the document.
    Engine::Event<const std::string&> DownloadFailed;
    Engine::Event<> ConfigChanged, ConfigUnchanged;

    /// Returns the section with this name, or the default if it is missing or can't be converted to T. In that
    /// case, later calls return the first call's default until the document changes.
    template <class T>
    T Get(const std::string& rootElement, const T& defaultValue = {}) {
        const Engine::Json* all = Document();
        if (!all) return defaultValue;
        std::any& known = objectCache[{rootElement, typeid(T)}];
        if (!known.has_value()) known = Read(*all, rootElement, defaultValue);
        return std::any_cast<const T&>(known);
    }
    /// Text of the whole document. Empty if there is none.
    const std::string& Data();

    /// Empty after End.
    SecureNetworking::Values GetQueryParameters() const;
    /// Sends these parameters with every request, and reads their current values each time. Adding the same object
    /// again does nothing.
    void AddCustomParameters(std::shared_ptr<const SecureNetworking::Values> parameters);
    /// Downloads the document again. Until the download has finished, Get returns only defaults. If it fails, the old
    /// document is used again.
    void ForceUpdate();
    /// Replaces the document. Returns false if the text isn't a JSON object.
    bool UpdateLocalConfig(const std::string& newConfig);

private:
    template <class T>
    static T Read(const Engine::Json& all, const std::string& rootElement, const T& defaultValue) {
        const auto section = all.find(rootElement);
        if (section == all.end() || section->is_null()) return defaultValue;
        try {
            return Convert<T>(*section);
        } catch (const Engine::JsonError& error) {
            SayDamaged(error);
            return defaultValue;
        }
    }
    template <class T>
    static T Convert(const Engine::Json& section) {
        if (section.is_string()) {
            try {  // a section may be a text that contains its JSON
                return Engine::FromJson<T>(Engine::ParseJson(section.get_ref<const std::string&>()));
            } catch (const Engine::JsonError&) {  // a plain text
            }
        }
        return Engine::FromJson<T>(section);
    }
    static void SayDamaged(const Engine::JsonError& error);
    std::string PrefsKeyCacheData() const;
    /// Null if no document is available.
    const Engine::Json* Document();
    void Load();
    void Download();
    void HandleAnswer(bool success, const std::string& text);

    const RemoteConfigApiCredentials credentials;
    const Services services;
    const HTTPClientGet httpClientGet;
    std::vector<std::shared_ptr<const SecureNetworking::Values>> customParametersList;

    bool isLoaded = false;
    std::string dataCached;
    Engine::Json document;
    /// True while a forced update is running, which hides the old document.
    bool isOutdated = false;
    std::map<std::pair<std::string, std::type_index>, std::any> objectCache;

    bool isDownloading = false, shouldDownloadAgain = false;
    double downloadTime = 0;
    Engine::Subscription pausing;
    /// Null after End. Running requests hold a weak pointer to it.
    std::shared_ptr<RemoteConfig*> self = std::make_shared<RemoteConfig*>(this);
};

}  // namespace Harrowen::Platform
