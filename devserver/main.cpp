#include "devserver/dev_server.h"
#include "devserver/core/secrets.h"
#include <QCommandLineParser>
#include <QCoreApplication>
#include <cstdio>

static void print(const std::string &line) {
    std::puts(line.c_str());
    std::fflush(stdout);
}

static void addDemoAccount(DevServer &server) {
    const std::string email = "demo@quelta.example";
    if (server.rows("select 1 from accounts where email = :email", {{"email", email}}).empty()) {
        const auto password = dev::newToken().substr(0, 12);
        server.addAccount(email, password);
        print("Demo account: " + email + ", password " + password);
    } else {
        print("Demo account: " + email + ". Who has forgotten its password asks for a new one in the application.");
    }
    const auto request = server.rows(R"(insert into extensionRequests (requestId, clientName, userCode, expiresAt)
                                        values (newId(), 'Browser extension', 'QLT-482', now(86400)) returning requestId, userCode)")[0];
    print("A browser extension asks to be connected: request " + request["requestId"].dump() + ", code " + request["userCode"].dump());
}

int main(int count, char **arguments) {
    QCoreApplication program(count, arguments);
    QCommandLineParser line;
    line.setApplicationDescription(
        "The development server of Quelta. Mails are printed here.\n\n"
        "To see how the application bears trouble, send it while the server runs, for example\n"
        "  curl --json '{\"path\": \"/v1/words\", \"status\": 503, \"times\": 2}' localhost:8080/troubles\n"
        "Its parts, all optional: method, path, status, body, delay (milliseconds), drop (\"before\" or \"after\" the work), times.\n"
        "  curl -X DELETE localhost:8080/troubles           ends all troubles\n"
        "  curl --json '{\"seconds\": 86400}' localhost:8080/clock   moves the server's clock on");
    line.addHelpOption();
    line.addOptions({{"port", "Listens on this port of this machine.", "N", "8080"},
                     {"data", "Keeps everything in this file; without it all is gone at the end.", "file", ":memory:"},
                     {"access-seconds", "Ends the access cookie after this time.", "N", "900"},
                     {"demo", "Adds an account for trying things out and prints its password."}});
    line.process(program);
    try {
        DevServer server({.port = line.value("port").toInt(), .data = line.value("data").toStdString(),
                          .accessLifetime = std::chrono::seconds(line.value("access-seconds").toInt()), .report = print});
        print("Listening at " + server.url());
        if (line.isSet("demo")) addDemoAccount(server);
        return program.exec();
    } catch (const std::exception &failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
