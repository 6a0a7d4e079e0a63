#pragma once
#include "devserver/core/database.h"

namespace dev {

/// Fills a new database with the system's words, wordbooks, grammar and idioms.
void addContent(Database &data);

/// The file of that name among those that are built into the server.
std::string builtIn(const char *name);

}
