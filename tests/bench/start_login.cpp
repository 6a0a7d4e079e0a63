// Quelta as it starts for somebody who isn't signed in.
#include "app.h"
#include "config/env.h"
#include "data/http/curl_client.h"
#include "first_frame.h"
#include "host/main_window.h"
#include "native/keychain_store.h"
#include <QGuiApplication>

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    App app({.folder = program.arguments().at(1), .version = "1.0.0", .server = Env::baseUrl(), .transport = std::make_unique<CurlClient>(),
             .secrets = std::make_unique<KeychainStore>()});
    MainWindow window(app.view());
    reportFirstFrame(window, [&] { return app.router.location() == "/login"; });
    window.show();
    return program.exec();
}
