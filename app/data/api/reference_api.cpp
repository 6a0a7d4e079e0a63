// Compiles the calls that reference_api.h declares.
#include "reference_api.h"
#include "server_call_codec.h"
#include "moc_reference_api.cpp"
