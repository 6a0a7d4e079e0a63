#pragma once
#include "devserver/dev_server.h"

/// Lets all words count as studied, so that rows of `progress`, `mastered` and `reviews` can have
/// their terms as `studyId`.
inline void studyAllWords(DevServer &server) {
    server.rows("insert or ignore into studies select userId, id, termId, termId from words");
}
