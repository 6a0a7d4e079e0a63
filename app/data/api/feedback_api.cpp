// Instantiates the calls declared in feedback_api.h.
#include "feedback_api.h"
#include "server_call_codec.h"
#include "moc_feedback_api.cpp"
