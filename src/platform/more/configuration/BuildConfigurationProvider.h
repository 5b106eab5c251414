#pragma once

#include <filesystem>

#include "libs/settings/ModuleData.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/more/configuration/GetScopesResponse.h"

namespace Harrowen::Platform::Configuration {

/// Whether a game comes with a configuration for its first start without a network, and where that is.
struct ConfigurationManagerSettings : Dravo::ModuleData<ConfigurationManagerSettings> {
    bool EnableLocalFallbackConfigs = false;
    /// Of the project that the game was built in, such as "Assets/Resources/Configuration". What follows "Resources"
    /// counts from content/.
    std::string ConfigsFolderPath;

    void Describe(Engine::Fields& f) {
        f("EnableLocalFallbackConfigs", EnableLocalFallbackConfigs)("ConfigsFolderPath", ConfigsFolderPath);
    }
    /// Relative to content/. Throws std::runtime_error when the path names no "Resources".
    std::filesystem::path GetConfigsFolderPathFromResources(std::string_view environment) const;
};

/// The files ENVIRONMENT/SCOPE.json that come with the game.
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
