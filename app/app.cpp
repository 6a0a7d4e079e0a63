#include "app.h"
#include "common_texts.h"
#include "config/settings.h"
#include "core/lazy_library.h"
#include "data/auth/leaving_learner.h"
#include "data/auth/session_http_client.h"
#include "data/local/account_removal.h"
#include "data/local/onboarding_seen.h"
#include "data/local/pending_review_store.h"
#include "domain/assistant/chat_scope.h"
#include "interface_font.h"
#include "routes.h"
#include "settings_texts.h"
#include "ui/cards/cards.h"
#include "ui/reports/report_sheets.h"

/// Deletes what an account has left here that was deleted on another device, or here without a
/// response.
static Task<> forgetDeletedAccount(App &app) {
    AccountRemoval removal(app.platform);
    if (app.auth.state().accountDeleted) co_await removal.completeLatest();
}

/// Completes a sign-out that the end of the program or a time limit has interrupted. A later start
/// would delete the conversations since the next sign-in, too.
static void deleteLeavingConversations(Preferences &preferences) {
    const QString prefix = leavingKeyPrefix;
    for (const QString &key : preferences.keys(prefix)) {
        preferences.purge(conversationKeyPrefix + key.sliced(prefix.size()) + ':').detach();
        preferences.remove(key).detach();
    }
}

/// Restores the session, and completes the deletion of an account that the end of the program has
/// interrupted.
static Task<> restoreSession(App &app) {
    deleteLeavingConversations(*app.platform.preferences);
    co_await app.auth.boot();
    co_await AccountRemoval(app.platform).complete();
    co_await forgetDeletedAccount(app);
}

App::App(Platform given)
    : platform(std::move(given)),
      settings(std::make_unique<Settings>(*platform.preferences)),
      voicePacks(platform, settings->voices),
      voice(sound_, settings->voices, voicePacks),
      reports(std::make_unique<ReportSheets>(api, ui)),
      cards(std::make_unique<Cards>(engine_, session, api, *reports, voice, ui)) {
    connect(&auth, &AuthController::changed, this, &App::updateSession, Qt::QueuedConnection);
    auth.askGoogle = [this] { return google_.signIn(); };
    auth.beforeSignOut = [this] { return finishSession(); };
    connect(platform.secrets.get(), &SecureStore::unavailable, this, [this](const QString &reason) {
        auth.keychainUnavailable = true;
        errorLog
            .write("The sign-in is forgotten when Quelta ends, unless the keychain opens before: " +
                reason)
            .detach();
    });
    restoreSession(*this).detach();  // as early as possible, since the keychain is slow
    engine_.provide(router);
    engine_.provide(texts);
    engine_.provide(pictures);
    engine_.provide(*settings);
    follow<AnySetting>(settings->language, [this] { texts.setLocale(settings->language.value()); });
    follow<AnySetting>(settings->themeMode,
        [this] { kit.appearance.setMode(Appearance::Mode(settings->themeMode.value())); });
    follow<AnySetting>(settings->keepScreenOn,
        [this] { wakeLock_.setNeeded("settings", settings->keepScreenOn.value()); });
    kit.follow(desktop_);
    connect(platform.preferences.get(), &Preferences::refused, this, [this](const QString &reason) {
        kit.notices.show(CommonTexts(texts).nothingStored(), Notices::Warning);
        errorLog
            .write(
                "What changes is forgotten when Quelta ends, since the disk refuses it: " + reason)
            .detach();
    });
    connect(platform.preferences.get(), &Preferences::damaged, this,
        [this] { kit.notices.show(CommonTexts(texts).dataDamaged(), Notices::Warning); });
    for (const VoicePack *pack : {&voicePacks.characters, &voicePacks.korean}) {
        const bool isKorean = pack == &voicePacks.korean;
        const auto tellEnd = [this, isKorean](bool isReady) {
            const SettingsTexts all(texts);
            ui.tell((isKorean ? all.koreanPackSection() : all.voiceCharacters()) + " · " +
                (isReady ? all.voiceReady() : all.voiceDownloadFailed()));
        };
        connect(pack, &VoicePack::installed, this, [=] { tellEnd(true); });
        connect(pack, &VoicePack::failed, this, [=] { tellEnd(false); });
        connect(pack, &VoicePack::refused, this,
            [this] { ui.warn(SettingsTexts(texts).voiceNotStored()); });
        follow(*pack, [=, this] {
            wakeLock_.setNeeded(isKorean ? "korean voice" : "character voices",
                pack->status() == VoicePackStatus::downloading);
        });
    }
    connect(&voice, &RoutingReadAloudPlayer::fellBack, this,
        [this] { ui.warn(SettingsTexts(texts).voiceFellBack()); });
    connect(&router, &Router::opened, this, &App::watch);
    openInterfaceFont();  // while another thread compiles the first page
    router.go(platform.location);
}

