// Instantiates the calls declared in words_api.h.
#include "words_api.h"
#include "server_call_codec.h"
#include "word.h"
#include "moc_words_api.cpp"
