#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Engine {

/// Decides which servers a TLS connection trusts. By default, the certificate must be signed by an authority that the
/// system trusts, and must be valid for the host's name.
struct TlsOptions {
    std::filesystem::path caFile;  // PEM file with trusted authorities that replace the system's
    /// If not empty, the server's public key must be one of these. Each is the Base64 form of the key's SHA-256 hash.
    std::vector<std::string> pinnedKeys;
    bool checkCertificate = true;
};

/// Returns the hash of a certificate's public key, for TlsOptions::pinnedKeys. Throws std::runtime_error if the PEM
/// file contains no certificate.
std::string PublicKeyHash(const std::filesystem::path& certificate);
/// Returns the key hashes of all servers' certificates in a PEM file. May be empty. Leaves out the players' own
/// certificate: every player has its key, and could pretend to be the server. Authorities only count if the file has
/// such a key.
std::vector<std::string> ServerKeyHashes(const std::filesystem::path& certificates);

}  // namespace Engine
