#pragma once
#include "core/json/json.h"
#include <QStringList>

struct AiArchiveSession;

/// A conversation as it travels to the archive: its messages in parts that are never large.
struct PackedConversation {
    QString metadataJson;
    int messageCount = 0;
    QStringList parts;
};
PackedConversation packed(const Json &conversation);

/// Puts a conversation from the archive together again. What does not fit together is a
/// JsonFormatError.
class ConversationAssembler {
public:
    explicit ConversationAssembler(const AiArchiveSession &announced);
    /// Takes the parts in their order.
    void add(const QString &messagesJson);
    Json whole() const;

private:
    void addFragment(const Json &fragment);

    Json conversation_;
    const size_t expected_;
    QString cut_, text_;  // the message whose fragments arrive, and what is there of it
    int fragments_ = 0, next_ = 0;
};
