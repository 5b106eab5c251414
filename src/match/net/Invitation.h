#pragma once

#include <string>

namespace Stratolance::Match {

/// What a player is told of his place in a match: "key/proof". All players of the match sign with the key, which itself
/// never travels between them and the match server; the proof says who comes. Where anybody may come there is no key.
struct Invitation {
    explicit Invitation(const std::string& text)
        : key(text.substr(0, text.find('/') == std::string::npos ? 0 : text.find('/'))),
          proof(key.empty() ? text : text.substr(key.size() + 1)) {}

    /// By which all of the match's players name it, and reports may: the proof is nobody else's business.
    const std::string& MatchId() const { return key.empty() ? proof : key; }

    std::string key, proof;
};

}  // namespace Stratolance::Match
