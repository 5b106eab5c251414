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

/// How the older configuration service knows the game.
struct RemoteConfigApiCredentials {
    std::string Endpoint, User, Password;

    /// Out of settings/RemoteConfigCredentials.json.
    static RemoteConfigApiCredentials DefaultCredentials(std::string endpoint, PlatformEnvironment environment);
};

/// One JSON document of the maker's older configuration service, kept between runs, from which anybody reads the
/// section of a name. It is downloaded when the game starts and after long pauses. Main thread only.
class RemoteConfig {
public:
    /// Performs one request; tests have their own.
    using HTTPClientGet = std::function<void(const RemoteConfigApiCredentials& credentials, const std::string& path,
                                             const SecureNetworking::Values& queryParameters,
                                             std::function<void(bool success, const std::string& text)> answer)>;
    /// All of them outlive it.
    struct Services {
        const PlatformDeviceInfo& DeviceInfo;
        const PlatformIdentification& Identification;
        const TrackingTransparencyService& TrackingTransparency;
    };
    /// The first download begins in the next frame; without an endpoint there is none.
    RemoteConfig(RemoteConfigApiCredentials credentials, const Services& services, HTTPClientGet httpClientGet = {});
    RemoteConfig(const RemoteConfig&) = delete;
    RemoteConfig& operator=(const RemoteConfig&) = delete;

    Engine::Event<> DownloadStarted, DownloadFinished;
    /// With what came instead of the document.
    Engine::Event<const std::string&> DownloadFailed;
    Engine::Event<> ConfigChanged, ConfigUnchanged;

    /// The section of that name; the default when there is none or it is no T.
    template <class T>
    T Get(const std::string& rootElement, const T& defaultValue = {}) {
        const Engine::Json* all = Document();
        if (!all) return defaultValue;
        std::any& known = objectCache[{rootElement, typeid(T)}];
        if (!known.has_value()) known = Read(*all, rootElement, defaultValue);
        return std::any_cast<const T&>(known);
    }
    /// Empty when there is none.
    const std::string& Data();

    SecureNetworking::Values GetQueryParameters() const;
    /// They go out with every request, as they are then. Adding them again changes nothing.
    void AddCustomParameters(std::shared_ptr<const SecureNetworking::Values> parameters);
    /// Downloads another document. Until it is there, there is none; when it can't be had, the old one counts again.
    void ForceUpdate();
    /// Takes a document in place of the one there. False for what is no JSON object.
    bool UpdateLocalConfig(const std::string& newConfig);

private:
    template <class T>
    static T Read(const Engine::Json& all, const std::string& rootElement, const T& defaultValue) {
        const auto section = all.find(rootElement);
        if (section == all.end() || section->is_null()) return defaultValue;
        try {
            return Engine::FromJson<T>(*section);
        } catch (const Engine::JsonError& error) {
            SayDamaged(error);
            return defaultValue;
        }
    }
    static void SayDamaged(const Engine::JsonError& error);
    std::string PrefsKeyCacheData() const;
    /// Null when there is none.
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
    /// A forced update is to replace it.
    bool isOutdated = false;
    std::map<std::pair<std::string, std::type_index>, std::any> objectCache;

    bool isDownloading = false, shouldDownloadAgain = false;
    double downloadTime = 0;
    Engine::Subscription pausing;
    const std::shared_ptr<RemoteConfig*> self = std::make_shared<RemoteConfig*>(this);
};

}  // namespace Harrowen::Platform
