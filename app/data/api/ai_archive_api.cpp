// Compiles the calls that ai_archive_api.h declares.
#include "ai_archive_api.h"
#include "server_call_codec.h"
#include "moc_ai_archive_api.cpp"
