#pragma once

#include <filesystem>

#include "platform/core/logging/PlatformLogger.h"
#include "platform/more/configuration/GetScopesResponse.h"

namespace Harrowen::Platform::Configuration {

/// One encrypted file for each scope that the service sent last, in a folder of one player and environment. Any thread
/// may use it.
class ScopeFiles {
public:
    /// With the keys of settings/ConfigurationCacheKeys.json, in Base64. Main thread only.
    explicit ScopeFiles(std::filesystem::path folder);

    const std::filesystem::path& Folder() const { return folder; }
    /// None when there is no such file. Throws what is wrong with it.
    std::optional<Engine::Json> ReadEncrypted(const std::string& name) const;
    /// Throws what went wrong; the old file stands then.
    void WriteEncrypted(const std::string& name, const Engine::Json& object) const;

private:
    const std::filesystem::path folder;
    std::string key, vector;
};

/// Those of who plays now. Main thread only.
using FilesOfPlayer = std::function<ScopeFiles()>;

class DiskCacheWriter {
public:
    DiskCacheWriter(const PlatformLogger& logger, FilesOfPlayer files, std::string gameVersion)
        : logger(logger), files(std::move(files)), gameVersion(std::move(gameVersion)) {}

    ScopeFiles Files() const { return files(); }
    /// Failures are only logged. The files are those of the player for whom the scopes were asked.
    Engine::Task<> SaveScopes(std::vector<ConfigScope> scopes, const ScopeFiles& files) const;
    /// With all scopes.
    Engine::Task<> DeleteDirectory() const;

private:
    const PlatformLogger logger;
    const FilesOfPlayer files;
    const std::string gameVersion;
};

/// What the service sent last. Scopes of another version of the game are deleted instead.
class DiskCacheProvider final : public IConfigurationProvider {
public:
    DiskCacheProvider(const PlatformLogger& logger, FilesOfPlayer files, std::string gameVersion)
        : logger(logger), files(std::move(files)), gameVersion(std::move(gameVersion)) {}

    Configuration::ConfigSource ConfigSource() const override { return Configuration::ConfigSource::DiskCache; }
    Engine::Task<GetScopesResponse> GetScopes(std::vector<std::string> scopes, const GetScopesArguments&) override;

private:
    struct Reading;

    const PlatformLogger logger;
    const FilesOfPlayer files;
    const std::string gameVersion;
};

/// Whether a stored configuration belongs to another version than the running one. A stored text such as "1.4-beta",
/// which is no plain version, fits every game; 1.4 and 1.4.0 differ.
bool IsOfAnotherVersion(std::string_view stored, std::string_view running);

}  // namespace Harrowen::Platform::Configuration
