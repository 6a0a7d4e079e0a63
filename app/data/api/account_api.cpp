#include "account_api.h"
#include "server_call_codec.h"  // compiles the calls of the header
