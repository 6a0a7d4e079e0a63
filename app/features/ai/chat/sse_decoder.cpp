#include "sse_decoder.h"

QList<SseEvent> SseDecoder::take(const QByteArray &piece) {
    QList<SseEvent> events;
    qsizetype start = 0;
    for (qsizetype at = 0; at < piece.size(); ++at) {
        const char letter = piece[at];
        if (letter != '\n' && letter != '\r') {
            afterReturn_ = false;
            continue;
        }
        if (letter == '\r' || !afterReturn_) readLine(line_ + piece.mid(start, at - start), events);
        line_.clear();
        start = at + 1;
        afterReturn_ = letter == '\r';
    }
    line_ += piece.mid(start);
    return events;
}

QList<SseEvent> SseDecoder::finish() {
    QList<SseEvent> events;
    if (!line_.isEmpty()) readLine(std::exchange(line_, {}), events);
    close(events);
    events.removeIf([](const SseEvent &event) { return event.kind == SseEvent::Malformed; });
    return events;
}

void SseDecoder::readLine(QByteArray line, QList<SseEvent> &events) {
    if (line.isEmpty()) return close(events);
    const qsizetype colon = line.indexOf(':');
    const QByteArray field = colon < 0 ? line : line.first(colon);
    QByteArray value = colon < 0 ? QByteArray() : line.sliced(colon + 1);
    if (value.startsWith(' ')) value.remove(0, 1);
    if (field == "event") name_ = value;
    else if (field == "data") data_ += value;
}

void SseDecoder::close(QList<SseEvent> &events) {
    const QByteArray name = std::exchange(name_, {});
    const QByteArrayList lines = std::exchange(data_, {});
    if (lines.isEmpty()) return;
    const QByteArray data = lines.join('\n');
    if (data == "[DONE]") return void(events += {SseEvent::Done});
    try {
        Json json = parseJson(data);
        if (json.is_object()) return void(events += {SseEvent::Message, name, std::move(json)});
    } catch (const JsonError &) {
        // reported as malformed
    }
    events += {SseEvent::Malformed};
}
