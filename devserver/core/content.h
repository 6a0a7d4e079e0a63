#pragma once
#include "devserver/core/database.h"

namespace dev {

/// Fills a new database with words, examples, grammar, idioms and shared wordbooks.
void addContent(Database &data);

/// Adds the wordbooks of the content list that belong to this learner, or to all others.
void addWordbooks(Database &data, const Json &learner);

/// Reads an embedded file.
std::string builtIn(const char *name);

}  // namespace dev
