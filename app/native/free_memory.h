#pragma once

/// Returns free heap memory to the system. By default the process keeps more than half of it.
void trimHeap();
