#pragma once
// All texts. Prefer the header of a namespace, such as common_texts.h: this one changes with each
// new text.
#include "text_groups.h"
#include "texts_fwd.h"
