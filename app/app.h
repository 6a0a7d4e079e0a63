#pragma once
#include "config/settings.h"
#include "core/app_engine.h"
#include "core/router.h"
#include "data/api/quelta_api_client.h"
#include "data/auth/auth_controller.h"
#include "data/http/http_stack.h"
#include "data/local/error_log.h"
#include "data/local/remembered_email.h"
#include "data/repositories/auth_repository.h"
#include "kit.h"
#include "l10n/texts_fwd.h"
#include "learner_pictures.h"
#include "native/host_channels.h"
#include "native/push_token_service.h"
#include "native/speech/routing_read_aloud_player.h"
#include "native/stt_service.h"
#include "native/system_appearance.h"
#include "native/wake_lock.h"
#include "routing/auth_guard.h"
#include "ui/cards/cards.h"
#include "ui/reports/report_sheets.h"
#include "ui.h"

class Session;

/// What an instance of the application needs from outside.
struct Surroundings {
    QString folder;                                // keeps the preferences
    QString version;
    QByteArray server;
    std::unique_ptr<HttpClient> transport;         // carries the requests
    std::unique_ptr<SecureStore> secrets;          // keeps the session
    QString location = "/splash";                  // where to begin
};

/// One running instance of the application. Its parts come from outside, so that the tour and the tests run the real screens.
class App : public QObject {
    Q_OBJECT
public:
    explicit App(Surroundings around);
    ~App() override;
    /// All that the window shows.
    QQuickItem *view();

private:
    const Surroundings around_;
    AppEngine engine_;
    const std::unique_ptr<QQmlComponent> first_[3] = {readAhead(engine_, "Auth/SplashPage"), readAhead(engine_, "Shell/MainView"), readAhead(engine_, "Auth/LoginPage")};

public:
    Preferences preferences;
    HttpStack http;  // early, since a kept session brings libcurl along
    ErrorLog errorLog{preferences};
    Settings settings{preferences};
    Texts texts;
    Kit kit{engine_};
    const Ui ui{router, kit.notices, texts};
    LearnerPictures pictures;
    QueltaApiClient api;
    AuthRepository accounts;
    AuthController auth;
    HostChannels host;  // the program around it serves them
    WakeLock wakeLock;
    DesktopWavSink sound;
    RoutingReadAloudPlayer voice{sound, settings.voices};
    UnavailableSttService speechInput;
    UnavailablePushTokenService reminders;
    RememberedEmail rememberedEmail{preferences};
    std::unique_ptr<Session> session;
    ReportSheets reports;
    Cards cards;
    Router router;  // last, so that the pages end first

private:
    Standing standing() const;
    void followLearner();
    void watch(QObject *model);
    Task<> sayFarewell();
    template <class Signal> void follow(const Signal &source, std::function<void()> apply);
    SystemAppearance desktop_;
    bool hasFeatures_ = false;
    std::unique_ptr<QQuickItem> view_;
};
