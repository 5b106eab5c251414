#pragma once

#include <exception>
#include <stdexcept>
#include <string>

#include "engine/base/EnumNames.h"

namespace Harrowen::Platform::Clans {

enum class ClanErrorType {
    InitializationAlreadyTriggered,
    NotInitialized,
    ServerError,
    AppNotFound,
    UserNotFound,
    InvalidInputData,
    MaxClansReached,
    ClanNotFound,
    Forbidden,
    MaxMembersReached,
    AlreadyMember,
    RequestNotFound,
    AlreadyProcessed,
    MembershipNotFound,
    MaxLevelReached,
    MinLevelReached,
};

/// Error of all failed requests to the clans service. Its text looks like "ClanNotFound: reason".
class ClanError : public std::runtime_error {
public:
    ClanError(ClanErrorType error, std::string reason)
        : std::runtime_error(std::string(Engine::EnumName(error)) + ": " + reason),
          Error(error),
          Reason(std::move(reason)) {}

    const ClanErrorType Error;
    const std::string Reason;
};

/// Returns the ClanError in a failed Result of the clans service.
inline ClanError ErrorOf(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const ClanError& error) {
        return error;
    }
}

}  // namespace Harrowen::Platform::Clans
