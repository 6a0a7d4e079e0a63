#pragma once
#include "core/app_engine.h"
#include "texts_fwd.h"

REGISTER_QML_SINGLETON(Tr, Texts)
