#pragma once
#include "reply_parts.h"
#include <QTextCursor>
#include <QTextTable>

/// Displays a reply in a text document with incremental updates. So a streaming reply changes only
/// its end, and a selection above that stays.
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
    QList<ReplyPart> parts_;  // current content
    QList<int> starts_;       // start position of each part
    bool spare_ = true;       // the last paragraph is empty and can be reused
};
