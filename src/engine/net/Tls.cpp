#include "engine/net/Tls.h"

#include <stdexcept>

#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

namespace Engine {

namespace {

using Certificate = std::unique_ptr<X509, decltype(&X509_free)>;

std::vector<Certificate> ReadCertificates(const std::filesystem::path& file) {
    std::unique_ptr<BIO, decltype(&BIO_free)> source(BIO_new_file(file.c_str(), "r"), BIO_free);
    std::vector<Certificate> certificates;
    while (X509* next = source ? PEM_read_bio_X509(source.get(), nullptr, nullptr, nullptr) : nullptr) {
        certificates.emplace_back(next, X509_free);
    }
    ERR_clear_error();  // the end of the file is one
    return certificates;
}

std::string KeyHash(X509& certificate) {
    unsigned char* key = nullptr;
    int length = i2d_X509_PUBKEY(X509_get_X509_PUBKEY(&certificate), &key);
    if (length <= 0) throw std::runtime_error("a certificate without a key");
    unsigned char hash[32], text[45];
    EVP_Digest(key, size_t(length), hash, nullptr, EVP_sha256(), nullptr);
    OPENSSL_free(key);
    return {reinterpret_cast<char*>(text), size_t(EVP_EncodeBlock(text, hash, sizeof hash))};
}

}  // namespace

std::string PublicKeyHash(const std::filesystem::path& file) {
    auto certificates = ReadCertificates(file);
    if (certificates.empty()) throw std::runtime_error("no certificate in " + file.string());
    return KeyHash(*certificates.front());
}

std::vector<std::string> ServerKeyHashes(const std::filesystem::path& file) {
    std::vector<std::string> hashes;
    for (auto& certificate : ReadCertificates(file)) {
        if (X509_check_ca(certificate.get()) == 0) hashes.push_back(KeyHash(*certificate));
    }
    return hashes;
}

}  // namespace Engine
