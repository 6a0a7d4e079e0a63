#include "salvaged_rows.h"
#include <QFile>

// The names are those of SQLite's description of its file format.
namespace {

struct Damaged {};

/// Reads one part of a page after another.
class Cursor {
public:
    Cursor(QByteArrayView bytes, quint64 at) : bytes_(bytes) { take(at); }
    QByteArrayView take(quint64 size) {
        if (size > quint64(bytes_.size())) throw Damaged();
        const QByteArrayView taken = bytes_.first(qsizetype(size));
        bytes_ = bytes_.sliced(qsizetype(size));
        return taken;
    }
    quint64 number(int size) {
        quint64 number = 0;
        for (const char byte : take(size)) number = number << 8 | quint8(byte);
        return number;
    }
    /// Seven bits of each byte, until one without the eighth.
    quint64 varint() {
        quint64 number = 0;
        for (int i = 0; i < 8; ++i) {
            const quint64 byte = this->number(1);
            number = number << 7 | (byte & 0x7f);
            if (byte < 0x80) return number;
        }
        throw Damaged();  // longer than any file
    }
    QString text(quint64 size) {
        const QByteArrayView utf8 = take(size);
        if (!utf8.isValidUtf8() || utf8.contains('\0')) throw Damaged();
        return QString::fromUtf8(utf8);
    }

private:
    QByteArrayView bytes_;
};

class DatabaseFile {
public:
    /// If even the header is damaged, the pages have the usual size.
    explicit DatabaseFile(const QByteArray &content) : content_(content) {
        if (!content.startsWith("SQLite format 3")) return;
        Cursor header(content_, 16);
        pageSize_ = header.number(2) == 1 ? 65536 : Cursor(content_, 16).number(2);
        usable_ = pageSize_ - Cursor(content_, 20).number(1);
        if (pageSize_ < 512) throw Damaged();
    }

    SalvagedRows rows() const {
        SalvagedRows rows;
        for (quint64 page = 2; page <= content_.size() / pageSize_; ++page) addRows(page, rows);
        return rows;
    }

private:
    enum PageType { InteriorIndex = 2, LeafIndex = 10 };

    /// Pages are counted from 1.
    QByteArrayView page(quint64 number) const {
        return Cursor(content_, (number - 1) * pageSize_).take(pageSize_);
    }

    void addRows(quint64 number, SalvagedRows &rows) const {
        const QByteArrayView bytes = page(number);
        const int type = Cursor(bytes, 0).number(1), cells = Cursor(bytes, 3).number(2);
        if (type != InteriorIndex && type != LeafIndex) return;
        Cursor places(bytes, type == LeafIndex ? 8 : 12);
        for (int i = 0; i < cells; ++i) {
            try {
                // the cells of an interior page begin with the number of another page
                Cursor cell(bytes, places.number(2) + (type == LeafIndex ? 0 : 4));
                const QByteArray payload = payloadOf(cell);
                Cursor record(payload, 0);
                record.varint();
                const quint64 keySize = sizeOf(record.varint()),
                              valueSize = sizeOf(record.varint());
                const QString key = record.text(keySize);
                rows[key] = record.text(valueSize);
            } catch (const Damaged &) {
                // others on this page may be intact
            }
        }
    }

    /// Long values continue on overflow pages.
    QByteArray payloadOf(Cursor cell) const {
        const quint64 size = cell.varint(), most = (usable_ - 12) * 64 / 255 - 23,
                      least = (usable_ - 12) * 32 / 255 - 23;
        if (size > quint64(content_.size())) throw Damaged();
        if (size <= most) return cell.take(size).toByteArray();
        const quint64 local = least + (size - least) % (usable_ - 4);
        QByteArray payload = cell.take(local <= most ? local : least).toByteArray();
        for (quint64 next = cell.number(4); quint64(payload.size()) < size;) {
            Cursor overflow(page(next), 0);
            next = overflow.number(4);
            payload += overflow.take(std::min(usable_ - 4, size - payload.size()));
        }
        return payload;
    }

    static quint64 sizeOf(quint64 serialType) {
        if (serialType < 12) throw Damaged();  // neither a text nor a blob
        return (serialType - 12) / 2;
    }

    const QByteArray content_;
    quint64 pageSize_ = 4096, usable_ = 4096;
};

}  // namespace

SalvagedRows salvagedRows(const QString &path) {
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) return {};
    try {
        return DatabaseFile(file.readAll()).rows();
    } catch (const Damaged &) { return {}; }
}
