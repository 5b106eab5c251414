/*
 * Fetches configuration scopes from a list of providers and reports the outcome as a Result. Both
 * FetchScopes overloads lead to FetchFrom, which asks one provider after another for the names
 * still missing, gathers scopes and errors, and hands them to Process for counting, saving and the
 * final Result. GetScopesFrom wraps each request so that cancellation, and for the remote provider
 * a timeout, can end the wait. The older interface also uses FetchFrom, but asks only the remote
 * provider, stores the scopes in CachedObject and reports through a callback. Running fetches use
 * the manager and its providers, so it must outlive them.
 */
#include "platform/more/configuration/ConfigurationManager.h"

#include <algorithm>
#include <set>

#include "engine/base/TypeName.h"

namespace Harrowen::Platform::Configuration {
namespace {

// A type of its own lets FetchFrom tell a timeout from other failures.
struct TimeoutException : std::runtime_error {
    TimeoutException() : std::runtime_error("The operation has timed out.") {}
};

// One scope is enough for success, even if others are missing; the errors then show up only in the
// counters. Without scopes, the error messages become the exception.
Result<Scopes> ResultOf(const GetScopesResponse& response) {
    if (!response.scopes.empty()) return Result<Scopes>::Success(Scopes(response.scopes));
    return Result<Scopes>::Error(std::make_exception_ptr(std::runtime_error(response.ErrorMessages())));
}

// Bypasses Process, so a refused request changes no counter.
ConfigurationManager::Fetch Refuse(ErrorMetadata error) {
    co_return ResultOf({{}, {std::move(error)}});
}

using Source = Engine::TaskSource<GetScopesResponse>;

// The coroutine shares ownership of the source until the provider has finished, because the local
// pointer in GetScopesFrom is gone by then. Exceptions are forwarded to the waiting task instead
// of getting lost.
Engine::Task<> PassOn(Engine::Task<GetScopesResponse> asked, std::shared_ptr<Source> source) {
    try {
        source->Complete(co_await asked);
    } catch (...) {
        source->Fail(std::current_exception());
    }
}

/// Name of the provider in telemetry.
std::string FullNameOf(const IConfigurationProvider& provider) {
    return "Harrowen.Platform.Configuration.Providers." + Engine::TypeName(typeid(provider));
}

}  // namespace

ConfigurationManager::ConfigurationManager(ConfigurationOptions options, Providers providers,
                                           std::unique_ptr<DiskCacheWriter> diskCacheWriter,
                                           const PlatformLogger& logger, PlatformMetrics& metrics)
    : options(std::move(options)),
      providers(std::move(providers)),
      diskCacheWriter(std::move(diskCacheWriter)),
      logger(logger.Extend("[Configuration]")) {
    const auto counter = [&metrics](const std::string& name, const std::string& description) {
        return metrics.CreateCounter("harrowen.platform.sdk.configuration.manager." + name,
                                     "Configuration Manager SDK Counter: " + description);
    };
    success = counter("success", "fetch scopes successfully");
    error = counter("error", "fetch scopes unsuccessfully");
    fallback = counter("fallback", "fetch scopes successfully using a fallback configuration provider");
    failure = counter("failure", "internal errors by type");

    // The parameter of the same name has been moved from, so the member must be read through this.
    const auto& initialized = this->options.Initialized;
    if (this->options.DisableFetchOnInit) {
        // Without a first fetch there is nothing to wait for, so the callback runs before the
        // constructor returns.
        if (initialized) initialized(nullptr);
        return;
    }
    // Must come after the counters are created, because Process uses them.
    FetchOlder({ScopeOrDefault({})}, {}, [initialized](const Result<Scopes>& fetched) {
        if (initialized) initialized(fetched.Exception());
    });
}

// Takes the first name that isn't empty: the argument, options.DefaultScope, then "client-config".
std::string ConfigurationManager::ScopeOrDefault(const std::string& scope) const {
    if (!scope.empty()) return scope;
    return options.DefaultScope.empty() ? "client-config" : options.DefaultScope;
}

// Requests to the providers

Engine::Task<GetScopesResponse> ConfigurationManager::GetScopesFrom(IConfigurationProvider& provider,
                                                                    std::vector<std::string> scopes,
                                                                    const GetScopesArguments& args) const {
    const auto source = std::make_shared<Source>();
    args.CancellationToken.OnCancel(source, [waiting = source.get()] { waiting->Cancel(); });
    PassOn(provider.GetScopes(std::move(scopes), args), source);
    // Only a remote provider gets a time limit. The one in args takes precedence over the default.
    if (provider.ConfigSource() == ConfigSource::Remote) {
        const double seconds = args.TimeoutInSeconds ? *args.TimeoutInSeconds : options.DefaultTimeoutInSeconds;
        // The weak pointer lets the timer outlast the request without keeping the source alive.
        Engine::DelayScaled(Engine::TimeSpan::FromSeconds(seconds)).Then([weak = std::weak_ptr(source)] {
            if (const auto waiting = weak.lock()) waiting->Fail(std::make_exception_ptr(TimeoutException()));
        });
    }
    return source->GetTask();
}

ConfigurationManager::Fetch ConfigurationManager::FetchFrom(std::vector<IConfigurationProvider*> chain,
                                                            std::vector<std::string> scopes, GetScopesArguments args,
                                                            bool isChain) const {
    const std::string signature = isChain ? "FetchScopes(scopes, args)" : "FetchScopes(scopes, configSource, args)";
    // Determined now, because another player may have logged in when the answer arrives.
    const auto files =
        args.SaveInDiskDisabled || !diskCacheWriter ? std::nullopt : std::optional(diskCacheWriter->Files());
    const size_t requested = scopes.size();
    // A chain is treated as remote whatever it contains, and a single provider by its own source.
    // Testing isChain first also avoids calling front() on an empty chain.
    const bool hasRemote = isChain || chain.front()->ConfigSource() == ConfigSource::Remote;
    GetScopesResponse all;
    for (IConfigurationProvider* provider : chain) {
        const auto fail = [&](ConfigurationErrorType type, const char* kind, const std::exception& error) {
            all.errors.push_back(
                {"[" + signature + "] " + kind + " Exception on 'GetScopesFrom'. Exception: " + error.what(), type,
                 UnspecifiedScope,
                 isChain ? FullNameOf(*provider) : std::string(Engine::EnumName(provider->ConfigSource()))});
        };
        try {
            // The provider gets a copy of the names, because the loop below removes those that
            // were found. If a and b are requested and the first provider has only a, the second
            // is asked for b alone.
            const GetScopesResponse response = co_await GetScopesFrom(*provider, scopes, args);
            for (const auto& [name, scope] : response.scopes) {
                std::erase(scopes, name);
                all.SetScope(scope);
            }
            // Errors are kept even if a later provider supplies the scope, so they are still
            // counted.
            all.errors.insert(all.errors.end(), response.errors.begin(), response.errors.end());
        } catch (const Engine::TaskCancelled&) {
            // Cancellation ends the whole fetch: no further provider is asked, and Process neither
            // counts nor saves anything.
            throw;
        } catch (const TimeoutException& error) {
            fail(ConfigurationErrorType::TimeoutException, "Timeout", error);
        } catch (const std::exception& error) {
            fail(ConfigurationErrorType::UnexpectedException, "Unexpected", error);
        }
        if (scopes.empty()) break;
        // If a name was requested repeatedly, the next provider is asked for it only once.
        std::vector<std::string> different;
        for (std::string& name : scopes) {
            if (!std::ranges::count(different, name)) different.push_back(std::move(name));
        }
        scopes = std::move(different);
    }
    co_return Process(all, requested, hasRemote, files);
}

ConfigurationManager::Fetch ConfigurationManager::FetchScopes(std::vector<std::string> scopes,
                                                              GetScopesArguments args) const {
    if (scopes.empty()) {
        logger.LogError("Scopes Cannot be null or empty");
        return Refuse({"Scopes Cannot be null or empty", ConfigurationErrorType::InvalidScopeArgument});
    }
    std::vector<IConfigurationProvider*> chain;
    // The order of providers is the order of preference, since a later one is asked only for what
    // the earlier ones lacked.
    for (const auto& provider : providers) chain.push_back(provider.get());
    return FetchFrom(std::move(chain), std::move(scopes), std::move(args), true);
}

ConfigurationManager::Fetch ConfigurationManager::FetchScopes(std::vector<std::string> scopes,
                                                              ConfigSource configSource,
                                                              GetScopesArguments args) const {
    // Takes the first provider with that source. If it fails, no other provider steps in.
    const auto found =
        std::ranges::find(providers, configSource, [](const auto& provider) { return provider->ConfigSource(); });
    const std::string name(Engine::EnumName(configSource));
    if (found == providers.end()) {
        logger.LogError("Provider not found", {{"config_source", name}});
        return Refuse(
            {"Provider " + name + " not found", ConfigurationErrorType::ProviderNotFound, UnspecifiedScope, name});
    }
    return FetchFrom({found->get()}, std::move(scopes), std::move(args), false);
}

// Handling of the answers

void ConfigurationManager::Count(const GetScopesResponse& response, size_t requested, bool hasRemote) const {
    std::set<ConfigSource> sources;
    size_t fromRemote = 0;
    for (const auto& [name, scope] : response.scopes) {
        sources.insert(scope.ConfigSource);
        fromRemote += scope.ConfigSource == ConfigSource::Remote;
    }
    // Success needs as many remote scopes as names were requested. With 3 requested, 2 from Remote
    // and 1 from LocalJsonFiles, error and fallback each rise by 1.
    if (hasRemote && fromRemote == requested) {
        success->Add(1);
    } else if (hasRemote) {
        error->Add(1);
        // The remote part of an incomplete answer isn't a fallback. Each other source counts once,
        // however many scopes it supplied.
        sources.erase(ConfigSource::Remote);
        for (ConfigSource source : sources) fallback->Add(1, {{"provider", std::string(Engine::EnumName(source))}});
    }
    // Runs after successful fetches too, so failure also shows problems that a fallback has
    // covered.
    for (const ErrorMetadata& one : response.errors) {
        failure->Add(1, {{"error_type", std::string(Engine::EnumName(one.ErrorType))},
                         {"scope", one.ScopeName},
                         {"provider", one.ConfigProvider}});
    }
}

Result<Scopes> ConfigurationManager::Process(const GetScopesResponse& response, size_t requested, bool hasRemote,
                                             const std::optional<ScopeFiles>& files) const {
    Count(response, requested, hasRemote);
    std::vector<ConfigScope> fresh;
    for (const auto& [name, scope] : response.scopes) {
        if (scope.ConfigSource == ConfigSource::Remote) fresh.push_back(scope);
    }
    // files has a value only if there is a diskCacheWriter, so testing it covers the pointer, too.
    // Scopes from other sources aren't written.
    if (files && !fresh.empty()) diskCacheWriter->SaveScopes(std::move(fresh), *files);
    return ResultOf(response);
}

Engine::Task<> ConfigurationManager::CleanDiskCache() const {
    return diskCacheWriter->DeleteDirectory();
}

// The older interface

void ConfigurationManager::FetchManyFromRemote(std::function<void(const Result<>&)> finished,
                                               std::vector<std::string> scopes, AppFilters appFilters) const {
    if (scopes.empty()) scopes = {ScopeOrDefault({})};
    // The callback gets only success or failure; the scopes are in CachedObject by the time it
    // runs.
    FetchOlder(std::move(scopes), std::move(appFilters),
               [finished = std::move(finished)](const Result<Scopes>& fetched) {
                   finished(fetched.IsSuccessful() ? Result<>::Success() : Result<>::Error(fetched.Exception()));
               });
}

Engine::Task<> ConfigurationManager::FetchOlder(std::vector<std::string> scopes, AppFilters appFilters,
                                                std::function<void(const Result<Scopes>&)> finished) const {
    GetScopesArguments args;
    args.AppFilters = std::move(appFilters);
    // Makes FetchFrom leave files empty, so these fetches don't write to the disk cache.
    args.SaveInDiskDisabled = true;
    Result<Scopes> fetched;
    try {
        const auto remote = std::ranges::find(providers, ConfigSource::Remote,
                                              [](const auto& provider) { return provider->ConfigSource(); });
        if (remote == providers.end()) throw std::runtime_error("Provider Remote not found");
        fetched = co_await FetchFrom({remote->get()}, std::move(scopes), std::move(args), false);
        // Rethrown so that a failed Result is logged and reported in the same way as a missing
        // provider.
        if (!fetched.IsSuccessful()) std::rethrow_exception(fetched.Exception());
        // Requested names that weren't found keep their earlier value in CachedObject.
        for (const std::string& name : fetched.Value().ScopesFound()) {
            CachedObject[name] = fetched.Value().GetConfigScope(name)->RawScope;
        }
    } catch (const std::exception& error) {
        logger.LogWarning(error.what());
        fetched = Result<Scopes>::Error(std::current_exception());
    }
    // Stands outside the try block, so an exception from the callback isn't taken for a failed
    // fetch.
    finished(fetched);
}

}  // namespace Harrowen::Platform::Configuration
