#pragma once

#include "engine/base/Json.h"
#include "engine/world/Task.h"

namespace Harrowen::Platform::Configuration {

enum class ConfigSource { Remote, DiskCache, LocalJsonFiles };

/// One named section of a game's configuration, and where it was loaded from.
struct ConfigScope {
    std::string ScopeName;
    /// Content of the section. Null if it has none.
    Engine::Json RawScope;
    Configuration::ConfigSource ConfigSource = Configuration::ConfigSource::Remote;
    int64_t CreatedAt = 0;

    bool IsValid() const { return ScopeName.find_first_not_of(" \t\r\n") != std::string::npos && RawScope.is_object(); }
    /// Reads the section as a T. Returns a default T if its content doesn't fit.
    template <class T>
    T Parse() const {
        try {
            return Engine::FromJson<T>(RawScope);
        } catch (const Engine::JsonError&) {
            return {};
        }
    }
};

/// Options of a request for configuration scopes.
struct GetScopesArguments {
    Engine::CancelToken CancellationToken;
    /// Empty to use the default of ConfigurationOptions.
    std::optional<int> TimeoutInSeconds;

    // Only set by the platform's own services
    std::vector<std::pair<std::string, std::string>> AppFilters;
    bool SaveInDiskDisabled = false;
};

/// Configuration scopes by name, in the order in which they were found.
class Scopes {
public:
    Scopes() = default;
    explicit Scopes(Engine::OrderedMap<std::string, ConfigScope> scopes) : scopes(std::move(scopes)) {}

    std::vector<std::string> ScopesFound() const {
        std::vector<std::string> names;
        for (const auto& [name, scope] : scopes) names.push_back(name);
        return names;
    }
    /// Null if there is no scope with this name.
    const ConfigScope* GetConfigScope(const std::string& name) const { return scopes.Find(name); }

private:
    Engine::OrderedMap<std::string, ConfigScope> scopes;
};

}  // namespace Harrowen::Platform::Configuration
