#pragma once

#include <map>
#include <string>
#include <string_view>

namespace Quenza {

/// Why a request failed: what the server answered, or one of the codes below.
struct QuenzaError {
    std::string code;
    std::string msg;
    std::map<std::string, std::string> metadata;

    std::string ToString() const { return code + ": " + msg; }
    bool operator==(const QuenzaError&) const = default;
};

/// The codes of failures on this side.
namespace ErrorCodes {
constexpr std::string_view Exited = "QNZ-LIB-INT";        // the client ended
constexpr std::string_view NotConnected = "QNZ-LIB-CON";  // there is no connection, or it broke
constexpr std::string_view Timeout = "QNZ-LIB-TMO";
constexpr std::string_view BadReply = "QNZ-LIB-REP";  // it is no reply to such a request
}  // namespace ErrorCodes

}  // namespace Quenza
