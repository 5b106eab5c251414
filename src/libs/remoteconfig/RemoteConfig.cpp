#include "libs/remoteconfig/RemoteConfig.h"

#include "engine/device/Device.h"
#include "libs/analytics/Analytics.h"
#include "libs/analytics/Monitor.h"
#include "libs/installation/BuildInfo.h"
#include "libs/installation/DeviceInfo.h"
#include "libs/settings/ModuleData.h"

namespace Dravo {
namespace {

using Harrowen::SecureNetworking;

const Engine::RegisterComponents<RemoteConfig> registered;

constexpr const char* CacheKey = "RemoteConfig.CacheData";
constexpr const char* DeviceClass = "RemoteConfig";
constexpr double SecondsBetweenDownloads = 660;
constexpr size_t MostBytesFromGameServers = 1 << 20;

struct RemoteConfigData : ModuleData<RemoteConfigData> {
    struct ConfigAccess {
        std::string productionUrl, productionUserName, productionPassword;
        void Describe(Engine::Fields& fields) {
            fields("productionUrl", productionUrl)("productionUserName", productionUserName);
            fields("productionPassword", productionPassword);
        }
    } access;
    void Describe(Engine::Fields& fields) { fields("access", access); }
};

/// State that must outlive the component.
struct Module {
    bool initialized = false;
    RemoteConfig::ClientGet clientGet;
    SecureNetworking::Values customParameters;
    Monitor monitor{"RemoteConfig"};
    std::string otherService;
};
const Engine::WorldLocal<Module> module;

const std::string& AddressOfDocument() {
    const std::string& configured = RemoteConfigData::Data().access.productionUrl;
    return configured.empty() ? module->otherService : configured;
}

/// The login page of a public Wi-Fi also counts as success, but isn't JSON.
bool IsDocument(const std::string& body) {
    try {
        return Engine::ParseJson(body).is_object();
    } catch (const Engine::JsonError&) {
        return false;
    }
}

/// Returns why an answer can't be used. Null if it can.
const char* WhyUnusable(const std::string& body) {
    // Anybody can run a game server, and the document stays on the player's disk.
    const bool isFromGameServer = RemoteConfigData::Data().access.productionUrl.empty();
    if (isFromGameServer && body.size() > MostBytesFromGameServers) return "is larger than 1 MB";
    return IsDocument(body) ? nullptr : "is no JSON object";
}

void GetFromService(RemoteConfig::Request request, std::function<void(bool, std::string)> answer) {
    auto callback = [answer = std::move(answer)](const SecureNetworking::Response* response) {
        answer(response && response->IsSuccess(), response ? response->DataAsText() : std::string());
    };
    SecureNetworking::Get(request.url, request.path, request.userName, request.password, std::move(callback),
                          request.queryParameters);
}

}  // namespace

void RemoteConfig::Initialize(ClientGet clientGet) {
    if (module->initialized) {
        Engine::Log(Engine::LogLevel::Info, "RemoteConfig lib is already initialized");
        return;
    }
    module->initialized = true;
    module->clientGet = clientGet ? std::move(clientGet) : GetFromService;
    Create();
}

void RemoteConfig::SetService(std::string url) {
    const bool counts = RemoteConfigData::Data().access.productionUrl.empty();
    const bool isFirst = module->otherService.empty();
    module->otherService = std::move(url);
    // The stored document may come from another server, so it must be replaced.
    if (counts && isFirst) return ForceUpdate();
    if (RemoteConfig* config = counts ? Instance() : nullptr) config->Download();
}

bool RemoteConfig::Initialized() {
    return module->initialized;
}

void RemoteConfig::OnCreate() {
    AutoCreateManager::OnCreate();
    if (!module->clientGet) module->clientGet = GetFromService;
    if (Analytics::IsInstalled()) Analytics::Initialize();
    Engine::Device::Of(GetWorld()).Call(DeviceClass, "Init");
    pausing = GetWorld().OnPause.Subscribe([this](bool paused) {
        double now = GetWorld().Time().RealSinceStart();
        if (!paused && now - downloadTime > SecondsBetweenDownloads) Download();
    });
}

void RemoteConfig::OnStart() {
    Download();
    if (!Document().empty()) Engine::Device::Of(GetWorld()).Call(DeviceClass, "SetData", {Document()});
}

void RemoteConfig::Download() {
    auto& access = RemoteConfigData::Data().access;
    if (downloading || AddressOfDocument().empty()) return;
    downloading = true;
    downloadTime = GetWorld().Time().RealSinceStart();
    DownloadStarted().Raise();
    Request request{AddressOfDocument(), "/config", access.productionUserName, access.productionPassword,
                    GetQueryParameters()};
    module->clientGet(std::move(request), [self = Engine::Ref(this)](bool success, const std::string& body) {
        if (self) self->HandleAnswer(success, body);
    });
}

void RemoteConfig::HandleAnswer(bool success, const std::string& body) {
    if (const char* problem = success ? WhyUnusable(body) : nullptr) {
        success = false;
        Engine::Log(Engine::LogLevel::Warning,
                    std::string("The remote configuration ") + problem + ": the last one stays");
    }
    downloading = false;
    auto duration = int64_t((GetWorld().Time().RealSinceStart() - downloadTime) * 1000);
    if (std::exchange(downloadAgain, false)) {
        Download();
    } else if (success) {
        UpdateLocalConfig(body);
        DownloadFinished().Raise();
    } else {
        outdated = false;
        DownloadFailed().Raise();
    }
    AnalyticsParameters parameters{{"success", success ? "True" : "False"}};
    if (!success) parameters["response"] = body;
    parameters["duration"] = std::to_string(duration);
    module->monitor.LogEvent("download", parameters);
}

SecureNetworking::Values RemoteConfig::GetQueryParameters() const {
    SecureNetworking::Values values{
        {"region", Region::Id()},
        {"language", Region::Locale()},
        {"os_v", DeviceInfo::SystemVersion()},
        {"device_type", DeviceInfo::Model()},
        {"adid", Analytics::AdId()},
        {"activation_date", Analytics::ActivationDate()},
        {"fiu", Analytics::FirstInstallId()},
        {"fresh_install", Analytics::IsFirstSession() ? "True" : "False"},
        {"platform", "android"},
        {"build_n", BuildInfo::BuildNumber()},
        {"lib_v", ApiVersion},
        {"game_v", BuildInfo::AppVersion()},
        {"bundle_id", BuildInfo::Data().bundleIdentifier},
    };
    values.insert(values.end(), module->customParameters.begin(), module->customParameters.end());
    return values;
}

void RemoteConfig::AddCustomParameters(const SecureNetworking::Values& customParameters) {
    auto& known = module->customParameters;
    for (auto& parameter : customParameters) {
        auto sameName = [&](auto& other) { return other.first == parameter.first; };
        if (std::none_of(known.begin(), known.end(), sameName)) known.push_back(parameter);
    }
}

void RemoteConfig::ForceUpdate() {
    RemoteConfig* config = Instance();
    if (!config) return;
    if (AddressOfDocument().empty()) return;
    config->downloadAgain = config->downloading;
    config->outdated = true;
    config->objectCache.clear();
    config->Download();
}

// The document

const std::string& RemoteConfig::Document() {
    static const std::string none;
    if (outdated || AddressOfDocument().empty()) return none;
    if (dataCached.empty()) dataCached = GetWorld().GetPreferences().GetString(CacheKey);
    return dataCached;
}

void RemoteConfig::SetDocument(const std::string& value) {
    dataCached = value;
    outdated = false;
    objectCache.clear();
    Engine::Preferences& store = GetWorld().GetPreferences();
    store.SetString(CacheKey, value);
    store.Save();
}

void RemoteConfig::UpdateLocalConfig(const std::string& newConfig) {
    if (newConfig == Document()) return ConfigUnchanged().Raise();
    SetDocument(newConfig);
    Engine::Device::Of(GetWorld()).Call(DeviceClass, "SetData", {newConfig});
    Changed().Raise();
}

bool RemoteConfig::Read(const std::string& rootElement, const std::function<void(const Engine::Json&)>& read) {
    try {
        Engine::Json document = Engine::ParseJson(Document());
        auto section = document.find(rootElement);
        if (section == document.end() || section->is_null()) return false;
        read(*section);
        return true;
    } catch (const Engine::JsonError& error) {
        Engine::Log(Engine::LogLevel::Warning,
                    "The remote configuration's \"" + rootElement + "\" can't be read: " + error.what());
        module->monitor.LogEvent("failToDeserializeResponse", {{"response", Document()}});
        return false;
    }
}

}  // namespace Dravo
