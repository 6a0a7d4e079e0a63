#pragma once
#include "app_engine.h"
#include "router.h"

REGISTER_QML_SINGLETON(Nav, Router)
