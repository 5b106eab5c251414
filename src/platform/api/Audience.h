#pragma once

#include <stdexcept>

#include "engine/base/Describe.h"

namespace Harrowen::Platform {

/// A group of players that live events can target.
struct Audience {
    int64_t Id = 0;
    bool IsDefault = false;
    void Describe(Engine::Fields& fields) { fields("id", Id)("is_default", IsDefault); }
};

class AudienceException : public std::runtime_error {
public:
    /// statusCode is the HTTP status of the service's answer. The detail may be empty.
    AudienceException(int statusCode, const std::string& detail)
        : std::runtime_error(Kind(statusCode) + detail), StatusCode(statusCode) {}
    int StatusCode;

private:
    static std::string Kind(int statusCode) {
        switch (statusCode) {
            case 400:
                return "bad request: ";
            case 401:
                return "unauthorized access: ";
            case 404:
                return "success on communication, but no entity was found: ";
            case 500:
                return "internal server error: ";
        }
        return "unknown error: ";
    }
};

}  // namespace Harrowen::Platform
