#include "opset_imports.h"
#include <QStringDecoder>
#include <stdexcept>

namespace {

/// Reads fields in the wire format of Protocol Buffers.
struct Fields {
    const QByteArray &bytes;
    qsizetype at = 0;
    int number = 0, type = 0;
    qsizetype contents = 0;  // start of the value

    uint64_t varint() {
        uint64_t value = 0;
        for (int group = 0;; ++group) {
            if (group == 10) throw std::runtime_error("varint too long");
            if (at >= bytes.size()) throw std::runtime_error("truncated varint");
            const auto byte = uint8_t(bytes[at++]);
            value |= uint64_t(byte & 0x7F) << (7 * group);
            if (byte < 0x80) return value;
        }
    }
    /// Advances to the next field. `at` is then the end of its value.
    bool next() {
        if (at >= bytes.size()) return false;
        const uint64_t key = varint();
        number = int(key >> 3);
        type = int(key & 7);
        uint64_t length = 0;
        if (type == 2) length = varint();
        contents = at;
        if (type == 0) varint();
        else if (type == 1) length = 8;
        else if (type == 5) length = 4;
        else if (type != 2)
            throw std::runtime_error("unsupported wire type " + std::to_string(type));
        if (length > uint64_t(bytes.size() - at)) throw std::runtime_error("truncated field");
        at += qsizetype(length);
        return true;
    }
};

QString domainOf(const QByteArray &import) {
    Fields fields{import};
    while (fields.next()) {
        if (fields.type != 0 && fields.type != 2)
            throw std::runtime_error("bad OperatorSetIdProto");
        if (fields.number != 1 || fields.type != 2) continue;
        QStringDecoder decode(QStringDecoder::Utf8);
        const QString domain =
            decode(QByteArrayView(import).sliced(fields.contents, fields.at - fields.contents));
        if (decode.hasError()) throw std::runtime_error("bad OperatorSetIdProto");
        return domain;
    }
    return {};
}

}  // namespace

QByteArray dropUnusedOpsetImports(const QByteArray &model) {
    QByteArray kept;
    kept.reserve(model.size());
    Fields fields{model};
    for (qsizetype begin = 0; fields.next(); begin = fields.at) {
        if (fields.number == 8 && fields.type == 2) {
            const QString domain =
                domainOf(model.sliced(fields.contents, fields.at - fields.contents));
            if (!domain.isEmpty() && domain != "ai.onnx") continue;
        }
        kept += QByteArrayView(model).sliced(begin, fields.at - begin);
    }
    return kept;
}
