// Quelta's start without a session.
#include "app.h"
#include "config/env.h"
#include "config/preferences.h"
#include "core/http/curl_client.h"
#include "core/router.h"
#include "first_frame.h"
#include "host/main_window.h"
#include "native/host_channels.h"
#include "native/keychain_store.h"
#include <QGuiApplication>

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    const QString folder = program.arguments().at(1);
    App app({.preferences = std::make_shared<Preferences>(folder),
        .secrets = std::make_shared<KeychainStore>(),
        .web = std::make_shared<CurlClient>(),
        .host = std::make_shared<HostChannels>(),
        .server = Env::baseUrl(),
        .folder = folder,
        .version = "1.0.0"});
    MainWindow window(app.view());
    reportFirstFrame(window, [&] { return app.router.location() == "/login"; });
    window.show();
    return program.exec();
}
