#pragma once
#include "data/api/wordbooks_api.h"

/// Arguments of the page with a shared wordbook.
struct WordbookImportArgs {
    SharedWordbookResponse wordbook;
    bool isSubscribed = false;
};
