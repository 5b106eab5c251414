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

/// What every failure of the clans service carries. Its text is "ClanNotFound: " and the reason.
class ClanError : public std::runtime_error {
public:
    ClanError(ClanErrorType error, std::string reason)
        : std::runtime_error(std::string(Engine::EnumName(error)) + ": " + reason),
          Error(error),
          Reason(std::move(reason)) {}

    const ClanErrorType Error;
    const std::string Reason;
};

/// Out of a failed Result of this service.
inline ClanError ErrorOf(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const ClanError& error) {
        return error;
    }
}

}  // namespace Harrowen::Platform::Clans
