/*
 * Reads certificates from PEM files with OpenSSL to answer questions about their keys, hosts and
 * dates, and makes new self-signed ones for a server and a player. The order inside a file
 * matters: MakeServerCertificate puts the player's certificate before the server's, and
 * ServerKeyHashes relies on that to leave the player's out. Each query reads the file again, so
 * nothing is cached between calls.
 */
#include "engine/net/Tls.h"

#include <algorithm>
#include <stdexcept>

#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/net/Listen.h"
#include "engine/net/PlayerKey.h"

namespace Engine {

namespace {

using Certificate = std::unique_ptr<X509, decltype(&X509_free)>;

std::vector<Certificate> ReadCertificates(const std::filesystem::path& file) {
    std::unique_ptr<BIO, decltype(&BIO_free)> source(BIO_new_file(file.c_str(), "r"), BIO_free);
    std::vector<Certificate> certificates;
    // Skips other PEM blocks, such as private keys. A file that can't be opened gives an empty
    // list, like one without certificates.
    while (X509* next = source ? PEM_read_bio_X509(source.get(), nullptr, nullptr, nullptr) : nullptr) {
        certificates.emplace_back(next, X509_free);
    }
    ERR_clear_error();  // the end of the file counts as an error
    return certificates;
}

// Hashes only the encoded public key, not the certificate, so a renewed certificate with the same
// key keeps its hash.
std::string KeyHash(X509& certificate) {
    unsigned char* key = nullptr;
    int length = i2d_X509_PUBKEY(X509_get_X509_PUBKEY(&certificate), &key);
    if (length <= 0) throw std::runtime_error("the certificate contains no key");
    const std::string bytes(reinterpret_cast<char*>(key), size_t(length));
    OPENSSL_free(key);
    return Base64(Sha256(bytes));
}

void AddExtension(X509& certificate, int kind, const std::string& value) {
    std::unique_ptr<X509_EXTENSION, decltype(&X509_EXTENSION_free)> extension(
        X509V3_EXT_conf_nid(nullptr, nullptr, kind, value.c_str()), X509_EXTENSION_free);
    if (!extension) throw std::invalid_argument("a certificate can't contain " + value);
    // Adds a copy, so the extension made here must still be freed.
    X509_add_ext(&certificate, extension.get(), -1);
}

template <class Write>
std::string PemOf(Write write) {
    std::unique_ptr<BIO, decltype(&BIO_free)> memory(BIO_new(BIO_s_mem()), BIO_free);
    write(memory.get());
    char* text = nullptr;
    const long length = BIO_get_mem_data(memory.get(), &text);
    // The text lies in the memory of the BIO, so it is copied into the string before the BIO is
    // freed.
    return {text, size_t(length)};
}

/// A new key pair with a certificate that it has signed itself.
class KeyedCertificate {
public:
    KeyedCertificate(const std::string& owner, const std::string& hosts) {
        constexpr long TenYears = 10L * 365 * 24 * 3600;
        // Versions count from 0, so 2 means X.509 version 3, the first that allows extensions.
        X509_set_version(certificate.get(), 2);
        ASN1_INTEGER_set_uint64(X509_get_serialNumber(certificate.get()), uint64_t(::time(nullptr)));
        // Valid since yesterday, because clocks differ.
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -24 * 3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), TenYears);
        X509_set_pubkey(certificate.get(), key.get());
        const std::unique_ptr<X509_NAME, decltype(&X509_NAME_free)> name(X509_NAME_new(), X509_NAME_free);
        X509_NAME_add_entry_by_txt(name.get(), "CN", MBSTRING_UTF8,
                                   reinterpret_cast<const unsigned char*>(owner.c_str()), -1, -1, 0);
        X509_set_subject_name(certificate.get(), name.get());
        X509_set_issuer_name(certificate.get(), name.get());
        if (!hosts.empty()) AddExtension(*certificate, NID_subject_alt_name, hosts);
        AddExtension(*certificate, NID_basic_constraints, "critical,CA:FALSE");
        // Signed last, because the signature covers all the fields set above.
        if (X509_sign(certificate.get(), key.get(), EVP_sha256()) == 0)
            throw std::runtime_error("can't sign the certificate");
    }

    std::string Text() const {
        return PemOf([&](BIO* to) { PEM_write_bio_X509(to, certificate.get()); });
    }
    std::string KeyText() const {
        return PemOf([&](BIO* to) { PEM_write_bio_PrivateKey(to, key.get(), nullptr, nullptr, 0, nullptr, nullptr); });
    }

private:
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key{EVP_EC_gen("P-256"), EVP_PKEY_free};
    const Certificate certificate{X509_new(), X509_free};
};

