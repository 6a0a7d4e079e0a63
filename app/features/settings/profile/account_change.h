#pragma once
#include "data/auth/auth_controller.h"

/// Waits for a change of the learner's account, and shows it everywhere. It belongs to the sign-in:
/// the page may have been left meanwhile.
template <class T>
Task<> thenSeen(AuthController &auth, Task<T> change) {
    co_await change;
    co_await auth.loadSession();
}
