#pragma once
#include "app_engine.h"
#include "router.h"

REACHED_BY_NAME(Nav, Router)
