/*
 * Turns the engine's UTC time into an encrypted token. The public key is XML text, from the
 * settings or else from a file in the asset folder; ReadNumber takes the modulus and exponent out
 * of it, ReadKey joins them into an OpenSSL key, and Encrypt makes the Base64 text. An unreadable
 * key or a failed encryption travels up as null or empty text, so the caller gets an empty string
 * and the log one line.
 */
#include "boot/device_verify.h"

#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/param_build.h>
#include <openssl/rsa.h>

#include "boot/res_util.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/store.h"

namespace cr {
namespace {

// Makes a deleter type of an OpenSSL free function, so that early returns also release what was
// made.
template <auto Free>
struct With {
    template <class T>
    void operator()(T* t) const {
        Free(t);
    }
};
using Number = std::unique_ptr<BIGNUM, With<BN_free>>;
using Key = std::unique_ptr<EVP_PKEY, With<EVP_PKEY_free>>;
using Context = std::unique_ptr<EVP_PKEY_CTX, With<EVP_PKEY_CTX_free>>;

/// From its Base64 text between these tags.
Number ReadNumber(const std::string& xml, const std::string& tag) {
    const size_t open = xml.find("<" + tag + ">"), close = xml.find("</" + tag + ">");
    if (open == xml.npos || close == xml.npos || close < open) return nullptr;
    // The 2 stands for the angle brackets of the opening tag.
    const size_t from = open + tag.size() + 2;
    const std::string text = xml.substr(from, close - from);
    std::vector<unsigned char> bytes(text.size());
    const int size = EVP_DecodeBlock(bytes.data(), reinterpret_cast<const unsigned char*>(text.data()),
                                     static_cast<int>(text.size()));
    if (size <= 0) return nullptr;
    // EVP_DecodeBlock counts padding signs as zero bytes: AQ== gives 3 bytes, and taking off 2
    // leaves the single byte 1. Without this the number would come out as 65536.
    const auto filled = std::count(text.begin(), text.end(), '=');
    return Number(BN_bin2bn(bytes.data(), size - static_cast<int>(filled), nullptr));
}

Key ReadKey(const std::string& xml) {
    const Number n = ReadNumber(xml, "Modulus"), e = ReadNumber(xml, "Exponent");
    if (!n || !e) return nullptr;
    std::unique_ptr<OSSL_PARAM_BLD, With<OSSL_PARAM_BLD_free>> parts(OSSL_PARAM_BLD_new());
    // The builder keeps only references to the numbers, so n and e must live until
    // OSSL_PARAM_BLD_to_param has run.
    OSSL_PARAM_BLD_push_BN(parts.get(), OSSL_PKEY_PARAM_RSA_N, n.get());
    OSSL_PARAM_BLD_push_BN(parts.get(), OSSL_PKEY_PARAM_RSA_E, e.get());
    std::unique_ptr<OSSL_PARAM, With<OSSL_PARAM_free>> all(OSSL_PARAM_BLD_to_param(parts.get()));
    const Context made(EVP_PKEY_CTX_new_from_name(nullptr, "RSA", nullptr));
    EVP_PKEY* key = nullptr;
    if (EVP_PKEY_fromdata_init(made.get()) <= 0 ||
        EVP_PKEY_fromdata(made.get(), &key, EVP_PKEY_PUBLIC_KEY, all.get()) <= 0)
        return nullptr;
    return Key(key);
}

std::string Encrypt(EVP_PKEY* key, const std::string& text) {
    const Context work(EVP_PKEY_CTX_new(key, nullptr));
    auto* in = reinterpret_cast<const unsigned char*>(text.data());
    size_t size = static_cast<size_t>(EVP_PKEY_get_size(key));
    std::vector<unsigned char> out(size);
    if (EVP_PKEY_encrypt_init(work.get()) <= 0 || EVP_PKEY_CTX_set_rsa_padding(work.get(), RSA_PKCS1_PADDING) <= 0 ||
        EVP_PKEY_encrypt(work.get(), out.data(), &size, in, text.size()) <= 0)
        return {};
    // A key of 2048 bits gives 256 bytes: 85 * 4 + 5 = 345, room for 344 characters and the
    // closing zero that EVP_EncodeBlock writes. The resize then cuts that zero off.
    std::string base64(size / 3 * 4 + 5, 0);
    base64.resize(static_cast<size_t>(
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(base64.data()), out.data(), static_cast<int>(size))));
    return base64;
}

}  // namespace

std::string GetDeviceVerify() {
    std::string xml = BootSettings::Get().mVerifyKey;
    if (xml.empty()) {
        // From the application itself, never from a downloaded pack.
        xml = ReadFileWhole(Engine::Get().GetConfig().assetFolder + "/resources/deviceVerify.txt").value_or("");
    }
    const Key key = ReadKey(xml);
    const std::string token = key ? Encrypt(key.get(), std::to_string(Engine::Get().GetUtcMillis())) : "";
    if (token.empty()) LogError("the key for the device check is missing or damaged");
    return token;
}

}  // namespace cr
