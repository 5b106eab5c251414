#pragma once

#include <filesystem>
#include <string>

namespace Support {

/// A certificate for one host name, made on the spot and signed by an authority of its own.
class TestCertificate {
public:
    explicit TestCertificate(const std::string& hostName = "localhost", bool expired = false);
    ~TestCertificate();
    TestCertificate(const TestCertificate&) = delete;
    TestCertificate& operator=(const TestCertificate&) = delete;

    /// The authority, as clients want it.
    std::filesystem::path CaFile() const { return folder / "ca.pem"; }
    /// For the server.
    std::filesystem::path ChainFile() const { return folder / "chain.pem"; }
    std::filesystem::path KeyFile() const { return folder / "key.pem"; }
    /// The Base64 of the public key's SHA-256.
    const std::string& KeyHash() const { return keyHash; }

private:
    std::filesystem::path folder;
    std::string keyHash;
};

}  // namespace Support
