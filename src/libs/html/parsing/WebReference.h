#pragma once

#include <string>
#include <string_view>

namespace Html {

/// Returns the scheme of an address in lower case, such as "https". Empty if it has none.
std::string SchemeOf(std::string_view address);
/// Returns the host without login data and port. Empty if the address has none.
std::string HostOf(std::string_view address);
/// Returns the path without query and fragment.
std::string PathOf(std::string_view address);
bool IsWebAddress(std::string_view address);

/// Returns the absolute address for a link in the page at `base`.
std::string ResolveReference(std::string_view base, std::string_view reference);

}  // namespace Html
