// A small game for tests: displays each line of its input, such as
// "約束《やくそく》の時間|待つ|帰る" with furigana and two choices, and prints its events.
//   small_game [full-screen] [restless] [outlined] [upright] [slowly] [still]
#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQmlContext>
#include <QQuickWindow>
#include <iostream>
#include <thread>

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    QQmlApplicationEngine engine;
    engine.load(QUrl("qrc:/Game.qml"));
    auto *window = qobject_cast<QQuickWindow *>(engine.rootObjects().value(0));
    if (!window) return 1;
    const auto say = [](const char *what) { std::cout << what << std::endl; };
    std::string shown;
    QObject::connect(window, &QQuickWindow::frameSwapped, &program, [&] {
        if (!shown.empty()) say(("shown " + std::exchange(shown, {})).c_str());
    });
    std::thread([&] {
        for (std::string line; std::getline(std::cin, line);)
            QMetaObject::invokeMethod(&program, [&, line] {
                shown = line;
                window->setProperty("line", QString::fromStdString(line));
            });
        QMetaObject::invokeMethod(&program, &QCoreApplication::quit);
    }).detach();
    say("ready");
    return program.exec();
}
