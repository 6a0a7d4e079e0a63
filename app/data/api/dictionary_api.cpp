// Instantiates the calls declared in dictionary_api.h.
#include "dictionary_api.h"
#include "server_call_codec.h"
#include "moc_dictionary_api.cpp"
