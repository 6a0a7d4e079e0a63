#pragma once
#include "text_groups.h"
#include "texts_fwd.h"
