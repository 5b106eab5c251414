#pragma once

#include <filesystem>
#include <string>

#include "engine/base/Time.h"

namespace Engine {

/// Returns true if a certificate file also contains a private key, with which a player proves that they may connect.
/// The player's own certificate then comes first in the file.
bool HoldsPlayerKey(const std::filesystem::path& certificates);

/// Returns true if a certificate in the file begins to be valid only later. This machine's clock is slow then.
bool IsNotValidYet(const std::filesystem::path& certificates);

struct CertificateDates {
    DateTime from, until;
};
/// Returns when the certificate for a host is valid. Throws std::runtime_error if the file has none for it.
CertificateDates DatesOfCertificate(const std::string& host, const std::filesystem::path& certificates);

}  // namespace Engine
