#include "app.h"
#include "common_texts.h"
#include "config/env.h"
#include "config/settings.h"
#include "core/app_engine.h"
#include "core/lazy_library.h"
#include "core/router.h"
#include "data/auth/google_auth.h"
#include "data/auth/session_http_client.h"
#include "data/http/http_stack.h"
#include "data/local/error_log.h"
#include "data/local/onboarding_seen.h"
#include "data/local/pending_review_store.h"
#include "data/local/remembered_email.h"
#include "data/repositories/auth_repository.h"
#include "interface_font.h"
#include "kit.h"
#include "avatar_cache.h"
#include "native/push_token_service.h"
#include "native/stt_service.h"
#include "native/system_appearance.h"
#include "native/wake_lock.h"
#include "routes.h"
#include "routing/auth_guard.h"
#include "session.h"
#include "settings_texts.h"
#include "speech/packs/voice_packs.h"
#include "speech/routing_read_aloud_player.h"
#include "ui.h"
#include "ui/cards/cards.h"
#include "ui/reports/report_sheets.h"
#include <QDesktopServices>

/// All that the application is made of, in the order in which it begins.
struct App::Private : QObject {
    explicit Private(App &app);
    ~Private() override;
    void begin();

    const Platform &platform;
    AppEngine engine;
    const std::unique_ptr<QQmlComponent> first[3] = {readAhead(engine, "Auth/SplashPage"),
        readAhead(engine, "Shell/MainView"), readAhead(engine, "Auth/LoginPage")};
    HttpStack http;  // early, since a kept session brings libcurl along
    ErrorLog errorLog{*platform.preferences};
    Settings settings{*platform.preferences};
    Texts texts;
    Kit kit{engine};
    const Ui ui{router, kit.notices, texts};
    AvatarCache pictures;
    QueltaApiClient api;
    AuthRepository accounts;
    AuthController auth;
    GoogleAuth google;
    WakeLock wakeLock;
    VoicePacks voicePacks{platform, settings.voices};
    DesktopWavSink sound;
    RoutingReadAloudPlayer voice{sound, settings.voices, voicePacks};
    UnsupportedSttService speechInput;
    UnavailablePushTokenService reminders;
    RememberedEmail rememberedEmail{*platform.preferences};
    std::unique_ptr<Session> session;
    // ended by itself. It is kept, and its pages put aside, until it is known who comes
    std::unique_ptr<Session> suspendedSession;
    ReportSheets reports;
    Cards cards;
    Router router;  // last, so that the pages end first

    SystemAppearance desktop;
    bool hasFeatures = false;
    std::unique_ptr<QQuickItem> view;

private:
    Standing standing() const;
    void updateSession();
    void discardSuspendedSession();
    void watch(QObject *model);
    Task<> finishSession();
    template <class Signal> void follow(const Signal &source, std::function<void()> apply);
};

App::Private::Private(App &app)
    : platform(app.platform),
      http(*platform.web, *platform.secrets, *platform.preferences, platform.server,
          platform.version, [this] { auth.onExpired(); }),
      pictures(http, platform.server),
      api(http, [this] { return languageCode(texts.currentLocale()); }),
      accounts(api),
      auth(http, api, accounts),
      google(
          *platform.web, {.client = Env::googleClient(), .openBrowser = QDesktopServices::openUrl}),
      reports(api, ui),
      cards(engine, session, api, reports, voice, ui),
      router(engine, app, routeTable(), AuthGuard([this] { return standing(); })) {}

void App::Private::begin() {
    connect(&auth, &AuthController::changed, this, &Private::updateSession, Qt::QueuedConnection);
    auth.askGoogle = [this] { return google.signIn(); };
    auth.farewell = [this] { return finishSession(); };
    connect(platform.secrets.get(), &SecureStore::unavailable, this, [this](const QString &reason) {
        auth.missesKeychain = true;
        errorLog
            .write("The sign-in is forgotten when Quelta ends, unless the keychain opens before: " +
                reason)
            .start();
    });
    auth.boot().start();  // before anything is drawn, since the keychain takes its time
    engine.provide(router);
    engine.provide(texts);
    engine.provide(pictures);
    engine.provide(settings);
    follow<AnySetting>(settings.language, [this] { texts.setLocale(settings.language.value()); });
    follow<AnySetting>(settings.themeMode,
        [this] { kit.appearance.setMode(Appearance::Mode(settings.themeMode.value())); });
    follow<AnySetting>(settings.keepScreenOn,
        [this] { wakeLock.need("settings", settings.keepScreenOn.value()); });
    kit.follow(desktop);
    connect(platform.preferences.get(), &Preferences::refused, this, [this](const QString &reason) {
        kit.notices.show(texts.common().nothingStored(), Notices::Warning);
        errorLog
            .write(
                "What changes is forgotten when Quelta ends, since the disk refuses it: " + reason)
            .start();
    });
    for (const VoicePack *pack : {&voicePacks.characters, &voicePacks.korean}) {
        connect(pack, &VoicePack::refused, this,
            [this] { ui.warn(texts.settings().voiceNotStored()); });
        follow(*pack, [this, pack] {
            wakeLock.need(pack == &voicePacks.korean ? "korean voice" : "character voices",
                pack->status() == VoicePackStatus::downloading);
        });
    }
    connect(&voice, &RoutingReadAloudPlayer::fellBack, this,
        [this] { ui.warn(texts.settings().voiceFellBack()); });
    connect(&router, &Router::opened, this, &Private::watch);
    openInterfaceFont();  // while another thread still reads the first page
    router.go(platform.location);
}

