// Instantiates the calls declared in study_api.h.
#include "study_api.h"
#include "server_call_codec.h"
#include "study_cards.h"
#include "moc_study_api.cpp"
