#pragma once

#include <filesystem>
#include <string>

#include "support/TemporaryFolder.h"

namespace Support {

/// Creates a certificate for one host name, signed by a new certificate authority.
class TestCertificate {
public:
    explicit TestCertificate(const std::string& hostName = "localhost", bool expired = false);

    /// File with the authority's certificate, which clients have to trust.
    std::filesystem::path CaFile() const { return folder / "ca.pem"; }
    /// Files with the certificate chain and the private key, for the server.
    std::filesystem::path ChainFile() const { return folder / "chain.pem"; }
    std::filesystem::path KeyFile() const { return folder / "key.pem"; }
    /// SHA-256 of the public key, in Base64.
    const std::string& KeyHash() const { return keyHash; }

private:
    const TemporaryFolder folder;
    std::string keyHash;
};

}  // namespace Support
