#pragma once

#include <string>

namespace Stratolance {

/// Makes the game use the services at an address that the metagame server has sent: news, help desk, operators'
/// messages, and reports about the quality of match connections. Services in the settings take precedence.
void UseServerServices(const std::string& url);

}  // namespace Stratolance
