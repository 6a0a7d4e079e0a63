#include "app.h"
#include "attachment_storage.h"
#include "common_texts.h"
#include "config/env.h"
#include "config/settings.h"
#include "core/app_engine.h"
#include "core/router.h"
#include "core/http/curl_client.h"
#include "data/local/error_log.h"
#include "kit.h"
#include "main_window.h"
#include "screen/game_ocr_host_bridge.h"
#include "ocr_service.h"
#include "ui.h"
#include "native/host_channels.h"
#include "native/keychain_store.h"
#include "native/shader_cache.h"
#include "native/single_instance.h"
#include "native/external_programs.h"
#include "native/system_appearance.h"
#include "native/window_system.h"
#include <QGuiApplication>
#include <QScopeGuard>
#include <QStandardPaths>

/// Explains that another instance is running.
static int showOpenElsewhere(const QString &folder) {
    AppEngine engine;
    Kit kit(engine);
    Texts texts;
    Preferences preferences(folder, Preferences::Another);
    const Settings settings(preferences);
    texts.setLocale(settings.language.value());
    kit.appearance.setMode(Appearance::Mode(settings.themeMode.value()));
    const SystemAppearance desktop;
    kit.follow(desktop);
    engine.provide(texts);
    const auto view = createItem(engine, "Shell/OpenElsewherePage", {});
    MainWindow window(view.get());
    window.show();
    return QGuiApplication::exec();
}

/// Handles command-line options that need no display.
static bool answer(std::string_view option) {
    if (option == "--version" || option == "-v") std::puts("Quelta " QUELTA_VERSION);
    else if (option == "--help" || option == "-h")
        std::puts(
            "Usage: Quelta_Desktop [page]\n"
            "Collect, study and review Japanese vocabulary.\n\n"
            "  page           Opens this page, such as /quiz or /settings/profile.\n"
            "  -h, --help     Displays this help.\n"
            "  -v, --version  Displays the version.");
    else return false;
    return true;
}

static bool desktopSpeaksKorean() {
    return QLocale(QLocale::system().uiLanguages().value(0)).language() == QLocale::Korean;
}

int main(int argc, char *argv[]) {
    if (std::any_of(argv + 1, argv + argc, answer)) return 0;
    allocateShaderCache();
    std::optional<WindowSystemChoice> choice(std::in_place);
    QGuiApplication program(argc, argv);
    choice.reset();
    QCoreApplication::setApplicationName("Quelta");
    QCoreApplication::setApplicationVersion(QUELTA_VERSION);
    QGuiApplication::setDesktopFileName("quelta");
    const QString location = program.arguments().value(1);
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::AppDataLocation);
    SingleInstance instance(folder);
    switch (instance.begin(location)) {
    case SingleInstance::Begun: break;
    case SingleInstance::HandedOver: qInfo("Quelta is open already and came forward."); return 0;
    case SingleInstance::Unanswered: return showOpenElsewhere(folder);
    }
    std::shared_ptr<SecureStore> secrets = std::make_shared<KeychainStore>();
    // automatic sign-in needs no stored session
    if (Env::devAutoLogin()) secrets = std::make_shared<MemoryStore>();
    const auto preferences = std::make_shared<Preferences>(folder);
    if (!preferences->text("settings_language"))
        preferences->setText("settings_language", desktopSpeaksKorean() ? "ko" : "en").detach();
    const auto channels = std::make_shared<HostChannels>();
    OcrService recognition(*channels);
    AttachmentStorage storage(*channels, folder);
    GameOcrHostBridge screenOcr(*channels, recognition, *preferences);
    App app({.preferences = preferences,
        .secrets = secrets,
        .web = std::make_shared<CurlClient>(),
        .host = channels,
        .server = Env::baseUrl(),
        .folder = folder,
        .version = QCoreApplication::applicationVersion(),
        .location = location.isEmpty() ? "/splash" : location});
    const auto before = std::exchange(
        unhandledFailure, [&](std::exception_ptr failure) { app.errorLog.record(failure); });
    const auto logEnds = qScopeGuard([&] { unhandledFailure = before; });
    ExternalPrograms outside;
    QObject::connect(&outside, &ExternalPrograms::missing, &app, [&](const QUrl &address) {
        const CommonTexts texts(app.texts);
        app.ui.warn(address.scheme() == "mailto" ? texts.noMailProgram() : texts.noBrowser());
    });
    MainWindow window(app.view());
    const WindowGeometryKeeper place(window, *preferences);
    screenOcr.endWith(window);
    window.setVisible(true);  // show() would reset the maximized state
    QObject::connect(
        &screenOcr, &GameOcrHostBridge::called, &window, [&] { raiseAndActivate(window); });
    QObject::connect(&screenOcr, &GameOcrHostBridge::told, &app,
        [&](const QString &text) { app.ui.tell(text); });
    // an empty change restores deleted preferences
    QObject::connect(&instance, &SingleInstance::folderChanged, preferences.get(),
        [&] { preferences->change({}).detach(); });
    QObject::connect(&instance, &SingleInstance::opened, &window, [&](const QString &location) {
        raiseAndActivate(window);
        if (!location.isEmpty()) app.router.openExternal(location).detach();
    });
    return program.exec();
}
