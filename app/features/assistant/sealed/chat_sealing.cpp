#include "chat_sealing.h"
#include <QStringDecoder>
#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>

constexpr int nonceLength = 12, tagLength = 16;
constexpr char version = 1;

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;
static auto *bytesOf(auto &text) { return reinterpret_cast<const unsigned char *>(text.data()); }
static auto *placeIn(QByteArray &text) { return reinterpret_cast<unsigned char *>(text.data()); }

static void require(int worked) {
    if (worked != 1) throw std::runtime_error("The cipher does not work");
}

static Cipher begin(const QByteArray &key, const QByteArray &nonce, bool seals) {
    if (key.size() != 32) throw std::invalid_argument("key");
    Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    require(EVP_CipherInit_ex(
        cipher.get(), EVP_aes_256_gcm(), nullptr, bytesOf(key), bytesOf(nonce), seals));
    return cipher;
}

QString sealText(const QString &text, const QByteArray &key) {
    const QByteArray plain = text.toUtf8();
    QByteArray nonce(nonceLength, 0), sealed(plain.size(), 0), tag(tagLength, 0);
    require(RAND_bytes(placeIn(nonce), nonceLength));
    const Cipher cipher = begin(key, nonce, true);
    int length = 0;
    require(EVP_EncryptUpdate(
        cipher.get(), placeIn(sealed), &length, bytesOf(plain), int(plain.size())));
    require(EVP_EncryptFinal_ex(cipher.get(), placeIn(sealed) + length, &length));
    require(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, tagLength, placeIn(tag)));
    return (version + nonce + sealed + tag).toBase64();
}

QString openText(const QString &sealed, const QByteArray &key) {
    const auto decoded =
        QByteArray::fromBase64Encoding(sealed.toUtf8(), QByteArray::AbortOnBase64DecodingErrors);
    const QByteArray whole = decoded.decoded;
    if (!decoded || whole.size() < 1 + nonceLength + tagLength || whole[0] != version)
        throw ChatCryptoFormatError();
    QByteArray tag = whole.last(tagLength),
               plain = whole.sliced(1 + nonceLength).chopped(tagLength);
    const Cipher cipher = begin(key, whole.sliced(1, nonceLength), false);
    int length = 0;
    require(EVP_DecryptUpdate(
        cipher.get(), placeIn(plain), &length, bytesOf(plain), int(plain.size())));
    require(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, tagLength, placeIn(tag)));
    if (EVP_DecryptFinal_ex(cipher.get(), placeIn(plain) + length, &length) != 1)
        throw ChatCryptoAuthError();
    QStringDecoder utf8(QStringDecoder::Utf8);
    const QString text = utf8(plain);
    if (utf8.hasError()) throw ChatCryptoFormatError();
    return text;
}
