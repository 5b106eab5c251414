#pragma once

#include "metagame/requests/SharedAnswers.h"

namespace Stratolance {

class MetagameInboxRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fills the cache anew.
    void GetAll(OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the player what the message brings. Fails with "Invalid inbox claim!" if they had it before.
    void Claim(const std::string& inboxId, OnSuccess<> success = {}, OnFailure failure = {});

private:
    SharedAnswers<> claims;
};

}  // namespace Stratolance
