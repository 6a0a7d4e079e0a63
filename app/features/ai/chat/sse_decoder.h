#pragma once
#include "core/json/json.h"
#include <QList>

/// One event of a stream.
struct SseEvent {
    enum Kind { Message, Done, Malformed };  // Done: "[DONE]"; Malformed: no JSON object
    Kind kind = Message;
    QByteArray name = {};  // empty when the event has none
    Json data = {};
    bool operator==(const SseEvent &) const = default;
};

/// Reads the events that a server sends, however they are cut into pieces.
class SseDecoder {
public:
    QList<SseEvent> take(const QByteArray &piece);
    /// Gives the last event if nothing closed it. One that can't be read was cut off, and is none.
    QList<SseEvent> finish();

private:
    void readLine(QByteArray line, QList<SseEvent> &events);
    void close(QList<SseEvent> &events);

    QByteArray line_;
    bool afterReturn_ = false;  // a line feed that follows belongs to it
    QByteArray name_;
    QByteArrayList data_;
};
