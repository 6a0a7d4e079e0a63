// Compiles the calls that dictionary_api.h declares.
#include "dictionary_api.h"
#include "server_call_codec.h"
#include "moc_dictionary_api.cpp"
