/*
 * Turns scope names into JSON files in one folder and collects the results in a single
 * GetScopesResponse. GetScopes passes the names that aren't blank to Read, which adds either a
 * scope or an error, so one bad file doesn't keep the others from loading. The settings class
 * separately derives a folder from the project path and an environment.
 */
#include "platform/more/configuration/BuildConfigurationProvider.h"

#include "engine/base/Files.h"
#include "engine/base/TypeName.h"

namespace Harrowen::Platform::Configuration {
namespace {

const std::string FilesStart = MessageStart(ConfigSource::LocalJsonFiles);

ErrorMetadata FileError(ConfigurationErrorType type, const std::string& message,
                        const std::string& scope = UnspecifiedScope) {
    return {FilesStart + message, type, scope, "LocalJsonFiles"};
}

}  // namespace

std::filesystem::path ConfigurationManagerSettings::GetConfigsFolderPathFromResources(
    std::string_view environment) const {
    constexpr std::string_view ResourcesFolder = "Resources";
    const size_t found = ConfigsFolderPath.find(ResourcesFolder);
    if (found == ConfigsFolderPath.npos) {
        throw std::runtime_error("'ConfigsFolderPath' must be under a 'Resources' folder.");
    }
    // For "Assets/Resources/Configuration", found is 7 and behind is 7 + 9 + 1 = 17, which leaves
    // "Configuration". If the path ends with "Resources", behind is greater than its length, and
    // the check below keeps substr from throwing.
    const size_t behind = found + ResourcesFolder.size() + 1;  // skips the slash, too
    return std::filesystem::path(behind < ConfigsFolderPath.size() ? ConfigsFolderPath.substr(behind) : "") /
           environment;
}

Engine::Task<GetScopesResponse> BuildConfigurationProvider::GetScopes(std::vector<std::string> scopes,
                                                                      const GetScopesArguments&) {
    GetScopesResponse response;
    if (scopes.empty()) {
        response.errors.push_back(
            FileError(ConfigurationErrorType::InvalidScopeArgument, "] Scopes Cannot be null or empty"));
    }
    for (const std::string& scope : scopes) {
        // Blank names are skipped without an error.
        if (!IsBlank(scope)) Read(scope, response);
    }
    co_return response;
}

void BuildConfigurationProvider::Read(const std::string& scope, GetScopesResponse& response) const {
    try {
        // A name that CanNameFile rejects isn't looked up at all and is reported like a missing
        // file.
        const auto text = CanNameFile(scope) ? Engine::ReadFile(folder / (scope + ".json")) : std::nullopt;
        if (!text) {
            response.errors.push_back(FileError(ConfigurationErrorType::FileNotFound,
                                                "] File not found. FileName:" + scope + ".json", scope));
            return;
        }
        Engine::Json object = Engine::ParseJson(*text);
        // Valid JSON such as a list is refused as well; the handler below turns the exception into
        // an error of this scope.
        if (!object.is_object()) throw Engine::JsonError("no JSON object");
        logger.LogInfo(FilesStart + "] scope '" + scope + "' found");
        response.SetScope({scope, std::move(object), Configuration::ConfigSource::LocalJsonFiles,
                           Engine::World::Current().Time().UtcNow().ToUnixSeconds()});
    } catch (const std::exception& error) {
        response.errors.push_back(FileError(
            ConfigurationErrorType::DeserializationFailedOnLocalJsonFile,
            "] Scope '" + scope + "' deserialization Failed. Exception: " + Engine::ExceptionText(error), scope));
    }
}

}  // namespace Harrowen::Platform::Configuration
