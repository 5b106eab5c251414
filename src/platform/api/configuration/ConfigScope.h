#pragma once

#include "engine/base/Json.h"
#include "engine/world/Task.h"

namespace Harrowen::Platform::Configuration {

enum class ConfigSource { Remote, DiskCache, LocalJsonFiles };

/// One part of a game's configuration, and where it came from.
struct ConfigScope {
    std::string ScopeName;
    /// Null when there is none.
    Engine::Json RawScope;
    Configuration::ConfigSource ConfigSource = Configuration::ConfigSource::Remote;
    int64_t CreatedAt = 0;

    bool IsValid() const { return ScopeName.find_first_not_of(" \t\r\n") != std::string::npos && RawScope.is_object(); }
    /// T's default when it is none.
    template <class T>
    T Parse() const {
        try {
            return Engine::FromJson<T>(RawScope);
        } catch (const Engine::JsonError&) {
            return {};
        }
    }
};

/// How scopes are asked for.
struct GetScopesArguments {
    Engine::CancelToken CancellationToken;
    /// None takes the configuration manager's.
    std::optional<int> TimeoutInSeconds;

    // The platform's own services set these
    std::vector<std::pair<std::string, std::string>> AppFilters;
    bool SaveInDiskDisabled = false;
};

/// By name, in the order in which they were found.
class Scopes {
public:
    Scopes() = default;
    explicit Scopes(Engine::OrderedMap<std::string, ConfigScope> scopes) : scopes(std::move(scopes)) {}

    std::vector<std::string> ScopesFound() const {
        std::vector<std::string> names;
        for (const auto& [name, scope] : scopes) names.push_back(name);
        return names;
    }
    /// Null when there is none of that name.
    const ConfigScope* GetConfigScope(const std::string& name) const { return scopes.Find(name); }

private:
    Engine::OrderedMap<std::string, ConfigScope> scopes;
};

}  // namespace Harrowen::Platform::Configuration
