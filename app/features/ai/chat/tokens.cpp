#include "tokens.h"

/// Counts four ASCII letters, digits or spaces as a token, and each other character as one.
qint64 estimateTokens(std::string_view text) {
    qint64 plain = 0, others = 0;
    for (const unsigned char byte : text) {
        if ((byte >= '0' && byte <= '9') || (byte >= 'A' && byte <= 'Z') ||
            (byte >= 'a' && byte <= 'z') || byte == ' ' || (byte >= '\t' && byte <= '\r'))
            ++plain;
        else others += (byte & 0xC0) != 0x80;  // counts UTF-8 sequences by their first byte
    }
    return (plain + 3) / 4 + others;
}

qint64 tokensOfAttachments(const ChatMessage &row, qint64 image, qint64 page) {
    qint64 tokens = 0;
    for (const ChatContentBlock &block : row.content) {
        if (std::holds_alternative<ImageBlock>(block)) tokens += image;
        if (const auto *file = std::get_if<FileBlock>(&block))
            tokens += file->isPdf() ? page * file->pageCount.value_or(usualPages) : file->sizeBytes;
    }
    return tokens;
}

QList<ChatMessage> trimHistoryToBudget(const QList<ChatMessage> &rows, qint64 budget,
    const std::function<qint64(const ChatMessage &)> &cost) {
    qsizetype kept = rows.size();
    qint64 spent = 0;
    for (qsizetype at = rows.size() - 1; at >= 0; --at) {
        spent += cost(rows[at]);
        if (spent > std::max<qint64>(budget, 0)) break;
        if (at == 0 || rows[at].role == ChatRole::user) kept = at;
    }
    return rows.sliced(kept);
}
