#include "scenes.h"

Scenes wordbookScenes(DevServer &server) {
    const auto id = [&](const char *name) {
        return QString::fromStdString(
            server.rows("select id from wordbooks where name = :name", {{"name", name}})[0]["id"]);
    };
    const auto scene = [](const QString &name, const QString &location,
                           const QStringList &presses = {}) {
        return Scene{"wordbook-" + name, [=](Learner &learner) {
                         open(learner, location);
                         for (const QString &key : presses) learner.press(key);
                     }};
    };
    const QString own = "/wordbooks/" + id("회의 전에 한 번 더"),
                  shared = id("드라마에서 들은 마음");
    return {
        scene("opened", own),
        scene("edited", own, {"wordbook-detail-edit-button"}),
        scene("filled", own + "/add-words"),
        scene("shared", "/wordbooks/browse", {shared}),
        scene("copied", "/wordbooks/browse", {shared, "import-copy-button"}),
        scene("of-the-service", "/wordbooks/browse", {"wordbook-browse-scope-system"}),
    };
}
