#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Engine {

/// Whom a TLS connection trusts. By default the certificate must lead to one of the system's authorities and bear the
/// host's name.
struct TlsOptions {
    std::filesystem::path caFile;  // authorities as PEM, in place of the system's
    /// When there are any, the server's public key must be one of them: the Base64 of its SHA-256.
    std::vector<std::string> pinnedKeys;
    bool checkCertificate = true;
};

/// The key of a certificate file (PEM) in the form that pinnedKeys takes. Throws std::runtime_error when there is none.
std::string PublicKeyHash(const std::filesystem::path& certificate);
/// The same for all certificates in a file that are no authorities; perhaps none.
std::vector<std::string> ServerKeyHashes(const std::filesystem::path& certificates);

}  // namespace Engine
