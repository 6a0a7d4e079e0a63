// Instantiates the calls declared in game_dictionary_api.h.
#include "game_dictionary_api.h"
#include "server_call_codec.h"
#include "moc_game_dictionary_api.cpp"
