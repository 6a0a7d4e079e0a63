// Instantiates the calls declared in ai_api.h.
#include "ai_api.h"
#include "server_call_codec.h"
#include "moc_ai_api.cpp"
