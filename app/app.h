#pragma once
#include "config/env.h"
#include "core/app_engine.h"
#include "core/router.h"
#include "data/auth/auth_controller.h"
#include "data/auth/google_auth.h"
#include "data/http/http_stack.h"
#include "data/local/error_log.h"
#include "data/local/remembered_email.h"
#include "data/repositories/auth_repository.h"
#include "l10n/texts.h"
#include "native/push_token_service.h"
#include "native/stt_service.h"
#include "native/system_appearance.h"
#include "native/wake_lock.h"
#include "routing/auth_guard.h"
#include "session.h"
#include "speech/packs/voice_packs.h"
#include "speech/routing_read_aloud_player.h"
#include "ui/kit/kit.h"
#include "ui/kit/pictures/avatar_cache.h"
#include "ui/kit/ui.h"
#include <QDesktopServices>

struct Cards;
class ReportSheets;
struct Settings;

/// The routes that exist before the sign-in.
Router::Table firstRoutes();

/// An instance of the application, whose members are in the order of their initialization.
/// Dependencies are injected, so that the tour and the tests run the real screens.
/// Members are pointers if their headers would otherwise rebuild every feature with each change.
class App : public QObject {
public:
    explicit App(Platform platform);
    ~App() override;
    /// The root item of the window.
    QQuickItem *view();

    const Platform platform;

private:
    AppEngine engine_;
    const std::unique_ptr<QQmlComponent> first_[3] = {preloadComponent(engine_, "Auth/SplashPage"),
        preloadComponent(engine_, "Shell/MainView"), preloadComponent(engine_, "Auth/LoginPage")};
    // early, since a stored session loads libcurl
    HttpStack http_{*platform.web, *platform.secrets, *platform.preferences, platform.folder,
        platform.server, platform.version,
        [this](bool accountDeleted) { auth.onExpired(accountDeleted); }};
    GoogleAuth google_{
        *platform.web, {.client = Env::googleClient(), .openBrowser = QDesktopServices::openUrl}};
    WakeLock wakeLock_;
    DesktopWavSink sound_;

public:
    ErrorLog errorLog{*platform.preferences};
    const std::unique_ptr<Settings> settings;
    Texts texts;
    Kit kit{engine_};
    const Ui ui{router, kit.notices, texts};
    AvatarCache pictures{http_, platform.server};
    QueltaApiClient api{http_, [this] { return languageCode(texts.currentLocale()); }};
    AuthRepository accounts{api};
    AuthController auth{http_, api, accounts};
    VoicePacks voicePacks;
    RoutingReadAloudPlayer voice;
    UnsupportedSttService speechInput;
    UnavailablePushTokenService reminders;
    RememberedEmail rememberedEmail{*platform.preferences};
    /// Null while nobody is signed in.
    std::unique_ptr<Session> session;
    const std::unique_ptr<ReportSheets> reports;
    const std::unique_ptr<Cards> cards;
    Router router{engine_, *this, firstRoutes(), AuthGuard([this] { return standing(); })};

private:
    SystemAppearance desktop_;
    // the expired session, kept with its stashed pages until somebody signs in
    std::unique_ptr<Session> suspendedSession_;
    bool hasFeatures_ = false;
    std::unique_ptr<QQuickItem> view_;

    Standing standing() const;
    void updateSession();
    void discardSuspendedSession();
    void watch(QObject *model);
    Task<> finishSession();
    template <class Signal> void follow(const Signal &source, std::function<void()> apply);
};