App::~App() {
    view_.reset();
    discardSuspendedSession();
    router.closeAll();
}

Standing App::standing() const {
    if (!session && auth.awaitsServer() && !auth.formInUse) return Standing::Offline;
    if (!session)
        return auth.state().kind == AuthState::Unauthenticated ? Standing::SignedOut
                                                               : Standing::Unknown;
    if (auth.isSigningOut()) return Standing::Unknown;
    if (auth.state().user.consentRequired) return Standing::NeedsConsent;
    const auto developer = Env::devAutoLogin();  // skips the welcome
    const bool welcomed = session->service<OnboardingSeen>().seen() ||
        (developer && developer->email == auth.state().user.email);
    return welcomed ? Standing::Ready : Standing::NeedsWelcome;
}

/// The features are a library, which is only loaded after the sign-in.
static RouteTable withFeatures(RouteTable routes) {
    resolveFunction<void(RouteTable &)>("Features", "addFeatureRoutes")(routes);
    return routes;
}

/// Replaces the session, with all its pages, when another learner signs in or out. An expired
/// session is suspended, and restored if the same learner signs in again.
void App::updateSession() {
    const QString userId = auth.userId();
    if (userId == (session ? session->userId : QString())) return router.refresh();
    if (!userId.isEmpty() && !std::exchange(hasFeatures_, true))
        router.setRoutes(withFeatures(router.routes()));
    const QString here = router.location();
    voice.stop();
    if (auth.state().expired) {
        emit session->suspended();
        suspendedSession_ = std::move(session);
        router.stashPages();
        return router.go(here);
    }
    router.closeAll();
    if (suspendedSession_ && suspendedSession_->userId == userId) {
        session = std::move(suspendedSession_);
        router.restorePages();
        return router.refresh();
    }
    discardSuspendedSession();
    session = userId.isEmpty()
        ? nullptr
        : std::make_unique<Session>(userId, platform,
              std::make_shared<SessionHttpClient>(http_, auth, [this] { return api.language(); }),
              api, *settings, ui);
    forgetDeletedAccount(*this).detach();
    if (session) {
        AccountRemoval(platform).noteLearner(userId).detach();
        connect(session.get(), &Session::viewModelCreated, this, &App::watch);
        resolveFunction<void(Session &)>("Features", "beginFeatures")(*session);
    }
    router.go(here);
}

void App::discardSuspendedSession() {
    router.discardStash();
    suspendedSession_.reset();
}

/// Whether something is left that the next sign-in of this learner would send.
static bool hasUnsent(const Platform &platform, const QString &userId) {
    return AccountRemoval(platform).userId() != userId &&
        std::ranges::any_of(platform.preferences->keys(pendingKeyPrefix),
            [&](const QString &key) { return key.contains(userId); });
}

Task<> App::finishSession() {
    discardSuspendedSession();
    if (session) {
        session->service<LeavingLearner>().nickname = auth.state().user.nickname.value_or("");
        co_await session->finish();
        deleteLeavingConversations(*platform.preferences);
        if (hasUnsent(platform, session->userId)) ui.warn(CommonTexts(texts).sentNextTime());
    }
    forgetProvisionalRatings(*platform.preferences).detach();
}

/// Logs the failures of a view model, dismisses notices when its next action starts, and refreshes
/// its content in another language.
void App::watch(QObject *model) {
    const auto *shown = qobject_cast<ViewModel *>(model);
    if (!shown) return;
    for (const ViewModel *part : shown->withParts()) {
        if (!connect(part, &ViewModel::failed, &errorLog, &ErrorLog::record, Qt::UniqueConnection))
            continue;
        connect(part, &ViewModel::actionStarted, &kit.notices, &Notices::dismiss);
        connect(&texts, &Texts::changed, part, &ViewModel::refresh);
    }
}

template <class Signal>
void App::follow(const Signal &source, std::function<void()> apply) {
    apply();
    connect(&source, &Signal::changed, this, apply);
}

QQuickItem *App::view() {
    if (!view_) view_ = createItem(engine_, "Shell/MainView", {});
    return view_.get();
}
