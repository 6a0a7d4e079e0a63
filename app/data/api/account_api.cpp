// Instantiates the calls declared in account_api.h.
#include "account_api.h"
#include "server_call_codec.h"
#include "moc_account_api.cpp"
