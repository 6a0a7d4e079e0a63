// The time from a click in the manual to the first page of a tour.
#include "learner.h"
#include "measure.h"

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
    compare({"Opening the first page of a tour", time}, pageOfText(), 20);
}
