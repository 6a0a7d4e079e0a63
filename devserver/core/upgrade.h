#pragma once
#include "devserver/core/database.h"

namespace dev {

/// Moves the data of another version into today's tables, those of `content`. New columns get their
/// defaults.
void upgrade(Database &data, const std::string &file, Database &content);

}  // namespace dev
