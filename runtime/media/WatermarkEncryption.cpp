/*
 * Encrypts texts under a password and builds digests and marks from texts. Encrypt and Decrypt
 * share one layout, salt, then vector, then encrypted text, all in Base64. The key is made anew
 * from password and salt on both sides, so only the password has to be known beforehand.
 */
#include "runtime/media/WatermarkEncryption.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include "engine/text/Format.h"
#include "runtime/text/Base64.h"
#include "runtime/text/Cipher.h"

namespace Orvex {

// Decrypt cuts the text by these sizes, so a change to them makes texts encrypted earlier
// unreadable.
static constexpr size_t kSaltSize = 32, kVectorSize = 16, kKeySize = 32;

static unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

static std::string RandomBytes(size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(Bytes(bytes), static_cast<int>(count)) != 1) throw std::runtime_error("no random bytes");
    return bytes;
}

std::string WatermarkEncryption::GetSalt() {
    std::string salt = RandomBytes(kSaltSize);
    // Only the zero bytes are drawn again, each until it is something else.
    for (char& byte : salt)
        while (byte == 0) byte = RandomBytes(1)[0];
    return salt;
}

std::string WatermarkEncryption::CreateKey(std::string_view password, std::string_view salt) {
    std::string key(kKeySize, '\0');
    // The number of iterations shapes the key as well: another number gives another key for the
    // same password and salt.
    if (!PKCS5_PBKDF2_HMAC_SHA1(password.data(), static_cast<int>(password.size()),
                                reinterpret_cast<const unsigned char*>(salt.data()),
                                static_cast<int>(salt.size()), iterations, kKeySize, Bytes(key)))
        throw std::runtime_error("no key can be made");
    return key;
}

std::string WatermarkEncryption::Encrypt(std::string_view text, std::string_view password) {
    const std::string salt = GetSalt(), vector = RandomBytes(kVectorSize);
    return Corvane::ToBase64(salt + vector +
                             Corvane::RunCipher(text, CreateKey(password, salt), vector, true).value());
}

std::optional<std::string> WatermarkEncryption::Decrypt(std::string_view text, std::string_view password) {
    const auto bytes = Corvane::FromBase64(text);
    // Salt and vector take 48 bytes; with fewer the cuts below would go wrong.
    if (!bytes || bytes->size() < kSaltSize + kVectorSize) return std::nullopt;
    const std::string_view all = *bytes;
    return Corvane::RunCipher(all.substr(kSaltSize + kVectorSize),
                              CreateKey(password, all.substr(0, kSaltSize)),
                              all.substr(kSaltSize, kVectorSize), false);
}

std::string WatermarkEncryption::GetSha256Hash(std::string_view text) {
    if (text.empty()) return {};
    unsigned char digest[32];
    if (!EVP_Digest(text.data(), text.size(), digest, nullptr, EVP_sha256(), nullptr))
        throw std::runtime_error("no digest can be made");
    std::string digits;
    for (const unsigned char byte : digest) digits += Format("{0:x2}", int(byte));
    return digits;
}

std::string WatermarkEncryption::BasicHash(std::string_view text, std::string_view delimiter,
                                           std::string_view appVersion) {
    const std::string digest = GetSha256Hash(text);
    // Only an empty text has an empty digest. With the delimiter "-" and the version "1.2" this
    // gives "f--1.2xxx".
    if (digest.empty()) return Format("f{0}{1}{0}{2}xxx", delimiter, text, appVersion);
    const size_t half = text.size() / 2;
    // For "abcdef" half is 3: "def" follows the first six digits of the digest, and the first half
    // comes later, reversed, as "cba". The pieces of the digest overlap, as digits 4 and 5 are in
    // the first and the last.
    return Format("{0}{1}{2}{3}v{4},1.63.2,00000007130719,{5}{2}{6}xx", digest.substr(0, 6),
                  text.substr(half, half), delimiter, digest.substr(8, 8), appVersion,
                  std::string(text.rend() - half, text.rend()), digest.substr(4, 10));
}

}  // namespace Orvex
