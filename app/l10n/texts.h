#pragma once
// All texts at once. Who needs some includes the header of their namespace, such as common_texts.h:
// this one changes with each new text.
#include "text_groups.h"
#include "texts_fwd.h"
