// Compiles the calls that ai_api.h declares.
#include "ai_api.h"
#include "server_call_codec.h"
#include "moc_ai_api.cpp"
