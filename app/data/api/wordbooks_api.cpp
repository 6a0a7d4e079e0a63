// Instantiates the calls declared in wordbooks_api.h.
#include "wordbooks_api.h"
#include "server_call_codec.h"
#include "word.h"
#include "moc_wordbooks_api.cpp"
