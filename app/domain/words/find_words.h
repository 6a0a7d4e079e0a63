#pragma once
#include "data/repositories/word_repository.h"
#include "word_search.h"

class QueltaApiClient;

/// Whether the server searches for this text. A single letter is in most words: lists filter their
/// own pages for it, so that the first results are visible at once.
bool isSearchedByServer(const QString &query);

/// The learner's words for such a text, best first, and then in this order.
Task<QList<WordResponse>> findWords(WordRepository &words, QueltaApiClient &api, QString query,
    WordSort::Value sort = WordSort::Newest);
