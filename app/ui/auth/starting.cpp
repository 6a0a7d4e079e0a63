#include "starting.h"
#include "data/auth/auth_controller.h"

void Starting::signIn() { auth_.goOnWithoutKeychain(); }

Task<> Starting::watch() {
    do {
        co_await pause(*this, std::chrono::seconds(3));
        change([this](auto &s) { s.keychainSilent = auth_.waitsForKeychain(); });
    } while (state_.keychainSilent);
}
