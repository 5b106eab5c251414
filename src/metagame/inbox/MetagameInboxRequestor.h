#pragma once

#include "metagame/requests/SharedAnswers.h"

namespace Stratolance {

class MetagameInboxRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fetches the messages into the cache.
    void GetAll(OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the message's reward to the player. Fails with "Invalid inbox claim!" if it has been claimed before.
    void Claim(const std::string& inboxId, OnSuccess<> success = {}, OnFailure failure = {});

private:
    SharedAnswers<> claims;
};

}  // namespace Stratolance
