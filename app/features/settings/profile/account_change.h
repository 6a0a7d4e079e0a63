#pragma once
#include "data/auth/auth_controller.h"

/// Completes a change of the account and reloads the user. Owned by `auth`, since the page may be
/// closed meanwhile.
template <class T>
Task<> reloadUserAfter(AuthController &auth, Task<T> change) {
    co_await change;
    co_await auth.loadSession();
}
