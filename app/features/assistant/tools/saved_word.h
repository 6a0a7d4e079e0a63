#pragma once
#include "data/api/dictionary_api.h"
#include "data/api/word.h"

/// How a dictionary entry and a word may agree.
enum class Spelling { Same, Any };

/// Finds a dictionary entry among the learner's words. In `Any` spelling only if the server says
/// that it is there: 友だち is 友達, and 風呂 お風呂, but 聞く and 聴く are two words.
std::optional<WordResponse> savedWord(const QList<WordResponse> &words, const QString &entryId,
    const QList<JapaneseForm> &forms, Spelling spelling);
