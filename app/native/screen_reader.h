#pragma once
#include "core/task.h"

/// Whether somebody has the screen read aloud. Other programs that look into windows, such as those
/// that test them, don't count.
Task<bool> isScreenRead(QObject &owner);
