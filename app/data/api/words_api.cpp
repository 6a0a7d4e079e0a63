// Compiles the calls that words_api.h declares.
#include "words_api.h"
#include "server_call_codec.h"
#include "moc_words_api.cpp"
