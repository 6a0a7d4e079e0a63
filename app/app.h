#pragma once
#include "config/platform.h"
#include <QObject>

class AuthController;
class AuthRepository;
class ErrorLog;
class AvatarCache;
class PushTokenService;
class QQuickItem;
class QueltaApiClient;
class ReadAloudPlayer;
class RememberedEmail;
class ReportSheets;
class Router;
class Session;
class SttService;
class Texts;
struct Cards;
struct Kit;
struct Settings;
struct Ui;
struct VoicePacks;

/// One running instance of the application. What it needs comes from outside, so that the tour and
/// the tests run the real screens.
class App : public QObject {
    Q_OBJECT
public:
    explicit App(Platform platform);
    ~App() override;
    /// All that the window shows.
    QQuickItem *view();

    const Platform platform;

private:
    struct Private;
    const std::unique_ptr<Private> d;

public:
    ErrorLog &errorLog;
    Settings &settings;
    Texts &texts;
    Kit &kit;
    const Ui &ui;
    AvatarCache &pictures;
    QueltaApiClient &api;
    AuthRepository &accounts;
    AuthController &auth;
    VoicePacks &voicePacks;
    ReadAloudPlayer &voice;
    SttService &speechInput;
    PushTokenService &reminders;
    RememberedEmail &rememberedEmail;
    ReportSheets &reports;
    Cards &cards;
    Router &router;
    /// The learner who is signed in, or nobody.
    const std::unique_ptr<Session> &session;
};
