#pragma once
#include "core/task.h"

class AuthController;
struct Ui;

/// Signs out, and warns if the next start may restore the session. Continues without the page.
Task<> signOutOrWarn(AuthController &auth, const Ui &ui);
