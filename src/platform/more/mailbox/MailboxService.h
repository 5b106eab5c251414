#pragma once

#include <map>

#include "platform/api/Result.h"
#include "platform/api/ServiceOptions.h"
#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/mailbox/Mail.h"

namespace Harrowen::Platform {

/// Fetches the game's news and the rewards that the player can claim. All failures are MailboxExceptions. Tasks may
/// outlive this object, which may outlive the platform.
class MailboxService {
public:
    MailboxService(const PlatformNetworking& networking, const PlatformLogger& logger,
                   const PlatformIdentification& identification, const PlatformDeviceInfo& deviceInfo,
                   MailboxOptions options);

    Engine::Task<Result<MailsResponse>> GetMails() const;
    Engine::Task<Result<ClaimsResponse>> GetClaims() const;
    /// Claims a reward. Give it to the player only if this succeeds. If no answer arrives, call it again before the
    /// game ends: it then succeeds even if the service has received the first request. After a restart, the service
    /// would refuse, and the reward would be lost.
    Engine::Task<Result<>> MarkAsClaimed(const std::string& claimId) const;

    using Resources = Engine::OrderedMap<std::string, Engine::Json>;
    /// Adds a reward to the player's own mailbox. sourceName and sourceId identify who gives it. Only the platform's
    /// own services should use this.
    Engine::Task<Result<ClaimsResponse>> AddClaim(const std::string& message, const Resources& resources,
                                                  const std::string& sourceName, const std::string& sourceId) const;

private:
    PlatformRequest RequestFor(std::string method, std::initializer_list<std::string_view> path) const;

    const PlatformNetworking networking;
    const PlatformLogger logger;
    const std::string project, buildNumber;
    const bool isAndroid;
    const RegionInfo region;
    /// Idempotency keys of the claims that got no answer, by claim id. Running tasks share them.
    using ClaimKeys = std::map<std::string, std::string>;
    const std::shared_ptr<ClaimKeys> unanswered = std::make_shared<ClaimKeys>();
};

}  // namespace Harrowen::Platform
