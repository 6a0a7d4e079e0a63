#pragma once
#include "core/app_engine.h"
#include "texts.h"

REACHED_BY_NAME(Tr, Texts)
