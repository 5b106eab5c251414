#pragma once

#include "engine/base/EnumNames.h"
#include "engine/base/Text.h"
#include "platform/api/configuration/ConfigScope.h"

namespace Harrowen::Platform::Configuration {

/// What can go wrong on the way to a scope, as telemetry names it.
enum class ConfigurationErrorType {
    InvalidScopeArgument,
    ProviderNotFound,
    TimeoutException,
    UnexpectedException,
    InternetNotReachable,
    RemoteRequestFailed,
    DeserializationFailedOnRemote,
    RemoteBadResponse,
    ScopeNotFoundOnRemote,
    DirectoryNotFound,
    FileNotFound,
    DeserializationFailedOnDiskCache,
    GameVersionDoesNotMatch,
    DeserializationFailedOnLocalJsonFile,
};

constexpr const char* UnspecifiedScope = "UnspecifiedScope";
constexpr const char* UnspecifiedProvider = "UnspecifiedProvider";

struct ErrorMetadata {
    std::string Message;
    ConfigurationErrorType ErrorType;
    /// UnspecifiedScope when it concerns no single one.
    std::string ScopeName = UnspecifiedScope;
    std::string ConfigProvider = UnspecifiedProvider;
};

/// The scopes that one source had, and why others are missing.
struct GetScopesResponse {
    Engine::OrderedMap<std::string, ConfigScope> scopes;
    std::vector<ErrorMetadata> errors;

    void SetScope(ConfigScope scope) { scopes[scope.ScopeName] = std::move(scope); }
    /// A line for each.
    std::string ErrorMessages() const {
        std::vector<std::string> lines;
        for (const ErrorMetadata& error : errors) {
            lines.push_back("[" + std::string(Engine::EnumName(error.ErrorType)) + ":'" + error.Message + "']");
        }
        return Engine::Join(lines, "\n");
    }
};

/// One source of scopes. It answers each name with a scope or an error, and throws nothing. It outlives its answers.
class IConfigurationProvider {
public:
    virtual ~IConfigurationProvider() = default;
    virtual Configuration::ConfigSource ConfigSource() const = 0;
    virtual Engine::Task<GetScopesResponse> GetScopes(std::vector<std::string> scopes,
                                                      const GetScopesArguments& args) = 0;
};

/// "[Configuration][Source=DiskCache", where the messages of a source begin.
inline std::string MessageStart(ConfigSource source) {
    return "[Configuration][Source=" + std::string(Engine::EnumName(source));
}

inline bool IsBlank(std::string_view text) {
    return text.find_first_not_of(" \t\r\n") == text.npos;
}

/// Scopes come from afar, but files are named after them.
inline bool CanNameFile(std::string_view scope) {
    return !scope.empty() && scope != "." && scope != ".." && scope.find('/') == scope.npos &&
           scope.find('\0') == scope.npos;
}

}  // namespace Harrowen::Platform::Configuration
