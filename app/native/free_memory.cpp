#include "free_memory.h"
#include <malloc.h>

void trimHeap() { malloc_trim(0); }
