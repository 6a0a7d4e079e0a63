/*
 * Makes random tokens and hashes tokens and passwords with libsodium. A token always gives the
 * same hash, so it can be found by it; a password hash has its own random salt, so only isPassword
 * can compare it.
 */
#include "devserver/core/secrets.h"
#include <QByteArray>
#include <sodium.h>
#include <stdexcept>

namespace dev {

// libsodium must be initialized before its other functions are used.
static const int ready = sodium_init();

std::string newToken() {
    QByteArray bytes(32, Qt::Uninitialized);
    randombytes_buf(bytes.data(), size_t(bytes.size()));
    // The 32 bytes become 43 characters that fit into a URL without escaping.
    return bytes.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals)
        .toStdString();
}

std::string hashOf(const std::string &token) {
    QByteArray hash(crypto_generichash_BYTES, Qt::Uninitialized);
    crypto_generichash(reinterpret_cast<uint8_t *>(hash.data()), size_t(hash.size()),
        reinterpret_cast<const uint8_t *>(token.data()), token.size(), nullptr, 0);
    return hash.toHex().toStdString();
}

// Minimum cost: there are no real passwords, and tests create many accounts.
std::string hashOfPassword(const std::string &password) {
    char hash[crypto_pwhash_STRBYTES];
    if (crypto_pwhash_str(hash, password.data(), password.size(), crypto_pwhash_OPSLIMIT_MIN,
            crypto_pwhash_MEMLIMIT_MIN))
        throw std::runtime_error("No memory to hash a password.");
    return hash;
}

bool isPassword(const std::string &password, const std::string &hash) {
    // The library returns 0 for a match.
    return !crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size());
}

}  // namespace dev
