#pragma once

#include <string>

namespace Stratolance {

/// Uses what the game's server offers at an address that it tells: news, the help desk, the messages of whoever runs
/// it, and somebody who wants to know how good connections to matches are. Settings that name other services count
/// more.
void UseServerServices(const std::string& url);

}  // namespace Stratolance
