#include "free_memory.h"
#include <malloc.h>

void returnFreeMemory() { malloc_trim(0); }
