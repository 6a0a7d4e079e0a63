// Compiles the calls that game_dictionary_api.h declares.
#include "game_dictionary_api.h"
#include "server_call_codec.h"
#include "moc_game_dictionary_api.cpp"
