/*
 * Makes a fresh key and a self-signed certificate in memory, without touching the disk. The
 * OpenSSL objects sit in owning pointers, so an error raised by Check halfway frees whatever
 * exists by then. The fields are filled first, then the whole is signed, and then both parts are
 * written out as PEM text.
 */
#include "tests/backend/Certificate.h"

#include <atomic>
#include <memory>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <stdexcept>

namespace Vorsk::Tests
{

namespace
{

template <auto Free>
struct Freeing
{
    void operator()(auto* object) const { Free(object); }
};

using Key = std::unique_ptr<EVP_PKEY, Freeing<EVP_PKEY_free>>;
using X509Certificate = std::unique_ptr<X509, Freeing<X509_free>>;
using Extension = std::unique_ptr<X509_EXTENSION, Freeing<X509_EXTENSION_free>>;
using Memory = std::unique_ptr<BIO, Freeing<BIO_free_all>>;

void Check(bool isDone)
{
    if (!isDone)
        throw std::runtime_error("The certificate could not be made");
}

std::string TextOf(BIO* memory)
{
    char* text = nullptr;
    // The pointer leads into the BIO's own buffer, so the text must be copied before the BIO is
    // freed.
    const long size = BIO_get_mem_data(memory, &text);
    return std::string(text, static_cast<std::size_t>(size));
}

} // namespace

Certificate MakeCertificate(const std::string& hostName)
{
    const Key key(EVP_EC_gen("P-256"));
    const X509Certificate certificate(X509_new());
    Check(key && certificate);

    X509* x509 = certificate.get();
    // Versions count from zero: 2 stands for X.509 v3, which extensions need.
    X509_set_version(x509, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(x509), 1);
    X509_gmtime_adj(X509_getm_notBefore(x509), -60 * 60);
    X509_gmtime_adj(X509_getm_notAfter(x509), 24 * 60 * 60);
    X509_set_pubkey(x509, key.get());
    X509_NAME* name = X509_get_subject_name(x509);
    static std::atomic<int> made = 0; // clients that trust several tell them apart by their names
    const std::string issuer = "Test server " + std::to_string(++made);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_UTF8,
                               reinterpret_cast<const unsigned char*>(issuer.c_str()), -1, -1, 0);
    X509_set_issuer_name(x509, name);
    // Clients check the host against this list, while the CN only tells the issuers apart.
    const std::string names = "DNS:" + hostName;
    const Extension extension(X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, names.c_str()));
    Check(extension && X509_add_ext(x509, extension.get(), -1));
    // Signing covers all the fields above, so it comes after them: a later change would break the
    // signature.
    Check(X509_sign(x509, key.get(), EVP_sha256()) != 0);

    const Memory text(BIO_new(BIO_s_mem()));
    const Memory keyText(BIO_new(BIO_s_mem()));
    Check(PEM_write_bio_X509(text.get(), x509));
    Check(PEM_write_bio_PrivateKey(keyText.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr));
    return {TextOf(text.get()), TextOf(keyText.get())};
}

} // namespace Vorsk::Tests
