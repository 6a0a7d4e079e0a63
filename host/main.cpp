#include "app.h"
#include "config/env.h"
#include "data/http/curl_client.h"
#include "main_window.h"
#include "text_recognition.h"
#include "native/keychain_store.h"
#include "native/only_instance.h"
#include <QGuiApplication>
#include <QStandardPaths>

/// Says why Quelta doesn't open.
static int showOpenElsewhere() {
    AppEngine engine;
    Kit kit(engine);
    Texts texts;
    texts.setLocaleRaw(QLocale::system().name());
    engine.provide(texts);
    const auto view = makeItem(engine, "Shell/OpenElsewherePage", {});
    MainWindow window(view.get());
    window.show();
    return QGuiApplication::exec();
}

int main(int argc, char *argv[]) {
    QGuiApplication program(argc, argv);
    QCoreApplication::setApplicationName("Quelta");
    QCoreApplication::setApplicationVersion(QUELTA_VERSION);
    const QString location = program.arguments().value(1);
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::AppDataLocation);
    OnlyInstance instance(folder);
    switch (instance.begin(location)) {
    case OnlyInstance::Begun: break;
    case OnlyInstance::HandedOver: qInfo("Quelta is open already and came forward."); return 0;
    case OnlyInstance::Unanswered: return showOpenElsewhere();
    }
    std::unique_ptr<SecureStore> secrets = std::make_unique<KeychainStore>();
    if (Env::devAutoLogin()) secrets = std::make_unique<MemoryStore>();  // it signs in again by itself
    App app({.folder = folder,
             .version = QCoreApplication::applicationVersion(),
             .server = Env::baseUrl(),
             .transport = std::make_unique<CurlClient>(),
             .secrets = std::move(secrets),
             .location = location.isEmpty() ? "/splash" : location});
    TextRecognition recognition(app.host);
    unhandledFailure = [&](std::exception_ptr failure) { app.errorLog.record(failure); };
    MainWindow window(app.view());
    window.show();
    QObject::connect(&instance, &OnlyInstance::opened, &window, [&](const QString &location) {
        window.comeForward();
        if (!location.isEmpty()) app.router.visit(location).start();
    });
    return program.exec();
}
