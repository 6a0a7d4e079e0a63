#include "data/repositories/profile_repository.h"
#include "password_form.h"
#include "profile_form.h"
#include "routes.h"

RouteTable profileRoutes() {
    return {
        {"/settings/profile", "Settings/Profile/ProfilePage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<ProfileForm>(
                    app.auth, app.session->service<ProfileRepository>(), app.pictures, app.ui);
            },
            Page::Above},
        {"/settings/password", "Settings/Profile/PasswordPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<PasswordForm>(
                    app.auth, app.accounts, app.session->service<UnconfirmedPassword>(), app.ui);
            },
            Page::Above},
    };
}
