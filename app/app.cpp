#include "app.h"
#include "config/env.h"
#include "core/late_library.h"
#include "data/local/onboarding_seen.h"
#include "data/local/pending_review_store.h"
#include "interface_font.h"
#include "l10n/texts.h"
#include "routes.h"
#include "session.h"

App::App(Surroundings around)
    : around_(std::move(around)),
      preferences(around_.folder),
      http(*around_.transport, *around_.secrets, preferences, around_.server, around_.version, [this] { auth.onExpired(); }),
      pictures(http, around_.server),
      api(http, [this] { return languageCode(texts.currentLocale()); }),
      accounts(api),
      auth(http, api, accounts),
      reports(api, ui),
      cards(engine_, api, ui, reports, voice, [this]() -> AssistantPrefill & { return session->the<AssistantPrefill>(); }),
      router(engine_, *this, routeTable(), AuthGuard([this] { return standing(); })) {
    connect(&auth, &AuthController::changed, this, &App::followLearner, Qt::QueuedConnection);
    auth.farewell = [this] { return sayFarewell(); };
    auth.boot().start();  // before anything is drawn, since the keychain takes its time
    engine_.provide(router);
    engine_.provide(texts);
    engine_.provide(pictures);
    follow<SettingSignal>(settings.language, [this] { texts.setLocale(settings.language.value()); });
    follow<SettingSignal>(settings.themeMode, [this] { kit.appearance.setMode(Appearance::Mode(settings.themeMode.value())); });
    follow<SettingSignal>(settings.keepScreenOn, [this] { wakeLock.need("settings", settings.keepScreenOn.value()); });
    follow(desktop_, [this] { kit.appearance.setSystem({.dark = desktop_.dark(), .reducedMotion = desktop_.reducedMotion(), .textScale = desktop_.textScale()}); });
    connect(&preferences, &Preferences::refused, this, [this](const QString &reason) {
        kit.notices.show(texts.common().nothingStored(), Notices::Warning);
        errorLog.write("What changes is forgotten when Quelta ends, since the disk refuses it: " + reason).start();
    });
    connect(around_.secrets.get(), &SecureStore::unavailable, this, [this](const QString &reason) {
        errorLog.write("The sign-in is forgotten when Quelta ends, since no keychain opens: " + reason).start();
    });
    connect(&router, &Router::opened, this, &App::watch);
    openInterfaceFont();  // while another thread still reads the first page
    router.go(around_.location);
}

App::~App() {
    view_.reset();
    router.closeAll();
}

Standing App::standing() const {
    if (!session) return auth.state().kind == AuthState::Unauthenticated ? Standing::SignedOut : Standing::Unknown;
    if (auth.state().user.consentRequired) return Standing::NeedsConsent;
    const auto developer = Env::devAutoLogin();  // knows the welcome
    const bool welcomed = session->the<OnboardingSeen>().seen() || (developer && developer->email == auth.state().user.email);
    return welcomed ? Standing::Ready : Standing::NeedsWelcome;
}

/// What lies behind the sign-in is loaded when somebody has signed in.
static RouteTable withFeatures(RouteTable routes) {
    functionOf<void(RouteTable &)>("Features", "addFeatureRoutes")(routes);
    return routes;
}

/// A session begins or ends with its learner, and with it all pages that belong to it.
void App::followLearner() {
    const QString userId = auth.userId();
    if (userId == (session ? session->userId : QString())) return router.refresh();
    if (!userId.isEmpty() && !std::exchange(hasFeatures_, true)) router.setRoutes(withFeatures(router.routes()));
    const QString here = router.location();
    router.closeAll();
    session = userId.isEmpty() ? nullptr : std::make_unique<Session>(userId, api, preferences, settings, ui);
    if (session) connect(session.get(), &Session::keeps, this, &App::watch);
    router.go(here);
}

Task<> App::sayFarewell() {
    if (session) co_await session->finish();
    forgetProvisionalRatings(preferences).start();
}

/// Failures go into the log, and what was said of an attempt is over when the next one begins.
void App::watch(QObject *model) {
    const auto *shown = qobject_cast<ViewModel *>(model);
    if (!shown) return;
    connect(shown, &ViewModel::failed, &errorLog, &ErrorLog::record, Qt::UniqueConnection);
    connect(shown, &ViewModel::began, &kit.notices, &Notices::dismiss, Qt::UniqueConnection);
}

template <class Signal>
void App::follow(const Signal &source, std::function<void()> apply) {
    apply();
    connect(&source, &Signal::changed, this, apply);
}

QQuickItem *App::view() {
    if (!view_) view_ = makeItem(engine_, "Shell/MainView", {});
    return view_.get();
}
