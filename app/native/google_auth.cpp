#include "google_auth.h"

Task<std::optional<QString>> askGoogleForIdToken(QObject &) {
    throw std::runtime_error("Signing in with Google is not available on this system");
    co_return std::nullopt;
}
