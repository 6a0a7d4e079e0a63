#pragma once
#include "features/ai/chat/chat_message.h"

/// Invalid arguments. The model gets the message.
struct ToolError : std::runtime_error {
    explicit ToolError(const QString &why) : runtime_error(why.toStdString()) {}
};
struct UnresolvedRefError : ToolError {
    explicit UnresolvedRefError(const QString &ref)
        : ToolError("UnresolvedRefError: \"" + ref +
              "\" is not a known id — call search_words or re-check the list above for the real "
              "id.") {}
};

/// The arguments of a read-only tool.
struct ToolQuery {
    Json args;
    QString language;  // language of meanings
    // collects the dictionary entries in the result
    std::shared_ptr<QList<DictionaryEvidence>> evidence =
        std::make_shared<QList<DictionaryEvidence>>();

    /// Empty if missing.
    QString text(const char *name) const;
    bool isSet(const char *flag) const { return args.value(flag, Json()) == true; }
    int limit(int most = 100) const;
    int offset() const;
};

/// The offset of the next page, or null.
inline Json nextAfter(qsizetype read, qsizetype total) {
    return read < total ? Json(read) : Json();
}

constexpr int ofWord = 40, ofSentence = 120;
/// User data, shortened to one line.
Json promptText(const QString &text, int most = ofWord);
Json promptText(const std::optional<QString> &text, int most);
