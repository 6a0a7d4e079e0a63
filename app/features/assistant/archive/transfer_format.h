#pragma once
#include "core/json/json.h"
#include <QStringList>

struct AiArchiveSession;

/// A conversation in the archive's format, with its messages split into parts of limited size.
struct PackedConversation {
    QString metadataJson;
    int messageCount = 0;
    QStringList parts;
};
PackedConversation packed(const Json &conversation);

/// Reassembles a conversation from the archive. Throws a `JsonFormatError` for inconsistent data.
class ConversationAssembler {
public:
    explicit ConversationAssembler(const AiArchiveSession &announced);
    /// Must be called in the order of the parts.
    void add(const QString &messagesJson);
    Json conversation() const;

private:
    void addFragment(const Json &fragment);

    Json conversation_;
    const size_t expected_;
    QString cut_, text_;  // ID and partial text of a message that is split into fragments
    int fragments_ = 0, next_ = 0;
};
