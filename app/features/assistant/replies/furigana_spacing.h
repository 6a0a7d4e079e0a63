#pragma once
#include "reply_parts.h"

/// Sets the words of a paragraph so far apart that their readings stand apart too.
void addFuriganaSpacing(ReplyRuns &runs);
