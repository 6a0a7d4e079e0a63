#include "consent_form.h"
#include "data/repositories/profile_repository.h"
#include "login_form.h"
#include "password_reset_form.h"
#include "routes.h"
#include "signup_form.h"
#include "splash_view_model.h"
#include "ui/assistant/assistant_access.h"

RouteTable authRoutes() {
    return {
        {"/splash", "Auth/SplashPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<SplashViewModel>(app.auth);
            },
            Page::Above},
        {"/login", "Auth/LoginPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<LoginForm>(
                    app.auth, app.accounts, app.rememberedEmail, app.ui);
            },
            Page::Above},
        {"/signup", "Auth/SignupPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<SignupForm>(
                    app.auth, app.accounts, app.rememberedEmail, app.ui);
            },
            Page::Above},
        {"/verify-email", "Auth/VerifyEmailPage", {}, Page::Above},
        {"/forgot-password", "Auth/ForgotPasswordPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<PasswordResetForm>(
                    app.accounts, app.rememberedEmail, app.ui);
            },
            Page::Above},
        {"/consent", "Auth/ConsentPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<ConsentForm>(app.auth,
                    app.session->service<ProfileRepository>(),
                    app.session->service<AssistantAccess>(), app.ui);
            },
            Page::Above},
    };
}
