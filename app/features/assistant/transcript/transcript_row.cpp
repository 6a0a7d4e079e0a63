#include "transcript_row.h"
#include "features/assistant/conversations/chat_session_store.h"
#include "features/assistant/replies/incomplete_markdown.h"
#include "features/assistant/turn_rows.h"
#include <QRegularExpression>

/// Returns nothing for tool results.
static std::optional<SentAttachment> sentAttachment(
    const ChatContentBlock &block, const QString &sessionKey, const ChatSessionStore &store) {
    SentAttachment sent;
    if (const auto *image = std::get_if<ImageBlock>(&block)) {
        sent.id = image->id;
        sent.mimeType = image->mimeType.value_or("");
        sent.source = store.urlOf(sessionKey, image->id).toString();
    } else if (const auto *file = std::get_if<FileBlock>(&block)) {
        sent.id = file->id;
        sent.name = file->name.value_or("");
        sent.mimeType = file->mimeType.value_or("");
    } else return {};
    return sent;
}

static QString textOf(ChatMessage message, const ChatSessionStore &store) {
    if (message.role == ChatRole::user)
        for (ChatContentBlock &block : message.content)
            if (auto *written = std::get_if<TextBlock>(&block))
                written->text = withTranslatedLabel(written->text, store.labels());
    return message.text();
}

/// Without the labels that have replaced its attachments.
static QString wordsOf(ChatMessage question) {
    question.content.removeIf(isAttachmentLabel);
    return question.text();
}

static TranscriptRow lastRowOf(const ChatMessage &message, const ChatSessionStore &store) {
    TranscriptRow row;
    row.id = row.message = message.id;
    row.kind = message.role == ChatRole::user ? TranscriptRowKind::Question
        : message.role == ChatRole::system    ? TranscriptRowKind::WordMarker
                                              : TranscriptRowKind::Reply;
    row.whole = textOf(message, store);
    row.status = int(message.status);
    row.errorCode = message.errorCode.value_or("");
    row.engine = message.engine ? wireName(*message.engine) : QString();
    row.model = message.model.value_or("");
    row.webSearch = message.webSearch;
    row.webSources = message.webSources;
    row.dictionaryEvidence = message.dictionaryEvidence;
    for (const ChatContentBlock &block : message.content)
        if (const auto sent = sentAttachment(block, message.sessionId.value_or(""), store))
            row.attachments += *sent;
    return row;
}

/// Where to split a long text: between two paragraphs, if possible. Indented ones belong to the one
/// above, as in a list.
static qsizetype endOfRow(QStringView text) {
    constexpr qsizetype usual = 8000, most = 2 * usual;
    if (text.size() <= usual) return text.size();
    static const QRegularExpression gap("\\n\\n(?=\\S)");
    if (const auto end = text.first(usual + 1).lastIndexOf(gap); end > 0) return end + 2;
    if (const auto end = text.first(std::min(text.size(), most)).indexOf(gap); end > 0)
        return end + 2;
    const QStringView row = text.first(usual);
    if (const auto end = row.lastIndexOf(u'\n'); end > 0) return end + 1;
    return usual - row.back().isHighSurrogate();
}

/// Long tables end earlier, since each addition lays out all of a table. `inTable` tells whether
/// the text begins in one.
static qsizetype endOfTableRow(QStringView text, bool inTable) {
    constexpr qsizetype most = 3000;
    for (qsizetype from = 0, end = 0; from < text.size(); from = end + 2, inTable = false) {
        end = text.indexOf(u"\n\n", from);
        if (end < 0) end = text.size();
        if (end - from <= most) continue;
        const QStringView part = text.sliced(from, most);
        const qsizetype lines = part.lastIndexOf(u'\n') + 1;
        if (lines && (inTable || !headOfTable(part.toString()).isEmpty())) return from + lines;
    }
    return text.size();
}

/// The sources of the row that has the characters from `from` up to `end`, after `before` others.
/// Those that other rows cite only keep their number.
static QList<WebSource> sourcesOf(
    const TranscriptRow &whole, qsizetype from, qsizetype end, qsizetype before) {
    QList<WebSource> sources = whole.webSources;
    for (WebSource &source : sources) {
        const auto place =
            std::min<qsizetype>(source.end.value_or(INT_MAX), whole.whole.size() - 1);
        source.end = from <= place && place < end ? int(place - from + before) : -1;
    }
    return sources;
}

QList<TranscriptRow> rowsOf(const ChatMessage &message, const ChatSessionStore &store) {
    TranscriptRow last = lastRowOf(message, store), piece;
    // the first piece has the ID of a short message, so that a growing reply keeps its rows
    piece.id = piece.message = last.message;
    piece.kind = last.kind;
    piece.engine = last.engine;
    piece.webSources = last.webSources;  // also without any text
    QList<TranscriptRow> rows;
    QString head;  // repeats what the row before has left open: a code block or a table
    for (qsizetype from = 0, end = 0; from < last.whole.size(); from = end) {
        const QStringView rest = QStringView(last.whole).sliced(from);
        end = from + endOfRow(rest);
        if (last.kind == TranscriptRowKind::Reply)
            end = from + endOfTableRow(rest.first(end - from), head.contains('|'));
        piece.text = head + last.whole.sliced(from, end - from);
        piece.webSources = sourcesOf(last, from, end, head.size());
        if (end == last.whole.size()) break;
        rows += piece;
        piece.id = last.message + '#' + QString::number(rows.size());
        if (last.kind != TranscriptRowKind::Reply) continue;
        head = headOfTable(piece.text);
        if (const QString fence = openFence(piece.text); !fence.isEmpty()) {
            head = fence + '\n';
            rows.last().text += head;
        }
    }
    last.id = piece.id;
    last.text = piece.text;
    last.webSources = piece.webSources;
    return rows << last;
}

QList<TranscriptRow> transcriptOf(
    const QList<ChatMessage> &messages, const ChatSessionStore &store) {
    QList<TranscriptRow> rows;
    QString question;
    bool proposed = false;
    for (const ChatMessage &message : dropStackedQuizWordMarkers(messages)) {
        if (message.role == ChatRole::user) question = wordsOf(message);
        if (message.role == ChatRole::tool) proposed |= isProposal(message);
        if (message.role == ChatRole::tool || !isVisibleAssistantMessage(message)) continue;
        rows += rowsOf(message, store);
        rows.last().proposed = std::exchange(proposed, false);
        if (message.role != ChatRole::system) rows.last().question = question;
    }
    return rows;
}
