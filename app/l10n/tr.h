#pragma once
#include "core/app_engine.h"
#include "texts_fwd.h"

REACHED_BY_NAME(Tr, Texts)
