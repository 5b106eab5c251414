/*
 * Builds a two-level certificate chain in memory and writes it as PEM files into the object's
 * temporary folder. The constructor makes the authority first, because the host's certificate
 * takes its issuer name from it and is signed with its key. The OpenSSL objects and open files are
 * held by unique_ptr with one common deleter.
 */
#include "support/TestCertificate.h"

#include <cstdio>
#include <stdexcept>

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

namespace Support {
namespace {

struct Free {
    void operator()(EVP_PKEY* key) const { EVP_PKEY_free(key); }
    void operator()(X509* certificate) const { X509_free(certificate); }
    void operator()(X509_NAME* name) const { X509_NAME_free(name); }
    void operator()(FILE* file) const { std::fclose(file); }
};
using Key = std::unique_ptr<EVP_PKEY, Free>;
using Certificate = std::unique_ptr<X509, Free>;

void AddExtension(X509* certificate, X509* issuer, int kind, const std::string& value) {
    X509V3_CTX context;
    X509V3_set_ctx(&context, issuer, certificate, nullptr, nullptr, 0);
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, &context, kind, value.c_str());
    if (!extension) throw std::runtime_error("bad certificate extension " + value);
    // The certificate gets a copy of the extension, so ours is still freed below. The -1 appends
    // it after those already there.
    X509_add_ext(certificate, extension, -1);
    X509_EXTENSION_free(extension);
}

Certificate Make(const std::string& name, EVP_PKEY* key, X509* issuer, EVP_PKEY* issuerKey, long validSeconds) {
    Certificate certificate(X509_new());
    // The field counts from zero: 2 means X.509 version 3, which extensions need.
    X509_set_version(certificate.get(), 2);
    // Both certificates name the same issuer, so their serial numbers must differ.
    ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), issuer ? 2 : 1);
    // Starts two hours ago, so that an expired certificate, which ended one hour ago (-3600),
    // still ends after it started.
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -7200);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), validSeconds);
    X509_set_pubkey(certificate.get(), key);
    const std::unique_ptr<X509_NAME, Free> subject(X509_NAME_new());
    X509_NAME_add_entry_by_txt(subject.get(), "CN", MBSTRING_UTF8, reinterpret_cast<const unsigned char*>(name.c_str()),
                               -1, -1, 0);
    X509_set_subject_name(certificate.get(), subject.get());
    // Without an issuer the certificate names itself, as a self-signed authority does.
    X509_set_issuer_name(certificate.get(), issuer ? X509_get_subject_name(issuer) : subject.get());
    if (issuer) {
        AddExtension(certificate.get(), issuer, NID_subject_alt_name, "DNS:" + name);
    } else {
        AddExtension(certificate.get(), certificate.get(), NID_basic_constraints, "critical,CA:TRUE");
    }
    // Comes last because the signature covers all the fields set above.
    X509_sign(certificate.get(), issuerKey, EVP_sha256());
    return certificate;
}

std::unique_ptr<FILE, Free> Open(const std::filesystem::path& path) {
    return std::unique_ptr<FILE, Free>(std::fopen(path.c_str(), "w"));
}

std::string Base64OfHash(X509* certificate) {
    // A null pointer makes i2d_PUBKEY allocate the buffer, which OPENSSL_free has to release.
    unsigned char* bytes = nullptr;
    int length = i2d_PUBKEY(X509_get0_pubkey(certificate), &bytes);
    unsigned char hash[EVP_MAX_MD_SIZE];
    unsigned int hashLength = 0;
    EVP_Digest(bytes, size_t(length), hash, &hashLength, EVP_sha256(), nullptr);
    OPENSSL_free(bytes);
    unsigned char text[EVP_MAX_MD_SIZE * 2];
    // The returned length leaves out the terminating zero: 32 bytes of hash give 44 characters.
    return {reinterpret_cast<char*>(text), size_t(EVP_EncodeBlock(text, hash, int(hashLength)))};
}

}  // namespace

TestCertificate::TestCertificate(const std::string& hostName, bool expired) {
    Key caKey(EVP_EC_gen("P-256")), key(EVP_EC_gen("P-256"));
    Certificate ca = Make("Test authority", caKey.get(), nullptr, caKey.get(), 86400);
    Certificate leaf = Make(hostName, key.get(), ca.get(), caKey.get(), expired ? -3600 : 86400);
    // The temporary file object closes at the end of the statement, which writes out buffered
    // data.
    PEM_write_X509(Open(CaFile()).get(), ca.get());
    PEM_write_X509(Open(ChainFile()).get(), leaf.get());
    PEM_write_PrivateKey(Open(KeyFile()).get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr);
    keyHash = Base64OfHash(leaf.get());
}

}  // namespace Support
