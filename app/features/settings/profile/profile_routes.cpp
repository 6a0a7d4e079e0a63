#include "data/repositories/profile_repository.h"
#include "password_form.h"
#include "profile_form.h"
#include "routes.h"
#include "ui/assistant/assistant_access.h"

RouteTable profileRoutes() {
    return {
        {"/settings/profile", "Settings/Profile/ProfilePage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<ProfileForm>(app.auth,
                    app.session->service<ProfileRepository>(), app.pictures,
                    app.session->service<AssistantAccess>(), app.ui);
            },
            Page::Above},
        {"/settings/password", "Settings/Profile/PasswordPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<PasswordForm>(app.auth, app.accounts, app.ui);
            },
            Page::Above},
    };
}
