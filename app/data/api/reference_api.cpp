// Instantiates the calls declared in reference_api.h.
#include "reference_api.h"
#include "server_call_codec.h"
#include "moc_reference_api.cpp"
