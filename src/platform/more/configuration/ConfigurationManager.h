#pragma once

#include "platform/api/Result.h"
#include "platform/api/ServiceOptions.h"
#include "platform/core/telemetry/PlatformMetrics.h"
#include "platform/more/configuration/DiskCache.h"

namespace Harrowen::Platform::Configuration {

/// Provides the game's configuration, which is divided into named scopes. Each scope comes from the service. If that
/// fails, it comes from the cache of earlier answers or, as a last resort, from files that ship with the game. May
/// outlive the platform. Use it only on the main thread.
class ConfigurationManager : public Engine::Object {
public:
    using Providers = std::vector<std::unique_ptr<IConfigurationProvider>>;
    /// The providers are tried in this order.
    ConfigurationManager(ConfigurationOptions options, Providers providers,
                         std::unique_ptr<DiskCacheWriter> diskCacheWriter, const PlatformLogger& logger,
                         PlatformMetrics& metrics);

    using Fetch = Engine::Task<Result<Scopes>>;
    /// Fails only if no provider has any of the scopes.
    Fetch FetchScopes(std::vector<std::string> scopes, GetScopesArguments args = {}) const;
    /// Uses only the given source.
    Fetch FetchScopes(std::vector<std::string> scopes, ConfigSource configSource, GetScopesArguments args = {}) const;
    /// Deletes the cached answers of the service.
    Engine::Task<> CleanDiskCache() const;

    // The older interface. It requests scopes only from the service and keeps them in memory until the game ends. An
    // empty scope means the default one.
    using AppFilters = std::vector<std::pair<std::string, std::string>>;
    /// Returns the cached configuration and true, or defaultConfig and false if the scope is missing or can't be read.
    template <class T>
    std::pair<T, bool> GetByType(T defaultConfig = {}, const std::string& scope = {}) const {
        const Engine::Json* cached = CachedObject.Find(ScopeOrDefault(scope));
        if (!cached) return {std::move(defaultConfig), false};
        try {
            return {Engine::FromJson<T>(*cached), true};
        } catch (const Engine::JsonError& error) {
            logger.LogError("Failed to deserialize cached configuration of scope '" + ScopeOrDefault(scope) +
                            "'. Returning default config. Exception:\n" + error.what());
            return {std::move(defaultConfig), false};
        }
    }
    template <class T>
    T Get(T defaultConfig = {}, const std::string& scope = {}) const {
        return GetByType<T>(std::move(defaultConfig), scope).first;
    }
    /// If the scope can't be converted to T, the callback gets a default-constructed T.
    template <class T>
    void FetchFromRemote(std::function<void(const Result<T>&)> finished, const std::string& scope = {},
                         AppFilters appFilters = {}) const {
        const std::string name = ScopeOrDefault(scope);
        FetchOlder({name}, std::move(appFilters), [finished = std::move(finished), name](const auto& fetched) {
            if (!fetched.IsSuccessful()) return finished(Result<T>::Error(fetched.Exception()));
            finished(Result<T>::Success(fetched.Value().GetConfigScope(name)->template Parse<T>()));
        });
    }
    void FetchManyFromRemote(std::function<void(const Result<>&)> finished, std::vector<std::string> scopes = {},
                             AppFilters appFilters = {}) const;

private:
    std::string ScopeOrDefault(const std::string& scope) const;
    Engine::Task<GetScopesResponse> GetScopesFrom(IConfigurationProvider& provider, std::vector<std::string> scopes,
                                                  const GetScopesArguments& args) const;
    Fetch FetchFrom(std::vector<IConfigurationProvider*> chain, std::vector<std::string> scopes,
                    GetScopesArguments args, bool isChain) const;
    Engine::Task<> FetchOlder(std::vector<std::string> scopes, AppFilters appFilters,
                              std::function<void(const Result<Scopes>&)> finished) const;
    void Count(const GetScopesResponse& response, size_t requested, bool hasRemote) const;
    Result<Scopes> Process(const GetScopesResponse& response, size_t requested, bool hasRemote,
                           const std::optional<ScopeFiles>& files) const;

    const ConfigurationOptions options;
    const Providers providers;
    const std::unique_ptr<DiskCacheWriter> diskCacheWriter;
    const PlatformLogger logger;
    std::shared_ptr<Counter> success, error, fallback, failure;
    mutable Engine::OrderedMap<std::string, Engine::Json> CachedObject;
};

}  // namespace Harrowen::Platform::Configuration
