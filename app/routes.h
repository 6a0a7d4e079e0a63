#pragma once
#include "core/router.h"

using Routes = std::vector<Route>;
inline Routes operator+(Routes a, Routes b) { a.insert(a.end(), b.begin(), b.end()); return a; }

Routes authRoutes();
