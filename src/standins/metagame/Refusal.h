#pragma once

#include <map>
#include <stdexcept>
#include <string>
#include <utility>

#include "protocol/MetagameClientErrors.h"

namespace Stratolance::Local {

/// Ends a request with an error and undoes what it did. The game then logs in again to see how things stand, so this is
/// only for what it never asks while both sides agree.
class Refusal : public std::runtime_error {
public:
    Refusal(std::string code, const std::string& message, std::map<std::string, std::string> facts = {})
        : std::runtime_error(message), code(std::move(code)), facts(std::move(facts)) {}

    const std::string code;
    /// What the game tells of it.
    const std::map<std::string, std::string> facts;
};

/// Also those that replies carry.
namespace Codes = Harrowen::MetagameBase::MetagameClientErrors;

}  // namespace Stratolance::Local
