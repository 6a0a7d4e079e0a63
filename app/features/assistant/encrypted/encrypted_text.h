#pragma once
#include <QString>
#include <exception>

/// Decryption failed.
struct ChatCryptoError : std::exception {};
// invalid format
struct ChatCryptoFormatError : ChatCryptoError {
    const char *what() const noexcept override { return "ChatCryptoFormatError"; }
};
// wrong key or modified data
struct ChatCryptoAuthError : ChatCryptoError {
    const char *what() const noexcept override { return "ChatCryptoAuthError"; }
};

/// Decrypts text of earlier versions: AES-256-GCM, stored as Base64 of the version 1, a nonce of 12
/// bytes, the ciphertext and a tag of 16 bytes.
QString openText(const QString &sealed, const QByteArray &key);
