#pragma once
#include "devserver/providers/sentence_words.h"

namespace dev {

ModelReply lookUp(const Json &terms);
/// What lookup_word has found for at least that many terms, in the language of the reply, though
/// the learner may have saved meanings in another, and as people write it: 5月, not ５月. Empty if
/// it failed.
std::vector<Json> lookedUp(const Question &question, size_t count);

/// What lookup_word has found for the word, as the sentence has it. If it has only found others,
/// what the dictionary says, or null.
Json foundFor(const Question &question, const SentenceWord &word, const Json &found);

/// Those in kanji that are read so: 蚊 and 課 for か.
std::vector<Json> everydayWords(const Question &question, const std::string &kana);

/// Everyday words that sound like this one and are of its kind: 飴 like 雨, "candy" like "rain".
std::vector<Json> soundingLike(const Question &question, const Json &word);

}  // namespace dev
