// Compiles the calls that account_api.h declares.
#include "account_api.h"
#include "server_call_codec.h"
#include "moc_account_api.cpp"
