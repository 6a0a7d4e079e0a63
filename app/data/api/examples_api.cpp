// Compiles the calls that examples_api.h declares.
#include "examples_api.h"
#include "server_call_codec.h"
#include "moc_examples_api.cpp"
