#include "devserver/dev_server.h"
#include "devserver/core/secrets.h"
#include <QCommandLineParser>
#include <QCoreApplication>
#include <QProcess>
#include <cstdio>

static void print(const std::string &line) {
    std::puts(line.c_str());
    std::fflush(stdout);
}

/// Starts the application with an automatic sign-in.
static int runApplication(const QStringList &command, const std::string &server,
    const std::string &email, const std::string &password) {
    qputenv("QUELTA_SERVER", QByteArray::fromStdString(server));
    qputenv("QUELTA_EMAIL", QByteArray::fromStdString(email));
    qputenv("QUELTA_PASSWORD", QByteArray::fromStdString(password));
    QProcess application;
    application.setProcessChannelMode(QProcess::ForwardedChannels);
    QObject::connect(
        &application, &QProcess::finished, [](int code) { QCoreApplication::exit(code); });
    application.start(command[0], command.mid(1));
    return application.waitForStarted() ? QCoreApplication::exec() : 1;
}

int main(int count, char **arguments) {
    QCoreApplication program(count, arguments);
    QCommandLineParser line;
    line.setApplicationDescription(
        "The development server of Quelta. Mails are printed here.\n\n"
        "It also plays the providers of the assistant's models. They take any well-formed key, "
        "such as sk-demo-12345678 or sk-ant-demo-12345678.\n"
        "Send the assistant the message /help to see what they can do.\n\n"
        "To test how the application handles faults, inject them while the server runs, for "
        "example\n"
        "  curl --json '{\"path\": \"/v1/words\", \"status\": 503, \"times\": 2}' "
        "localhost:8080/faults\n"
        "All fields are optional: method, path, status, body, retryAfter (seconds), delay "
        "(milliseconds), drop (\"before\" or \"after\" the work), times.\n"
        "  curl -X DELETE localhost:8080/faults             removes all faults\n"
        "  curl --json '{\"seconds\": 86400}' localhost:8080/clock   moves the server's clock on");
    line.addHelpOption();
    line.addOptions({{"port", "Listens on this port of this machine.", "N", "8080"},
        {"data", "Keeps everything in this file; without it all is gone at the end.", "file",
            ":memory:"},
        {"access-seconds", "Ends the access cookie after this time.", "N", "900"},
        {"demo",
            "Adds a learner who has studied 3,000 words for 400 days, and deletes the one of "
            "an earlier start."}});
    line.addPositionalArgument("application",
        "Is run with the demo learner signed in. The server ends with it.", "[application…]");
    line.setOptionsAfterPositionalArgumentsMode(QCommandLineParser::ParseAsPositionalArguments);
    line.process(program);
    try {
        DevServer server({.port = line.value("port").toInt(),
            .data = line.value("data").toStdString(),
            .accessLifetime = std::chrono::seconds(line.value("access-seconds").toInt()),
            .writingPause = std::chrono::milliseconds(30),
            .remembers = false,
            .report = print});
        print("Listening at " + server.url());
        if (!line.isSet("demo")) return program.exec();
        const std::string email = "demo@quelta.example", password = dev::newToken();
        // recreate it, since its data is relative to the day of its creation
        server.rows("delete from accounts where email = :email", {{"email", email}});
        server.addAccount(email, password, 400);
        if (const auto command = line.positionalArguments(); !command.isEmpty())
            return runApplication(command, server.url(), email, password);
        print("Demo learner: " + email + ", password " + password);
        return program.exec();
    } catch (const std::exception &failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
