#include "match/net/FailureLog.h"

#include <bit>

#include "libs/logging/Logger.h"

namespace Stratolance::Match {

void FailureLog::Report(std::string_view owner, std::string_view sender, const std::exception& error) {
    if (!std::has_single_bit(++failures)) return;
    constexpr size_t LongestReason = 200;
    const std::string reason = Engine::Json(std::string_view(error.what()).substr(0, LongestReason))
                                   .dump(-1, ' ', true, Engine::Json::error_handler_t::replace);
    Logger::LogError("<{owner}> Dropped a message of {sender}, number {count}: {reason}", owner, sender, failures,
                     reason);
}

}  // namespace Stratolance::Match
