#pragma once

/// Gives memory back to the system that nobody uses. By itself a program keeps more than half of
/// it.
void trimHeap();
