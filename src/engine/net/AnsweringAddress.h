#pragma once

#include <string_view>

namespace Engine {

struct WebResponse;

/// The address that a response came from: the one that was asked may have sent on to it.
std::string_view AnsweringAddress(const WebResponse& response);

}  // namespace Engine
