#pragma once
#include "listed_words.h"

/// What may be meant where the text gives a reading that the server's verb doesn't have: 通（かよ）
/// った is from 通う, not 通る. To be looked up for `withVerbsAsRead`.
QStringList verbsWrittenAlike(const SegmentResponse &found, const Furigana &text);

/// Replaces these verbs by those with the given reading, if the dictionary has them.
SegmentResponse withVerbsAsRead(
    SegmentResponse found, const Furigana &text, const EntriesByItem &entries);