App::Private::~Private() {
    view.reset();
    discardSuspendedSession();
    router.closeAll();
}

Standing App::Private::standing() const {
    if (!session)
        return auth.state().kind == AuthState::Unauthenticated ? Standing::SignedOut
                                                               : Standing::Unknown;
    if (auth.state().user.consentRequired) return Standing::NeedsConsent;
    const auto developer = Env::devAutoLogin();  // knows the welcome
    const bool welcomed = session->service<OnboardingSeen>().seen() ||
        (developer && developer->email == auth.state().user.email);
    return welcomed ? Standing::Ready : Standing::NeedsWelcome;
}

/// What lies behind the sign-in is loaded when somebody has signed in.
static RouteTable withFeatures(RouteTable routes) {
    resolveFunction<void(RouteTable &)>("Features", "addFeatureRoutes")(routes);
    return routes;
}

/// A session begins or ends with its learner, and with it all pages that belong to it. After one
/// that ended by itself the learner finds everything as it was.
void App::Private::updateSession() {
    const QString userId = auth.userId();
    if (userId == (session ? session->userId : QString())) return router.refresh();
    if (!userId.isEmpty() && !std::exchange(hasFeatures, true))
        router.setRoutes(withFeatures(router.routes()));
    const QString here = router.location();
    voice.stop();
    if (auth.state().expired) {
        emit session->suspended();
        suspendedSession = std::move(session);
        router.stashPages();
        return router.go(here);
    }
    router.closeAll();
    if (suspendedSession && suspendedSession->userId == userId) {
        session = std::move(suspendedSession);
        router.restorePages();
        return router.refresh();
    }
    discardSuspendedSession();
    session = userId.isEmpty()
        ? nullptr
        : std::make_unique<Session>(
              userId, platform, std::make_shared<SessionHttpClient>(http, auth), api, settings, ui);
    if (session) {
        connect(session.get(), &Session::viewModelCreated, this, &Private::watch);
        resolveFunction<void(Session &)>("Features", "beginFeatures")(*session);
    }
    router.go(here);
}

void App::Private::discardSuspendedSession() {
    router.discardStash();
    suspendedSession.reset();
}

Task<> App::Private::finishSession() {
    discardSuspendedSession();
    if (session) co_await session->finish();
    forgetProvisionalRatings(*platform.preferences).start();
}

/// Failures go into the log, and what was said of an attempt is over when the next one begins.
void App::Private::watch(QObject *model) {
    const auto *shown = qobject_cast<ViewModel *>(model);
    if (!shown ||
        !connect(shown, &ViewModel::failed, &errorLog, &ErrorLog::record, Qt::UniqueConnection))
        return;
    connect(shown, &ViewModel::actionStarted, &kit.notices, &Notices::dismiss);
    const QMetaObject &kind = *shown->metaObject();
    for (int i = 0; i < kind.propertyCount(); ++i)  // its parts, too
        if (kind.property(i).isConstant()) watch(kind.property(i).read(shown).value<QObject *>());
}

template <class Signal>
void App::Private::follow(const Signal &source, std::function<void()> apply) {
    apply();
    connect(&source, &Signal::changed, this, apply);
}

App::App(Platform platform)
    : platform(std::move(platform)),
      d(std::make_unique<Private>(*this)),
      errorLog(d->errorLog),
      settings(d->settings),
      texts(d->texts),
      kit(d->kit),
      ui(d->ui),
      pictures(d->pictures),
      api(d->api),
      accounts(d->accounts),
      auth(d->auth),
      voicePacks(d->voicePacks),
      voice(d->voice),
      speechInput(d->speechInput),
      reminders(d->reminders),
      rememberedEmail(d->rememberedEmail),
      reports(d->reports),
      cards(d->cards),
      router(d->router),
      session(d->session) {
    d->begin();
}

App::~App() = default;

QQuickItem *App::view() {
    if (!d->view) d->view = makeItem(d->engine, "Shell/MainView", {});
    return d->view.get();
}
