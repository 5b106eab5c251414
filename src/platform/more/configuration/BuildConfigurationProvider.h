#pragma once

#include <filesystem>

#include "libs/settings/ModuleData.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/more/configuration/GetScopesResponse.h"

namespace Harrowen::Platform::Configuration {

/// Settings of the configuration files that ship with the game, for a first start without a network.
struct ConfigurationManagerSettings : Dravo::ModuleData<ConfigurationManagerSettings> {
    bool EnableLocalFallbackConfigs = false;
    /// Path in the project that the game was built from, such as "Assets/Resources/Configuration". The part after
    /// "Resources" is relative to content/.
    std::string ConfigsFolderPath;

    void Describe(Engine::Fields& f) {
        f("EnableLocalFallbackConfigs", EnableLocalFallbackConfigs)("ConfigsFolderPath", ConfigsFolderPath);
    }
    /// Returns a path relative to content/. Throws std::runtime_error if ConfigsFolderPath doesn't contain "Resources".
    std::filesystem::path GetConfigsFolderPathFromResources(std::string_view environment) const;
};

/// Reads the configuration files that come with the game, one file SCOPE.json per scope.
class BuildConfigurationProvider final : public IConfigurationProvider {
public:
    BuildConfigurationProvider(const PlatformLogger& logger, std::filesystem::path folder)
        : logger(logger), folder(std::move(folder)) {}

    Configuration::ConfigSource ConfigSource() const override { return Configuration::ConfigSource::LocalJsonFiles; }
    Engine::Task<GetScopesResponse> GetScopes(std::vector<std::string> scopes, const GetScopesArguments&) override;

private:
    void Read(const std::string& scope, GetScopesResponse& response) const;

    const PlatformLogger logger;
    const std::filesystem::path folder;
};

}  // namespace Harrowen::Platform::Configuration