bool IsAddress(const std::string& host) {
    return host.find_first_not_of("0123456789.") == std::string::npos;
}

bool IsFor(const std::string& host, X509& certificate) {
    // These checks can return a negative number on an error, which would count as true without the
    // comparison with 1.
    return (IsAddress(host) ? X509_check_ip_asc(&certificate, host.c_str(), 0)
                            : X509_check_host(&certificate, host.c_str(), 0, 0, nullptr)) == 1;
}

DateTime ToDateTime(const ASN1_TIME& time) {
    tm parts{};
    ASN1_TIME_to_tm(&time, &parts);
    // Certificate times are in UTC, hence timegm; mktime would apply the local time zone.
    return DateTime::FromUnixSeconds(::timegm(&parts));
}

/// Lists hosts in the form that certificates need.
std::string AlternativeNames(const std::vector<std::string>& hosts) {
    std::string names;
    for (const std::string& host : hosts) {
        names += (names.empty() ? "" : ",") + std::string(IsAddress(host) ? "IP:" : "DNS:") + host;
    }
    return names;
}

}  // namespace

std::string PublicKeyHash(const std::filesystem::path& file) {
    auto certificates = ReadCertificates(file);
    if (certificates.empty()) throw std::runtime_error("there is no certificate in " + file.string());
    return KeyHash(*certificates.front());
}

std::vector<std::string> ServerKeyHashes(const std::filesystem::path& file) {
    auto certificates = ReadCertificates(file);
    const bool hasPlayerKey = HoldsPlayerKey(file);
    // Next to a private key, the first certificate is the player's, so a file with player and
    // server gives one hash, the server's. Without a key nothing is removed, and the check below
    // leaves out the authorities of a chain.
    if (hasPlayerKey && !certificates.empty()) certificates.erase(certificates.begin());
    std::vector<std::string> hashes;
    for (auto& certificate : certificates) {
        // Next to a player's key, there is always the server's own certificate. It may also be an authority, which is
        // the default of "openssl req -x509".
        if (hasPlayerKey || X509_check_ca(certificate.get()) == 0) hashes.push_back(KeyHash(*certificate));
    }
    return hashes;
}

void MakeServerCertificate(const std::vector<std::string>& hosts, const std::filesystem::path& certificateFile,
                           const std::filesystem::path& keyFile) {
    // An empty list of hosts throws here. Both certificates exist before a file is replaced, so a
    // failure to make them leaves the old files as they were.
    const KeyedCertificate server(hosts.at(0), AlternativeNames(hosts)), player("player", {});
    ReplaceFile(keyFile, server.KeyText() + server.Text(), PrivateFile);
    // This file gets the player's private key but not the server's, which is written to keyFile
    // alone.
    ReplaceFile(certificateFile, player.KeyText() + player.Text() + server.Text(), PrivateFile);
}

bool HoldsPlayerKey(const std::filesystem::path& file) {
    // The marker leaves out the start of the line, so that it also matches "BEGIN EC PRIVATE
    // KEY-----".
    return ReadFile(file).value_or("").find("PRIVATE KEY-----") != std::string::npos;
}

bool IsNotValidYet(const std::filesystem::path& file) {
    // One certificate that isn't valid yet is enough, be it the player's or the server's; without
    // certificates the result is false.
    return std::ranges::any_of(ReadCertificates(file), [](const Certificate& certificate) {
        return ToDateTime(*X509_get0_notBefore(certificate.get())) > DateTime::SystemNow();
    });
}

bool IsCertificateFor(const std::string& host, const std::filesystem::path& file) {
    return std::ranges::any_of(ReadCertificates(file), [&](auto& certificate) { return IsFor(host, *certificate); });
}

CertificateDates DatesOfCertificate(const std::string& host, const std::filesystem::path& file) {
    for (auto& certificate : ReadCertificates(file)) {
        // The first certificate that fits the host decides, even if a later one is valid for
        // longer.
        if (!IsFor(host, *certificate)) continue;
        return {ToDateTime(*X509_get0_notBefore(certificate.get())),
                ToDateTime(*X509_get0_notAfter(certificate.get()))};
    }
    throw std::runtime_error("there is no certificate for " + host + " in " + file.string());
}

}  // namespace Engine
