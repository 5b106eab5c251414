#include "engine/net/Tls.h"

#include <stdexcept>

#include <openssl/evp.h>
#include <openssl/pem.h>

namespace Engine {

std::string PublicKeyHash(const std::filesystem::path& file) {
    std::unique_ptr<BIO, decltype(&BIO_free)> source(BIO_new_file(file.c_str(), "r"), BIO_free);
    std::unique_ptr<X509, decltype(&X509_free)> certificate(
        source ? PEM_read_bio_X509(source.get(), nullptr, nullptr, nullptr) : nullptr, X509_free);
    unsigned char* key = nullptr;
    int length = certificate ? i2d_X509_PUBKEY(X509_get_X509_PUBKEY(certificate.get()), &key) : 0;
    if (length <= 0) throw std::runtime_error("no certificate in " + file.string());
    unsigned char hash[32], text[45];
    EVP_Digest(key, size_t(length), hash, nullptr, EVP_sha256(), nullptr);
    OPENSSL_free(key);
    return {reinterpret_cast<char*>(text), size_t(EVP_EncodeBlock(text, hash, sizeof hash))};
}

}  // namespace Engine
