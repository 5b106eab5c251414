#pragma once

#include <string>

#include "engine/base/Crypto.h"

namespace Stratolance::Match {

/// A player's invitation to a match, written as "key/proof". All players of a match sign their datagrams with the same
/// key, which is itself never part of a datagram. The proof shows the match server who the player is. Matches that are
/// open to everybody have no key.
struct Invitation {
    explicit Invitation(const std::string& text)
        : key(text.substr(0, text.find('/') == std::string::npos ? 0 : text.find('/'))),
          proof(key.empty() ? text : text.substr(key.size() + 1)) {}

    /// Returns an id that is the same for all players of the match and may appear in analytics events. Key and proof
    /// must stay secret.
    std::string MatchId() const { return key.empty() ? proof : Engine::Hex(Engine::Sha256("match " + key)); }

    std::string key, proof;
};

}  // namespace Stratolance::Match
