#pragma once
#include "chat_message.h"

/// A call that can't be carried out as it is. The model reads why.
struct ToolError : std::runtime_error {
    explicit ToolError(const QString &why) : runtime_error(why.toStdString()) {}
};
struct UnresolvedRefError : ToolError {
    explicit UnresolvedRefError(const QString &ref)
        : ToolError("UnresolvedRefError: \"" + ref +
              "\" is not a known id — call search_words or re-check the list above for the real "
              "id.") {}
};

/// What a tool is asked that only reads.
struct ToolQuery {
    Json args;
    QString language;  // of meanings
    // the dictionary entries that the model sees in the answer
    std::shared_ptr<QList<DictionaryEvidence>> evidence =
        std::make_shared<QList<DictionaryEvidence>>();

    /// Empty when it isn't given.
    QString text(const char *name) const;
    bool isSet(const char *flag) const { return args.value(flag, Json()) == true; }
    int limit(int most = 100) const;
    int offset() const;
};

/// Where the next page begins. Null when there is none.
inline Json nextAfter(qsizetype read, qsizetype total) {
    return read < total ? Json(read) : Json();
}

constexpr int ofWord = 40, ofSentence = 120;
/// What learners have written, in one short line.
Json shortly(const QString &text, int most = ofWord);
Json shortly(const std::optional<QString> &text, int most);
