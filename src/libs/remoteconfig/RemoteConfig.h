#pragma once

#include <any>
#include <typeindex>

#include "libs/networking/SecureNetworking.h"
#include "libs/singletons/SingleInstance.h"

namespace Dravo {

/// The game's configuration from the studio's older service: a JSON document in which each module reads its own
/// section. It is downloaded at each start and when the game resumes after a long pause, and is stored between runs.
/// The service's address and login are in settings/RemoteConfigData.json. Without an address nothing is downloaded, and
/// the stored document isn't used.
class RemoteConfig : public AutoCreateManager<RemoteConfig> {
public:
    static constexpr const char* ApiVersion = "2.1.0";

    /// A request to the service. Tests and other clients can replace the function that sends it.
    struct Request {
        std::string url, path, userName, password;
        Harrowen::SecureNetworking::Values queryParameters;
    };
    using ClientGet = std::function<void(Request request, std::function<void(bool success, std::string body)> answer)>;

    /// Call it once, when the first scene has been loaded.
    static void Initialize(ClientGet clientGet = {});
    static bool Initialized();
    /// Sets the service's address if the settings don't contain one, and downloads the document.
    static void SetService(std::string url);

    /// Returns the section with this name, or the default if it is missing or can't be converted to T.
    template <class T>
    static T Get(const std::string& rootElement, const T& defaultValue = {}) {
        RemoteConfig* config = Instance();
        if (!config || config->Document().empty()) return defaultValue;
        std::any& known = config->objectCache[{rootElement, typeid(T)}];
        if (!known.has_value()) {
            T value = defaultValue;
            known = config->Read(rootElement, [&](const Engine::Json& json) { value = Engine::FromJson<T>(json); })
                        ? value
                        : defaultValue;
        }
        return std::any_cast<const T&>(known);
    }
    /// Downloads the document again. Until it arrives, Get returns the default values. If the download fails, the old
    /// document is used again.
    static void ForceUpdate();
    /// Adds parameters to every request. Skips those whose name was added before.
    static void AddCustomParameters(const Harrowen::SecureNetworking::Values& customParameters);

    static Engine::Event<>& DownloadStarted() { return events->started; }
    static Engine::Event<>& DownloadFinished() { return events->finished; }
    static Engine::Event<>& DownloadFailed() { return events->failed; }
    /// Raised when the document has changed. Modules should read their sections again.
    static Engine::Event<>& Changed() { return events->changed; }
    static Engine::Event<>& ConfigUnchanged() { return events->unchanged; }

    void OnCreate() override;
    void OnStart() override;

private:
    struct Events {
        Engine::Event<> started, finished, failed, changed, unchanged;
    };
    static inline const Engine::WorldLocal<Events> events;

    const std::string& Document();
    void SetDocument(const std::string& value);
    /// Returns false if the section is missing or can't be read.
    bool Read(const std::string& rootElement, const std::function<void(const Engine::Json& section)>& read);
    void Download();
    void HandleAnswer(bool success, const std::string& body);
    void UpdateLocalConfig(const std::string& newConfig);
    Harrowen::SecureNetworking::Values GetQueryParameters() const;

    std::string dataCached;
    std::map<std::pair<std::string, std::type_index>, std::any> objectCache;
    /// True while a forced update is running, which hides the old document.
    bool outdated = false;
    bool downloading = false, downloadAgain = false;
    double downloadTime = 0;
    Engine::Subscription pausing;
};

}  // namespace Dravo
