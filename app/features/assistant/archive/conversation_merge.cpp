#include "conversation_merge.h"
#include "core/json/codec.h"
#include "domain/assistant/chat_scope.h"
#include "features/assistant/replies/normalized_markdown.h"
#include "features/assistant/reply_phrases.h"
#include "features/assistant/turn_rows.h"
#include <QHash>
#include <QUuid>

namespace {

/// A question and the messages up to the next one, without markers.
using Turn = QList<ChatMessage>;

QList<Turn> turnsOf(const Json &conversation) {
    QList<Turn> turns;
    for (const Json &message : conversation.at("messages")) {
        const ChatMessage row = chatMessageFromPlainJson(message);
        if (row.role == ChatRole::user) turns.emplaceBack();
        if (!turns.isEmpty() && row.role != ChatRole::system) turns.last() += row;
    }
    return turns;
}

Moment writtenAt(const ChatMessage &row) { return row.createdAt.moment(); }

/// Which quiz card each question is about, so that markers follow their questions. All devices
/// choose the same markers; what they only infer becomes a marker when others are in between.
class QuizWords {
public:
    /// Call it for the copy on this device first.
    void read(const Json &conversation) {
        QString question, word;
        std::optional<ChatMessage> marker;
        for (const Json &message : conversation.at("messages")) {
            const ChatMessage row = chatMessageFromPlainJson(message);
            if (row.role == ChatRole::system) marker = row, word = row.text();
            if (row.role != ChatRole::user) continue;
            question = row.id;
            if (marker) keep(before_, question, *std::exchange(marker, std::nullopt), std::less());
            if (!word.isEmpty() && !words_.contains(question)) words_[question] = word;
        }
        if (marker) keep(after_, question, *marker, std::greater());
    }
    void mark(QList<ChatMessage> &rows, const ChatMessage &question) {
        const auto marker = before_.find(question.id);
        const QString word = marker == before_.end() ? words_.value(question.id) : marker->text();
        if (word.isEmpty() || word == current_) return;
        rows += marker != before_.end()
            ? *marker
            : quizWordMarker(question.createdAt,
                  QUuid::createUuidV5(QUuid(), question.id).toString(QUuid::WithoutBraces),
                  question.sessionId.value_or(""), word);
        current_ = word;
    }
    /// The card that the next question will be about.
    void markEnd(QList<ChatMessage> &rows, const ChatMessage &lastQuestion) const {
        if (const auto marker = after_.find(lastQuestion.id); marker != after_.end())
            rows += *marker;
    }

private:
    using Markers = QHash<QString, ChatMessage>;  // by the ID of a question
    /// The first marker of a question is the original. The last one at the end is the card on
    /// screen.
    static void keep(
        Markers &markers, const QString &question, const ChatMessage &marker, auto precedes) {
        const auto rank = [](const ChatMessage &row) { return std::pair(writtenAt(row), row.id); };
        const auto kept = markers.find(question);
        if (kept == markers.end() || precedes(rank(marker), rank(*kept)))
            markers[question] = marker;
    }
    Markers before_, after_;
    QHash<QString, QString> words_;
    QString current_;
};

QByteArray formOf(const Turn &turn) {
    Json messages = Json::array();
    for (const ChatMessage &row : turn) messages.push_back(chatMessageToPlainJson(row, {}, false));
    return canonicalForm(Json{{"messages", std::move(messages)}});
}

/// Whether proposed changes have been made. Another device that doesn't know that yet gives them up
/// with the next question there.
bool areChangesReported(const Turn &turn) {
    static const auto givenUp = [] {
        QStringList texts;
        for (const char *language : {"ko", "en", "ja"})
            texts << markdownOf(ReplyPhrases{language}.changesCancelled())
                  << markdownOf(ReplyPhrases{language}.changesGivenUp());
        return texts;
    }();
    return isDecided(turn, turn[0].id) && std::ranges::none_of(turn, [](const ChatMessage &row) {
        return givenUp.contains(row.text());
    });
}

/// Prefers a copy of a turn with a complete reply, then with applied changes, then the later one,
/// then the longer one, then a deterministic choice that is the same on all devices.
bool isReplacedBy(const Turn &kept, const Turn &offered) {
    if (kept == offered) return false;
    const auto standing = [](const Turn &turn) {
        const bool answered = std::ranges::any_of(turn, [](const ChatMessage &row) {
            return row.role == ChatRole::assistant && row.status == ChatMessageStatus::complete;
        });
        qsizetype length = 0;
        for (const ChatMessage &row : turn) length += row.text().size();
        return std::tuple(answered, hasConfirmedProposals(turn), areChangesReported(turn),
            std::ranges::max(turn, {}, writtenAt).createdAt.moment(), length);
    };
    const auto before = standing(kept), now = standing(offered);
    return before == now ? formOf(kept) < formOf(offered) : before < now;
}

/// The turns of both copies, in order.
QList<Turn> mergedTurns(const QList<Turn> &here, const QList<Turn> &there) {
    std::map<QString, Turn> turns;  // by question ID
    for (const Turn &turn : here) turns[turn[0].id] = turn;
    for (const Turn &turn : there) {
        const auto [kept, isNew] = turns.try_emplace(turn[0].id, turn);
        if (!isNew && isReplacedBy(kept->second, turn)) kept->second = turn;
    }
    QList<Turn> inOrder;
    for (const auto &[id, turn] : turns) inOrder += turn;
    std::ranges::sort(
        inOrder, {}, [](const Turn &turn) { return std::pair(writtenAt(turn[0]), turn[0].id); });
    return inOrder;
}

/// Precedence of titles: chosen by the learner before generated ones, then later before earlier
/// ones.
auto titlePrecedence(const Json &conversation) {
    const Json origin = conversation.value("titleOrigin", Json());
    const int rank = origin == "manual" ? 3
        : origin == "automatic"         ? 2
        : origin == "initial"           ? 0
                                        : 1;
    const Json &time = entryOf(conversation, "titleUpdatedAt");
    return std::tuple(rank,
        decodeTime(time.is_string() ? time : entryOf(conversation, "updatedAt")).moment(),
        decodeText(entryOf(conversation, "title")));
}

bool hasDetails(const ChatMessage &row) {
    const auto isAttachment = [](const ChatContentBlock &block) {
        return std::holds_alternative<ImageBlock>(block) ||
            std::holds_alternative<FileBlock>(block);
    };
    return row.webSearch || !row.webSources.isEmpty() || !row.dictionaryEvidence.isEmpty() ||
        std::ranges::any_of(row.content, isAttachment);
}

/// Removes differences between devices in labels and local files.
void unifyAttachment(Json &block) {
    static const AttachmentLabels english = attachmentLabelsIn(AppLocale::en);
    if (const Json &text = entryOf(block, "text"); text.is_string())
        block["text"] = encode(withTranslatedLabel(decodeText(text), english));
}

}  // namespace

