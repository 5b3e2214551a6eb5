/*
 * Makes an EC key and a certificate signed with that same key, valid for an hour, and writes both
 * as PEM files into the temporary folder.
 */
#include "tests/support/certificate.h"

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include "engine/core/encoding.h"

Certificate::Certificate()
{
    EVP_PKEY* pair = EVP_EC_gen("P-256");
    X509* made = X509_new();
    // 2 stands for version 3, which extensions need.
    X509_set_version(made, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(made), 1);
    X509_gmtime_adj(X509_getm_notBefore(made), -60);
    X509_gmtime_adj(X509_getm_notAfter(made), 3600);
    X509_set_pubkey(made, pair);
    auto* name = X509_get_subject_name(made);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
    X509_set_issuer_name(made, name);
    X509_EXTENSION* reach = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
    X509_add_ext(made, reach, -1);
    // Signs all that was set above, so any further field has to be set before this.
    X509_sign(made, pair, EVP_sha256());

    const auto* bits = X509_get0_pubkey_bitstr(made);
    // The uncompressed point, 1 + 32 + 32 bytes, gives 130 digits.
    publicKey = engine::ToHex({ASN1_STRING_get0_data(bits), static_cast<std::size_t>(ASN1_STRING_length(bits))});

    FILE* file = fopen(certificate.c_str(), "w");
    PEM_write_X509(file, made);
    fclose(file);
    file = fopen(key.c_str(), "w");
    PEM_write_PrivateKey(file, pair, nullptr, nullptr, 0, nullptr, nullptr);
    fclose(file);
    X509_EXTENSION_free(reach);
    X509_free(made);
    EVP_PKEY_free(pair);
}
