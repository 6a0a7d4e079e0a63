#pragma once
#include "devserver/core/database.h"

namespace dev {

/// Fills a new database with words, sentences, grammar, idioms and the wordbooks of the system and
/// of other learners.
void addContent(Database &data);

/// Adds the wordbooks of the list that belong to an added learner, or to all others.
void addWordbooks(Database &data, const Json &learner);

/// The file of that name among those that are built into the server.
std::string builtIn(const char *name);

}  // namespace dev
