#pragma once
#include "core/task.h"

/// Asks for a Google account and gives its identity token, or nothing when the learner thinks better of it.
Task<std::optional<QString>> askGoogleForIdToken(QObject &owner);
