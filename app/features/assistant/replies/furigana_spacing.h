#pragma once
#include "reply_parts.h"

/// Adds spacing to the words of a paragraph so that their furigana doesn't overlap.
void addFuriganaSpacing(ReplyRuns &runs);
