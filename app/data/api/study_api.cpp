// Compiles the calls that study_api.h declares.
#include "study_api.h"
#include "server_call_codec.h"
#include "study_cards.h"
#include "moc_study_api.cpp"
