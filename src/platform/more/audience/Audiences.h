#pragma once

#include "platform/api/Audience.h"
#include "platform/api/Result.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform {

/// Which of the groups that live events aim at the player belongs to: a service decides by what the game knows of him.
class Audiences {
public:
    struct Caller {
        std::string TenantId, PlayerId;
        /// A secret: never log or show it.
        std::string ApiToken;
    };
    Audiences(const PlatformNetworking& networking, Caller caller)
        : networking(networking), caller(std::move(caller)) {}

    using Answer = Engine::Task<Result<std::vector<Audience>>>;
    /// Texts, numbers and truths by name. Failures are AudienceExceptions.
    Answer Fetch(const Engine::OrderedMap<std::string, Engine::Json>& attributes) const;

private:
    static Answer Read(Engine::Task<PlatformResponse> sent);

    const PlatformNetworking networking;
    const Caller caller;
};

}  // namespace Harrowen::Platform
