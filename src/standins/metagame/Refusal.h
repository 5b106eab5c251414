#pragma once

#include <map>
#include <stdexcept>
#include <string>
#include <utility>

#include "protocol/MetagameClientErrors.h"

namespace Stratolance::Local {

/// Throw it to refuse a request. The request then ends with an error, and its changes are undone. The game restarts to
/// load the real state, so use it only for requests that a correct game doesn't send. Report all other errors in the
/// reply.
class Refusal : public std::runtime_error {
public:
    Refusal(std::string code, const std::string& message, std::map<std::string, std::string> facts = {})
        : std::runtime_error(message), code(std::move(code)), facts(std::move(facts)) {}

    const std::string code;
    /// Details that the game shows to the player, such as the reason for a ban.
    const std::map<std::string, std::string> facts;
};

/// Error codes, for refusals and for the error fields of replies.
namespace Codes = Harrowen::MetagameBase::MetagameClientErrors;

}  // namespace Stratolance::Local
