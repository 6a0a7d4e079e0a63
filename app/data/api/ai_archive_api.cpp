// Instantiates the calls declared in ai_archive_api.h.
#include "ai_archive_api.h"
#include "server_call_codec.h"
#include "moc_ai_archive_api.cpp"
