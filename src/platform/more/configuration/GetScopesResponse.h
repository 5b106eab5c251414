#pragma once

#include "engine/base/EnumNames.h"
#include "engine/base/Text.h"
#include "platform/api/configuration/ConfigScope.h"

namespace Harrowen::Platform::Configuration {

/// Errors while fetching a scope. Telemetry uses the same names.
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
    /// UnspecifiedScope if the error concerns more than one scope.
    std::string ScopeName = UnspecifiedScope;
    std::string ConfigProvider = UnspecifiedProvider;
};

/// The scopes that one provider found, and errors for the missing ones.
struct GetScopesResponse {
    Engine::OrderedMap<std::string, ConfigScope> scopes;
    std::vector<ErrorMetadata> errors;

    void SetScope(ConfigScope scope) { scopes[scope.ScopeName] = std::move(scope); }
    /// Returns one line per error.
    std::string ErrorMessages() const {
        std::vector<std::string> lines;
        for (const ErrorMetadata& error : errors) {
            lines.push_back("[" + std::string(Engine::EnumName(error.ErrorType)) + ":'" + error.Message + "']");
        }
        return Engine::Join(lines, "\n");
    }
};

/// A source of scopes. It returns a scope or an error for each name and never throws. It must outlive the tasks that it
/// returns.
class IConfigurationProvider {
public:
    virtual ~IConfigurationProvider() = default;
    virtual Configuration::ConfigSource ConfigSource() const = 0;
    virtual Engine::Task<GetScopesResponse> GetScopes(std::vector<std::string> scopes,
                                                      const GetScopesArguments& args) = 0;
};

/// Beginning of a provider's log messages: "[Configuration][Source=DiskCache".
inline std::string MessageStart(ConfigSource source) {
    return "[Configuration][Source=" + std::string(Engine::EnumName(source));
}

inline bool IsBlank(std::string_view text) {
    return text.find_first_not_of(" \t\r\n") == text.npos;
}

/// Returns whether a scope's name is safe as a file name. Scopes are stored in files named after them, and a name from
/// a server could otherwise lead to another folder.
inline bool CanNameFile(std::string_view scope) {
    return !scope.empty() && scope != "." && scope != ".." && scope.find('/') == scope.npos &&
           scope.find('\0') == scope.npos;
}

}  // namespace Harrowen::Platform::Configuration
