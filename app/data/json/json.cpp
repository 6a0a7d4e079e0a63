#include "json.h"
#include <QString>

namespace {

/// Text that a strict parser refuses but that a server may well send: bytes that are no characters, and escaped halves of characters.
QByteArray repaired(const QByteArray &received) {
    QByteArray text = QString::fromUtf8(received).toUtf8();
    const auto escaped = [&](qsizetype at) { return text.mid(at, 2) == "\\u" ? text.mid(at + 2, 4).toUShort(nullptr, 16) : 0; };
    for (qsizetype at = 0; (at = text.indexOf('\\', at)) >= 0; at += 2) {
        if (QChar::isHighSurrogate(escaped(at)) && QChar::isLowSurrogate(escaped(at + 6))) at += 6;
        else if (QChar::isSurrogate(escaped(at))) text.replace(at + 2, 4, "fffd");
    }
    return text;
}

Json parsed(const QByteArray &text) { return Json::parse(text.begin(), text.end(), nullptr, false); }

}

Json parseJson(const QByteArray &text) {
    if (text.isEmpty()) throw JsonNullError("no JSON at all");
    Json json = parsed(text);
    if (json.is_discarded()) json = parsed(repaired(text));
    if (json.is_discarded()) throw JsonFormatError("not JSON");
    return json;
}

QByteArray jsonText(const Json &json) { return QByteArray::fromStdString(json.dump()); }
