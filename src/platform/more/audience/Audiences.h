#pragma once

#include "platform/api/Audience.h"
#include "platform/api/Result.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform {

/// Finds out which audiences of live events the player belongs to. A service decides this from the attributes that the
/// game sends.
class Audiences {
public:
    struct Caller {
        std::string TenantId, PlayerId;
        /// Secret: never log or show it.
        std::string ApiToken;
    };
    Audiences(const PlatformNetworking& networking, Caller caller)
        : networking(networking), caller(std::move(caller)) {}

    using Answer = Engine::Task<Result<std::vector<Audience>>>;
    /// Attributes are strings, numbers or booleans by name. Failures are AudienceExceptions.
    Answer Fetch(const Engine::OrderedMap<std::string, Engine::Json>& attributes) const;

private:
    static Answer Read(Engine::Task<PlatformResponse> sent);

    const PlatformNetworking networking;
    const Caller caller;
};

}  // namespace Harrowen::Platform
