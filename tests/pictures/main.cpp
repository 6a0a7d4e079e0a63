// Renders every page: pictures <folder> [regular expression for names] [WIDTHxHEIGHT] [text size]
#include "config/settings.h"
#include "routes.h"
#include "scenes.h"

static const QString email = "minji.park@example.com", password = "kotoba42";

static Scenes beforeSigningIn() {
    const auto at = [](const QString &location) {
        return [=](Learner &learner) { learner.app->router.go(location); };
    };
    return {
        {"login", at("/login")},
        {"login-failed",
            [](Learner &learner) {
                learner.app->router.go("/login");
                learner.type("login-email-input", email);
                learner.type("login-password-input", "wrong");
                learner.press("login-submit");
                learner.reads("notice", "");
            }},
        {"signup", at("/signup")},
        {"signup-with-errors",
            [](Learner &learner) {
                learner.app->router.go("/signup");
                learner.type("signup-password-input", "short");
                learner.type("signup-password-confirm-input", "other");
            }},
        {"verify-email", at("/verify-email")},
        {"forgot-password", at("/forgot-password")},
        {"forgot-password-sent",
            [](Learner &learner) {
                for (const char *location : {"/login", "/forgot-password"})
                    learner.app->router.go(location);
                learner.type("forgot-password-email-input", email);
                learner.press("forgot-password-submit");
                learner.sees("forgot-password-resend");
            }},
    };
}

/// Opens a page and waits until it has loaded.
void open(Learner &learner, const QString &location) {
    Router &router = learner.app->router;
    router.go("/words");
    router.go(location.section('/', 0, 1));  // closes the open pages of its tab
    router.go(location);
    const QQuickItem *page =
        (router.root()->depth() > 1 ? *router.root() : router.tabStack(router.tab())).top()->item();
    auto *model = qobject_cast<ViewModel *>(page->property("model").value<QObject *>());
    const auto loads = [=] {
        return model && (model->status() == ViewModel::Loading || model->isBeingReplaced());
    };
    if (!waitUntil([=] { return !loads(); })) qWarning("%s still loads", qPrintable(location));
}

/// All locations of the route table without parameters. Other pages have their own scenes.
static Scenes places(const App &app) {
    Scenes scenes;
    for (const Route &route : app.router.routes()) {
        static const QStringList without{"/splash", "/login", "/signup", "/verify-email",
            "/forgot-password", "/consent", "/welcome", "tabs", "/words/scan/edit", "/words/share",
            "/quiz/listen"};
        if (route.page.isEmpty() || without.contains(route.path)) continue;
        QString path = route.path;
        for (const auto &[part, sample] :
            {std::pair(":script", "katakana"), {":scope", "hiragana"}, {":level", "n5"}})
            path.replace(part, sample);
        if (path.contains(':')) continue;
        scenes.push_back(
            {path.mid(1).replace('/', '-'), [path](Learner &learner) { open(learner, path); }});
    }
    return scenes;
}

class Album {
public:
    Album(Learner &learner, const QStringList &words)
        : learner_(learner), folder_(words[1]), only_(words.value(2)) {
        QDir().mkpath(folder_);
        const QStringList size = words.value(3).split('x');
        if (size.size() == 2) sizes_ = {QSize(size[0].toInt(), size[1].toInt())};
        if (words.size() > 4)
            learner.app->kit.appearance.setSystem(
                {.reducedMotion = true, .textScale = words[4].toDouble()});
    }

    void take(const Scene &scene) {
        if (!scene.name.contains(only_)) return;
        for (const auto language : {AppLocale::ko, AppLocale::en}) {
            learner_.app->settings->language.set(language).detach();
            learner_.app->kit.notices.dismiss();  // from an earlier scene
            show(Appearance::Light, sizes_.first());
            QTest::mouseMove(&learner_.window, {1, 1});  // away from the last click
            scene.prepare(learner_);
            for (const QSize size : sizes_)
                for (const auto theme : {Appearance::Light, Appearance::Dark}) {
                    const QImage picture = show(theme, size);
                    const QString name =
                        QString("%1-%2-%3-%4.png")
                            .arg(scene.name, theme == Appearance::Dark ? "dark" : "light",
                                languageCode(language))
                            .arg(size.width());
                    picture.save(folder_ + "/" + name);
                }
        }
    }

private:
    /// Waits for delayed content, such as formulas and the card of a tour.
    QImage show(Appearance::Mode theme, QSize size) {
        learner_.app->kit.appearance.setMode(theme);
        learner_.resize(size);
        QImage before, now;
        for (int i = 0; i < 2 || (i < 10 && now != before); ++i) {
            before = now;
            QTest::qWait(200);
            now = learner_.window.grabWindow();
        }
        return now;
    }

    Learner &learner_;
    const QString folder_;
    const QRegularExpression only_;
    QList<QSize> sizes_{{1120, 820}, {960, 680}};
};

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    QCoreApplication::setApplicationVersion("1.0.0");
    const QStringList words = program.arguments();
    if (words.size() < 2)
        return fputs(
                   "pictures <folder> [regular expression for names] [WIDTHxHEIGHT] [text size]\n",
                   stderr),
               2;
    DevServer server({.gameText = gameLine});
    server.addAccount(email.toStdString(), password.toStdString(), 400);
    Learner learner(server);
    Album album(learner, words);

    learner.comesTo("/login");
    for (const Scene &scene : beforeSigningIn()) album.take(scene);
    server.rows("update accounts set termsAgreedAt = null");
    Learner::tryToSignIn(*learner.app, email, password).detach();
    learner.comesTo("/consent");
    album.take({"consent", [](Learner &) {}});
    // a new account
    server.injectFault({.path = "/v1/words",
        .status = 200,
        .body = R"({"totalCount": 0, "words": []})",
        .times = 1});
    for (const char *key : {"consent-terms-checkbox", "consent-privacy-checkbox", "consent-submit"})
        learner.press(key);
    learner.comesTo("/welcome");
    learner.sees("welcome-starter-subscribe");
    for (const char *page : {"welcome", "welcome-word", "welcome-quiz"}) {
        album.take({page, [](Learner &) {}});
        learner.press("welcome-primary");
    }
    learner.press("tour-skip");
    learner.comesTo("/words");
    for (const Scene &scene : places(*learner.app)) album.take(scene);
    for (const auto scenes : {assistantScenes, wordScenes, practiceScenes, progressScenes,
             wordbookScenes, quizScenes, scanScenes, gameOcrScenes, basicsScenes, settingsScenes,
             assistantSetupScenes, tourScenes})
        for (const Scene &scene : scenes(server)) album.take(scene);
    album.take({"unverified-address", [&](Learner &learner) {
                    learner.app->router.go("/settings");
                    server.rows("update accounts set emailVerifiedAt = null");
                    learner.app->auth.loadSession().detach();
                    learner.sees("email-banner-dismiss");
                }});
}
