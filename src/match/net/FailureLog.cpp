/*
 * Makes received text fit for a log line and thins out repeated failure reports.
 */
#include "match/net/FailureLog.h"

#include <bit>

#include "libs/logging/Logger.h"

namespace Stratolance::Match {

std::string ForLog(std::string_view text) {
    constexpr size_t Longest = 200;
    // Replaces invalid UTF-8 instead of throwing, which matters because the cut can split a
    // character.
    return Engine::Json(text.substr(0, Longest)).dump(-1, ' ', true, Engine::Json::error_handler_t::replace);
}

void FailureLog::Report(std::string_view owner, std::string_view sender, const std::exception& error) {
    // Only powers of two have a single bit set.
    if (!std::has_single_bit(++failures)) return;
    Logger::LogError("<{owner}> Dropped a message from {sender}, failure number {count}: {reason}", owner, sender,
                     failures, ForLog(error.what()));
}

}  // namespace Stratolance::Match