Json checkedConversation(Json conversation) {
    const auto is = [&](const char *key, auto fits) {
        return entryOf(conversation, key).is_string() &&
            fits(decodeText(entryOf(conversation, key)));
    };
    const bool valid =
        is("sessionKey", [](const QString &key) { return !key.isEmpty() && key.size() <= 128; }) &&
        is("title", [](const QString &) { return true; }) &&
        is("responseLanguage", [](const QString &language) {
            return QStringList{"ko", "en", "ja"}.contains(language);
        });
    if (!valid || !enumFromName<ChatScopeKind>(entryOf(conversation, "scope")))
        throw JsonFormatError("Invalid conversation");
    decodeTime(entryOf(conversation, "updatedAt"));
    Json messages = Json::array();
    for (Json message : itemsOf(entryOf(conversation, "messages"))) {
        if (message.is_object()) message.erase("dictionaryEvidence");
        messages.push_back(chatMessageToPlainJson(
            chatMessageFromPlainJson(message), attachmentLabelsIn(AppLocale::en)));
    }
    conversation["messages"] = std::move(messages);
    return conversation;
}

Json mergedConversation(const Json &here, const Json &there, const AttachmentLabels &labels) {
    const QList<Turn> local = turnsOf(here), turns = mergedTurns(local, turnsOf(there));
    QHash<QString, ChatMessage> detailed;  // with what only this device has
    for (const Turn &turn : local)
        for (const ChatMessage &row : turn)
            if (hasDetails(row)) detailed[row.id] = row;

    QuizWords quizWords;
    quizWords.read(here);
    quizWords.read(there);
    QList<ChatMessage> rows;
    for (const Turn &turn : turns) {
        quizWords.mark(rows, turn[0]);
        for (const ChatMessage &row : turn) {
            const auto known = detailed.find(row.id);
            rows += known != detailed.end() && formOf({*known}) == formOf({row}) ? *known : row;
        }
    }
    if (!turns.isEmpty()) quizWords.markEnd(rows, turns.last()[0]);

    const bool changedThere =
        decodeTime(there.at("updatedAt")).moment() > decodeTime(here.at("updatedAt")).moment();
    Json merged = changedThere ? there : here;
    const Json &titled = titlePrecedence(there) > titlePrecedence(here) ? there : here;
    for (const char *key : {"title", "titleOrigin", "titleGenerationAttempted", "titleUpdatedAt"})
        if (titled.contains(key)) merged[key] = titled[key];
    const Json &language = entryOf(here, "responseLanguage");
    merged["responseLanguage"] = language.is_null() ? entryOf(there, "responseLanguage") : language;
    merged["messages"] = storedMessages(rows, labels);
    return merged;
}

QByteArray canonicalForm(Json conversation) {
    for (const char *own : {"responseLanguage", "titleGenerationAttempted"})
        conversation.erase(own);
    Json backup{{"sessions", Json::array({std::move(conversation)})}};
    sanitizeChatBackup(backup, attachmentLabelsIn(AppLocale::en));
    for (Json &message : backup["sessions"][0]["messages"])
        for (Json &block : message["content"]) unifyAttachment(block);
    return jsonBytes(Json(nlohmann::json(backup)));  // converted for sorted keys
}
