#pragma once
#include "word_search.h"

class QueltaApiClient;
class WordRepository;

/// Whether the server searches for this text. A single letter is in most words: lists filter their
/// own pages for it, so that the first results are visible at once.
bool isSearchedByServer(const QString &query);

/// The learner's words for such a text, best first.
Task<QList<WordResponse>> findWords(WordRepository &words, QueltaApiClient &api, QString query);
