#pragma once
#include "core/task.h"

/// Whether a screen reader is running. Other accessibility clients, such as test tools, don't
/// count.
Task<bool> isScreenReaderRunning(QObject &owner);
