#pragma once

#include <string>
#include <string_view>

namespace Html {

/// The scheme of an address in lower case, without the colon; empty when it has none.
std::string SchemeOf(std::string_view address);
/// Without name, password and port; empty for addresses without one.
std::string HostOf(std::string_view address);
/// What stands behind the host, without query and anchor.
std::string PathOf(std::string_view address);
bool IsWebAddress(std::string_view address);

/// What a page at the base means by an address that may leave out its beginning.
std::string ResolveReference(std::string_view base, std::string_view reference);

}  // namespace Html
