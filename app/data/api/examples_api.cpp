// Instantiates the calls declared in examples_api.h.
#include "examples_api.h"
#include "server_call_codec.h"
#include "moc_examples_api.cpp"
