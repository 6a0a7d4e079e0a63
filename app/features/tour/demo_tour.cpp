/*
 * Runs a tour in a second App with its own preferences, secrets and server. The constructor builds
 * that App, copies the learner's appearance to it and lays it over their hidden view. begin()
 * follows from the event loop and starts the Tour, and the destructor shows the learner's view
 * again.
 */
#include "demo_tour.h"
#include "config/preferences.h"
#include "core/router.h"
#include "data/api/word.h"
#include "data/auth/auth_controller.h"
#include "data/local/onboarding_seen.h"
#include "demo_server.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/keys/byok_key_storage.h"
#include "features/words/words_list.h"
#include "kit.h"
#include "l10n/texts.h"
#include "native/host_channels.h"
#include "native/secure_store.h"
#include "session.h"

/// A platform without the learner's data and without network access.
static Platform platformOf(const App &app, const QString &folder, const QString &location) {
    const AuthUserResponse &learner = app.auth.state().user;
    const auto preferences = std::make_shared<Preferences>(folder);
    preferences->blockSignals(true);  // a full disk doesn't matter here
    preferences->setText("settings_language", languageCode(app.texts.currentLocale())).detach();
    // makes it request the current user
    preferences->setText("stored_session", "demonstration").detach();
    OnboardingSeen(*preferences, learner.id).markSeen();
    // The server has to be DemoServer::address, the prefix that send() removes before it looks up
    // a path.
    return {.preferences = preferences,
        .secrets = std::make_shared<MemoryStore>(),
        .web = std::make_shared<DemoServer>(learner, app.texts.currentLocale()),
        .host = std::make_shared<HostChannels>(),
        .server = DemoServer::address,
        .folder = folder,
        .version = app.platform.version,
        .location = location};
}

/// Skips the setup of the assistant, which asks for an API key.
static Task<> setUpAssistant(Session &session) {
    auto &settings = session.service<AiChatSettings>();
    co_await settings.enableAi();
    co_await settings.acceptModelConsent(settings.selectedModel());
    co_await session.service<ByokKeyStorage>().write(
        settings.provider.value(), "sk-demonstration-12345678");
}

// Members are initialized as declared, so folder_ exists before stage_ uses it and is deleted
// after it. The steps must not be empty, because first() is read here.
DemoTour::DemoTour(App &app, QList<TourStep> steps)
    : below_(app.view()), stage_(platformOf(app, folder_.path(), steps.first().location)) {
    const auto dress = [&look = app.kit.appearance, this] {
        stage_.kit.appearance.setMode(look.dark() ? Appearance::Dark : Appearance::Light);
        stage_.kit.appearance.setSystem({.dark = look.dark(),
            .reducedMotion = look.reducedMotion(),
            .textScale = look.textScale()});
    };
    connect(&app.kit.appearance, &Appearance::changed, this, dress);
    dress();
    layOver(*stage_.view(), *below_);
    below_->setVisible(false);
    // This is the learner's own router, so a navigation beneath the tour ends it. The steps move
    // the router of stage_ instead.
    connect(&app.router, &Router::changed, this, &DemoTour::ended);
    // after the sign-in
    QMetaObject::invokeMethod(this, [this, steps] { begin(steps); }, Qt::QueuedConnection);
}

DemoTour::~DemoTour() {
    // The pointer is null if the learner's view was destroyed first.
    if (!below_) return;
    below_->setVisible(true);
    below_->forceActiveFocus();
}

void DemoTour::begin(const QList<TourStep> &steps) {
    stage_.session->service<WordsList>().loadIfStale();  // for the navigation between words
    setUpAssistant(*stage_.session).detach();
    // The destructor of Tour still uses stage_, so tour_ is declared after it and destroyed before
    // it.
    tour_.emplace(*qmlEngine(below_), stage_, steps);
    connect(&*tour_, &Tour::ended, this, &DemoTour::ended);
}
