#pragma once

#include <any>
#include <typeindex>

#include "libs/networking/SecureNetworking.h"
#include "libs/singletons/SingleInstance.h"

namespace Dravo {

/// A JSON document of the maker's older configuration service, kept between runs, from which any module reads its
/// section. It is downloaded at every start and after long pauses; where from, and with which name and password, stands
/// in settings/RemoteConfigData.json. Without an address nothing is downloaded, and what was kept doesn't count.
class RemoteConfig : public AutoCreateManager<RemoteConfig> {
public:
    static constexpr const char* ApiVersion = "2.1.0";

    /// Stands for the web request, in tests and where another client has to be used.
    struct Request {
        std::string url, path, userName, password;
        Harrowen::SecureNetworking::Values queryParameters;
    };
    using ClientGet = std::function<void(Request request, std::function<void(bool success, std::string body)> answer)>;

    /// Once, when the first scene is there.
    static void Initialize(ClientGet clientGet = {});
    static bool Initialized();
    /// Where the document is when the settings name no address. Asks there at once.
    static void SetService(std::string url);

    /// The section of that name; the default when it is missing or doesn't fit.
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
    /// Downloads another document. Until it is there, there is none; when it can't be had, the old one counts again.
    static void ForceUpdate();
    /// Go out with every request; those whose name is already there are left out.
    static void AddCustomParameters(const Harrowen::SecureNetworking::Values& customParameters);

    static Engine::Event<>& DownloadStarted() { return events->started; }
    static Engine::Event<>& DownloadFinished() { return events->finished; }
    static Engine::Event<>& DownloadFailed() { return events->failed; }
    /// There is another document: readers look at their sections again.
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
    /// False when there is no such section, or it can't be read.
    bool Read(const std::string& rootElement, const std::function<void(const Engine::Json& section)>& read);
    void Download();
    void HandleAnswer(bool success, const std::string& body);
    void UpdateLocalConfig(const std::string& newConfig);
    Harrowen::SecureNetworking::Values GetQueryParameters() const;

    std::string dataCached;
    std::map<std::pair<std::string, std::type_index>, std::any> objectCache;
    /// A forced update is to replace the document.
    bool outdated = false;
    bool downloading = false, downloadAgain = false;
    double downloadTime = 0;
    Engine::Subscription pausing;
};

}  // namespace Dravo
