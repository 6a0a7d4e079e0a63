#pragma once
#include "core/json/json.h"
#include <QList>

/// A server-sent event.
struct SseEvent {
    enum Kind { Message, Done, Malformed };  // `Done` is "[DONE]". `Malformed` has no JSON object.
    Kind kind = Message;
    QByteArray name = {};  // empty if there is none
    Json data = {};
    bool operator==(const SseEvent &) const = default;
};

/// Decodes server-sent events from chunks of any size.
class SseDecoder {
public:
    QList<SseEvent> take(const QByteArray &piece);
    /// Returns the last event if the stream ended without a blank line. Drops it if it is
    /// incomplete.
    QList<SseEvent> finish();

private:
    void readLine(QByteArray line, QList<SseEvent> &events);
    void close(QList<SseEvent> &events);

    QByteArray line_;
    // the last character was a carriage return: skip a following line feed
    bool afterReturn_ = false;
    QByteArray name_;
    QByteArrayList data_;
};
