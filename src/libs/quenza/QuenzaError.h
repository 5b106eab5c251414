#pragma once

#include <map>
#include <string>
#include <string_view>

namespace Quenza {

/// Reason why a request failed: the server's error, or one of the codes below.
struct QuenzaError {
    std::string code;
    std::string msg;
    std::map<std::string, std::string> metadata;

    std::string ToString() const { return code + ": " + msg; }
    bool operator==(const QuenzaError&) const = default;
};

/// Codes of errors that occurred on the client's side.
namespace ErrorCodes {
constexpr std::string_view Exited = "QNZ-LIB-INT";        // the client was disposed of
constexpr std::string_view NotConnected = "QNZ-LIB-CON";  // there is no connection, or it was lost
constexpr std::string_view Timeout = "QNZ-LIB-TMO";
constexpr std::string_view BadReply = "QNZ-LIB-REP";  // the reply has the wrong type
}  // namespace ErrorCodes

}  // namespace Quenza
