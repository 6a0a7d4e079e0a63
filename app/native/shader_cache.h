#pragma once

/// Allocates the index of the graphics driver's shader cache, before the first window. Mesa maps
/// this sparse file into memory, so that on a disk that is full, the first shader of a dialog would
/// end the program.
void allocateShaderCache();
