/*
 * Decrypts a text with OpenSSL and returns it only after its tag has been verified and its bytes
 * have proved to be UTF-8. Bad data throws a ChatCryptoError; a key of the wrong length or a
 * failing cipher call throws a standard exception outside that family.
 */
#include "encrypted_text.h"
#include <QStringDecoder>
#include <memory>
#include <openssl/evp.h>

constexpr int nonceLength = 12, tagLength = 16;
constexpr char version = 1;

static auto *bytesOf(const QByteArray &text) {
    return reinterpret_cast<const unsigned char *>(text.data());
}
static auto *placeIn(QByteArray &text) { return reinterpret_cast<unsigned char *>(text.data()); }

static void require(int worked) {
    if (worked != 1) throw std::runtime_error("The cipher failed");
}

QString openText(const QString &sealed, const QByteArray &key) {
    if (key.size() != 32) throw std::invalid_argument("key");
    const auto decoded =
        QByteArray::fromBase64Encoding(sealed.toUtf8(), QByteArray::AbortOnBase64DecodingErrors);
    const QByteArray whole = decoded.decoded;
    // The shortest valid input has 1 + 12 + 16 = 29 bytes, with an empty ciphertext. The slices
    // below rely on this check.
    if (!decoded || whole.size() < 1 + nonceLength + tagLength || whole[0] != version)
        throw ChatCryptoFormatError();
    const QByteArray nonce = whole.sliced(1, nonceLength);
    QByteArray tag = whole.last(tagLength),
               plain = whole.sliced(1 + nonceLength).chopped(tagLength);
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(
        EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    require(
        EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, bytesOf(key), bytesOf(nonce)));
    // Decrypts in place, as GCM keeps the length. The result isn't authenticated yet.
    require(EVP_DecryptUpdate(
        cipher.get(), placeIn(plain), &length, bytesOf(plain), int(plain.size())));
    require(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, tagLength, placeIn(tag)));
    // The tag is compared here, so a failure means a wrong key or changed data and gets its own
    // exception.
    if (EVP_DecryptFinal_ex(cipher.get(), placeIn(plain) + length, &length) != 1)
        throw ChatCryptoAuthError();
    QStringDecoder utf8(QStringDecoder::Utf8);
    const QString text = utf8(plain);
    if (utf8.hasError()) throw ChatCryptoFormatError();
    return text;
}
