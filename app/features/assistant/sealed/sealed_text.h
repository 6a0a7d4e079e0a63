#pragma once
#include <QString>
#include <exception>

/// A sealed text that can't be opened.
struct ChatCryptoError : std::exception {};
// it is none
struct ChatCryptoFormatError : ChatCryptoError {
    const char *what() const noexcept override { return "ChatCryptoFormatError"; }
};
// another key, or altered
struct ChatCryptoAuthError : ChatCryptoError {
    const char *what() const noexcept override { return "ChatCryptoAuthError"; }
};

/// Opens what earlier versions sealed with AES-256 in Galois/Counter Mode: Base64 of the version 1,
/// a nonce of 12 bytes, the sealed bytes and a tag of 16.
QString openText(const QString &sealed, const QByteArray &key);
