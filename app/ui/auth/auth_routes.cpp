#include "app.h"
#include "consent_form.h"
#include "login_form.h"
#include "password_reset_form.h"
#include "routes.h"
#include "signup_form.h"

RouteTable authRoutes() {
    const auto nothing = [](App &, auto &) { return PageModel(); };
    return {
        {"/splash", "Auth/SplashPage", nothing, Page::Above},
        {"/login", "Auth/LoginPage", [](App &app, auto &) -> PageModel {
             return std::make_unique<LoginForm>(app.auth, app.accounts, app.rememberedEmail, app.router, app.kit.notices, app.texts);
         }, Page::Above},
        {"/signup", "Auth/SignupPage", [](App &app, auto &) -> PageModel {
             return std::make_unique<SignupForm>(app.auth, app.accounts, app.router, app.kit.notices, app.texts);
         }, Page::Above},
        {"/verify-email", "Auth/VerifyEmailPage", nothing, Page::Above},
        {"/forgot-password", "Auth/ForgotPasswordPage", [](App &app, auto &) -> PageModel {
             return std::make_unique<PasswordResetForm>(app.accounts, app.kit.notices, app.texts);
         }, Page::Above},
        {"/consent", "Auth/ConsentPage", [](App &app, auto &) -> PageModel {
             return std::make_unique<ConsentForm>(app.auth, app.api, app.kit.notices, app.texts);
         }, Page::Above},
    };
}
