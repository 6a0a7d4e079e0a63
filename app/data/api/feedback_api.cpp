// Compiles the calls that feedback_api.h declares.
#include "feedback_api.h"
#include "server_call_codec.h"
#include "moc_feedback_api.cpp"
