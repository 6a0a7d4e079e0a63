#include "app.h"
#include "common_texts.h"
#include "config/env.h"
#include "config/settings.h"
#include "core/app_engine.h"
#include "core/late_library.h"
#include "core/router.h"
#include "data/auth/google_auth.h"
#include "data/auth/learner_http.h"
#include "data/http/http_stack.h"
#include "data/local/error_log.h"
#include "data/local/onboarding_seen.h"
#include "data/local/pending_review_store.h"
#include "data/local/remembered_email.h"
#include "data/repositories/auth_repository.h"
#include "interface_font.h"
#include "kit.h"
#include "learner_pictures.h"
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
struct App::Whole : QObject {
    explicit Whole(App &app);
    ~Whole() override;
    void begin();

    const Surroundings &around;
    AppEngine engine;
    const std::unique_ptr<QQmlComponent> first[3] = {readAhead(engine, "Auth/SplashPage"),
        readAhead(engine, "Shell/MainView"), readAhead(engine, "Auth/LoginPage")};
    HttpStack http;  // early, since a kept session brings libcurl along
    ErrorLog errorLog{*around.preferences};
    Settings settings{*around.preferences};
    Texts texts;
    Kit kit{engine};
    const Ui ui{router, kit.notices, texts};
    LearnerPictures pictures;
    QueltaApiClient api;
    AuthRepository accounts;
    AuthController auth;
    GoogleAuth google;
    WakeLock wakeLock;
    VoicePacks voicePacks{around, settings.voices};
    DesktopWavSink sound;
    RoutingReadAloudPlayer voice{sound, settings.voices, voicePacks};
    UnsupportedSttService speechInput;
    UnavailablePushTokenService reminders;
    RememberedEmail rememberedEmail{*around.preferences};
    std::unique_ptr<Session> session;
    // ended by itself. It is kept, and its pages put aside, until it is known who comes
    std::unique_ptr<Session> resting;
    ReportSheets reports;
    Cards cards;
    Router router;  // last, so that the pages end first

    SystemAppearance desktop;
    bool hasFeatures = false;
    std::unique_ptr<QQuickItem> view;

private:
    Standing standing() const;
    void followLearner();
    void endRest();
    void watch(QObject *model);
    Task<> sayFarewell();
    template <class Signal> void follow(const Signal &source, std::function<void()> apply);
};

App::Whole::Whole(App &app)
    : around(app.around),
      http(*around.web, *around.secrets, *around.preferences, around.server, around.version,
          [this] { auth.onExpired(); }),
      pictures(http, around.server),
      api(http, [this] { return languageCode(texts.currentLocale()); }),
      accounts(api),
      auth(http, api, accounts),
      google(
          *around.web, {.client = Env::googleClient(), .openBrowser = QDesktopServices::openUrl}),
      reports(api, ui),
      cards(engine, session, api, reports, voice, ui),
      router(engine, app, routeTable(), AuthGuard([this] { return standing(); })) {}

void App::Whole::begin() {
    connect(&auth, &AuthController::changed, this, &Whole::followLearner, Qt::QueuedConnection);
    auth.askGoogle = [this] { return google.signIn(); };
    auth.farewell = [this] { return sayFarewell(); };
    connect(around.secrets.get(), &SecureStore::unavailable, this, [this](const QString &reason) {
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
    connect(around.preferences.get(), &Preferences::refused, this, [this](const QString &reason) {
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
    connect(&router, &Router::opened, this, &Whole::watch);
    openInterfaceFont();  // while another thread still reads the first page
    router.go(around.location);
}

App::Whole::~Whole() {
    view.reset();
    endRest();
    router.closeAll();
}

Standing App::Whole::standing() const {
    if (!session)
        return auth.state().kind == AuthState::Unauthenticated ? Standing::SignedOut
                                                               : Standing::Unknown;
    if (auth.state().user.consentRequired) return Standing::NeedsConsent;
    const auto developer = Env::devAutoLogin();  // knows the welcome
    const bool welcomed = session->the<OnboardingSeen>().seen() ||
        (developer && developer->email == auth.state().user.email);
    return welcomed ? Standing::Ready : Standing::NeedsWelcome;
}

/// What lies behind the sign-in is loaded when somebody has signed in.
static RouteTable withFeatures(RouteTable routes) {
    functionOf<void(RouteTable &)>("Features", "addFeatureRoutes")(routes);
    return routes;
}

/// A session begins or ends with its learner, and with it all pages that belong to it. After one
/// that ended by itself the learner finds everything as it was.
void App::Whole::followLearner() {
    const QString userId = auth.userId();
    if (userId == (session ? session->userId : QString())) return router.refresh();
    if (!userId.isEmpty() && !std::exchange(hasFeatures, true))
        router.setRoutes(withFeatures(router.routes()));
    const QString here = router.location();
    voice.stop();
    if (auth.state().expired) {
        emit session->rests();
        resting = std::move(session);
        router.putAside();
        return router.go(here);
    }
    router.closeAll();
    if (resting && resting->userId == userId) {
        session = std::move(resting);
        router.bringBack();
        return router.refresh();
    }
    endRest();
    session = userId.isEmpty() ? nullptr
                               : std::make_unique<Session>(userId, around,
                                     std::make_shared<LearnerHttp>(http, auth), api, settings, ui);
    if (session) {
        connect(session.get(), &Session::keeps, this, &Whole::watch);
        functionOf<void(Session &)>("Features", "beginFeatures")(*session);
    }
    router.go(here);
}

void App::Whole::endRest() {
    router.dropAside();
    resting.reset();
}

Task<> App::Whole::sayFarewell() {
    endRest();
    if (session) co_await session->finish();
    forgetProvisionalRatings(*around.preferences).start();
}

/// Failures go into the log, and what was said of an attempt is over when the next one begins.
void App::Whole::watch(QObject *model) {
    const auto *shown = qobject_cast<ViewModel *>(model);
    if (!shown ||
        !connect(shown, &ViewModel::failed, &errorLog, &ErrorLog::record, Qt::UniqueConnection))
        return;
    connect(shown, &ViewModel::began, &kit.notices, &Notices::dismiss);
    const QMetaObject &kind = *shown->metaObject();
    for (int i = 0; i < kind.propertyCount(); ++i)  // its parts, too
        if (kind.property(i).isConstant()) watch(kind.property(i).read(shown).value<QObject *>());
}

template <class Signal>
void App::Whole::follow(const Signal &source, std::function<void()> apply) {
    apply();
    connect(&source, &Signal::changed, this, apply);
}

App::App(Surroundings surroundings)
    : around(std::move(surroundings)),
      whole_(std::make_unique<Whole>(*this)),
      errorLog(whole_->errorLog),
      settings(whole_->settings),
      texts(whole_->texts),
      kit(whole_->kit),
      ui(whole_->ui),
      pictures(whole_->pictures),
      api(whole_->api),
      accounts(whole_->accounts),
      auth(whole_->auth),
      voicePacks(whole_->voicePacks),
      voice(whole_->voice),
      speechInput(whole_->speechInput),
      reminders(whole_->reminders),
      rememberedEmail(whole_->rememberedEmail),
      reports(whole_->reports),
      cards(whole_->cards),
      router(whole_->router),
      session(whole_->session) {
    whole_->begin();
}

App::~App() = default;

QQuickItem *App::view() {
    if (!whole_->view) whole_->view = makeItem(whole_->engine, "Shell/MainView", {});
    return whole_->view.get();
}
