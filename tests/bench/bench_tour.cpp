// How soon the first page of a tour stands after the press in the manual.
#include "learner.h"
#include "quickest.h"
#include <cstdio>

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    DevServer server;
    Learner learner(server, Demo);
    learner.app->router.go("/settings/manual");
    const double time = quickest([&] {
        learner.press("manual-section-words-list");
        const QQuickItem *list = nullptr;
        while (!list || !list->property("count").toInt()) {
            QCoreApplication::processEvents();
            list = learner.find("words-list");
        }
        learner.window.grabWindow();
        learner.app->router.go("/words");
        learner.app->router.go("/settings/manual");
    });
    std::printf("The first page of a tour stands after %.0f ms, ratio %.2f (at most 1)\n", time,
        time / 150);
}
