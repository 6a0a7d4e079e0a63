#include "sign_out.h"
#include "auth_texts.h"
#include "data/auth/auth_controller.h"
#include "native/secure_store.h"
#include "ui.h"

Task<> signOutOrWarn(AuthController &auth, const Ui &ui) {
    try {
        co_await auth.signOut();
    } catch (const SecureStoreFailure &) { ui.warn(AuthTexts(ui.texts).signOutNotStored()); }
}
