#pragma once
#include "reply_parts.h"
#include <QTextCursor>
#include <QTextTable>

/// Writes a reply into a document, and only what differs from what is there. So a reply that grows
/// touches its last words alone, and what is selected above them stays.
class ReplyDocument {
public:
    explicit ReplyDocument(QTextDocument &text);
    void show(const QList<ReplyPart> &next);

private:
    bool change(const ReplyPart &before, const ReplyPart &now, int start);
    void append(const ReplyPart &part);
    void leaveRoom(const QList<ReplyPart> &parts);
    void clearFrom(int place);
    QTextCursor atEnd() const;

    QTextDocument &text_;
    QList<ReplyPart> parts_;  // what is there,
    QList<int> starts_;       // and where each begins
    bool spare_ = true;       // the last paragraph is empty: the next part may have it
};
