#include "json.h"

template class nlohmann::basic_json<nlohmann::ordered_map>;

namespace {

/// Replaces invalid UTF-8 and unpaired surrogates, which some servers send and the parser rejects.
QByteArray repaired(const QByteArray &received) {
    QByteArray text = QString::fromUtf8(received).toUtf8();
    const auto escaped = [&](qsizetype at) {
        return text.mid(at, 2) == "\\u" ? text.mid(at + 2, 4).toUShort(nullptr, 16) : 0;
    };
    for (qsizetype at = 0; (at = text.indexOf('\\', at)) >= 0; at += 2) {
        if (QChar::isHighSurrogate(escaped(at)) && QChar::isLowSurrogate(escaped(at + 6))) at += 6;
        else if (QChar::isSurrogate(escaped(at))) text.replace(at + 2, 4, "fffd");
    }
    return text;
}

/// Limits the nesting, since recursive functions would overflow the stack. Real responses have less
/// than a tenth of this.
bool isTooDeep(const QByteArray &text) {
    int levels = 0;
    for (qsizetype at = 0; at < text.size(); ++at) {
        switch (text[at]) {
        case '[':
        case '{':
            if (++levels > 200) return true;
            break;
        case ']':
        case '}': --levels; break;
        case '"':
            for (++at; at < text.size() && text[at] != '"'; ++at)
                if (text[at] == '\\') ++at;
        }
    }
    return false;
}

Json parsed(const QByteArray &text) {
    return Json::parse(text.begin(), text.end(), nullptr, false);
}

}  // namespace

Json parseJson(const QByteArray &text) {
    if (text.isEmpty()) throw JsonNullError("empty text");
    if (isTooDeep(text)) throw JsonFormatError("nested too deeply");
    Json json = parsed(text);
    if (json.is_discarded()) json = parsed(repaired(text));
    if (json.is_discarded()) throw JsonFormatError("not JSON");
    return json;
}

Json parseJson(QStringView text) { return parseJson(text.toUtf8()); }

QString jsonText(const Json &json) { return QString::fromStdString(json.dump()); }

QByteArray jsonBytes(const Json &json) { return QByteArray::fromStdString(json.dump()); }

const Json &entryOf(const Json &json, const std::string &key) {
    static const Json nothing;
    const auto entry = json.find(key);
    return entry == json.end() ? nothing : *entry;
}
