#pragma once

#include <set>

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameInboxRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fills the cache anew.
    void GetAll(OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the player what the message brings. Fails with "Invalid inbox claim!" when he has had it.
    void Claim(const std::string& inboxId, OnSuccess<> success = {}, OnFailure failure = {});

private:
    /// On their way to the server.
    std::set<std::string> claims;
};

}  // namespace Stratolance
