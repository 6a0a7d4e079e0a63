/*
 * Builds the router's first table: the pages for sign-in and consent and the shell around the
 * tabs, each with a function that makes its view model. The pages before the sign-in take only
 * members of the application, whereas consent and the shell take services of the session, which
 * must exist by then.
 */
#include "routes.h"
#include "data/repositories/profile_repository.h"
#include "ui/assistant/assistant_tab_entry.h"
#include "ui/auth/consent_form.h"
#include "ui/auth/login_form.h"
#include "ui/auth/forgot_password_form.h"
#include "ui/auth/signup_form.h"
#include "ui/auth/splash_view_model.h"
#include "ui/shell/shell.h"

// Serves both /signup and /verify-email. Each call makes a new form, so the two pages share the
// type and not the object.
static PageModel signupForm(App &app, const Location &) {
    return std::make_unique<SignupForm>(app.auth, app.accounts, app.rememberedEmail, app.ui);
}

Router::Table firstRoutes() {
    const RouteTable routes = {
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
        {"/signup", "Auth/SignupPage", signupForm, Page::Above},
        {"/verify-email", "Auth/VerifyEmailPage", signupForm, Page::Above},
        {"/forgot-password", "Auth/ForgotPasswordPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<ForgotPasswordForm>(
                    app.accounts, app.rememberedEmail, app.ui);
            },
            Page::Above},
        {"/consent", "Auth/ConsentPage",
            [](App &app, auto &) -> PageModel {
                // The session creates the repository on first use and keeps it for later callers,
                // while the form is new for each call.
                return std::make_unique<ConsentForm>(
                    app.auth, app.session->service<ProfileRepository>(), app.ui);
            },
            Page::Above},
        {"tabs", "Shell/ShellPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<Shell>(app.router, app.auth,
                    app.session->service<QuizDueCount>(), app.session->service<AssistantTabEntry>(),
                    *app.platform.preferences);
            },
            Page::Above},
    };
    // `shell` and `fallback` repeat the names of routes above, so renaming one of those means
    // changing it here too.
    return {.routes = routes,
        .tabs = {"/words", "/wordbooks", "/assistant", "/quiz", "/settings", "/game-ocr"},
        .shell = "tabs",
        .fallback = "/splash"};
}
