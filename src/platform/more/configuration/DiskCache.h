#pragma once

#include <filesystem>

#include "platform/core/logging/PlatformLogger.h"
#include "platform/more/configuration/GetScopesResponse.h"

namespace Harrowen::Platform::Configuration {

/// Encrypted files with the last received scopes, one file per scope. Each player and environment has its own folder.
/// Can be used on any thread.
class ScopeFiles {
public:
    /// Reads the encryption keys from settings/ConfigurationCacheKeys.json. Call it only on the main thread.
    explicit ScopeFiles(std::filesystem::path folder);

    const std::filesystem::path& Folder() const { return folder; }
    /// Null if the file doesn't exist. Throws if it can't be decrypted or parsed.
    std::optional<Engine::Json> ReadEncrypted(const std::string& name) const;
    /// Throws on failure. The old file is kept in that case.
    void WriteEncrypted(const std::string& name, const Engine::Json& object) const;

private:
    /// Throws if the settings contain no valid encryption keys.
    void RequireKeys() const;

    const std::filesystem::path folder;
    std::string key, vector;
};

/// Returns the files of the player who is logged in now. Call it only on the main thread.
using FilesOfPlayer = std::function<ScopeFiles()>;

class DiskCacheWriter {
public:
    DiskCacheWriter(const PlatformLogger& logger, FilesOfPlayer files, std::string gameVersion)
        : logger(logger), files(std::move(files)), gameVersion(std::move(gameVersion)) {}

    ScopeFiles Files() const { return files(); }
    /// files must belong to the player for whom the scopes were requested. Failures are only logged.
    Engine::Task<> SaveScopes(std::vector<ConfigScope> scopes, const ScopeFiles& files) const;
    /// Deletes the current player's folder with all scopes.
    Engine::Task<> DeleteDirectory() const;

private:
    const PlatformLogger logger;
    const FilesOfPlayer files;
    const std::string gameVersion;
};

/// Reads the scopes that the service sent last. Scopes that were saved by another version of the game are deleted.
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

/// Returns whether a scope was stored by another version of the game than the running one. 1.4 and 1.4.0 are different
/// versions. Returns false if `stored` isn't a plain version number, for example "1.4-beta".
bool IsOfAnotherVersion(std::string_view stored, std::string_view running);

}  // namespace Harrowen::Platform::Configuration
