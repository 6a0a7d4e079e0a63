// Writes a picture of every page that exists: pictures <folder> [part of a name]
#include "learner.h"
#include "routes.h"

static const QString email = "minji.park@example.com", password = "kotoba42";

/// A page in a state worth looking at.
struct Scene {
    QString name;
    std::function<void(Learner &)> prepare;
};

static std::vector<Scene> beforeSigningIn() {
    const auto at = [](const QString &location) { return [=](Learner &learner) { learner.app->router.go(location); }; };
    return {
        {"login", at("/login")},
        {"login-failed", [](Learner &learner) {
             learner.app->router.go("/login");
             learner.type("login-email-input", email);
             learner.type("login-password-input", "wrong");
             learner.press("login-submit");
             learner.reads("notice", "");
         }},
        {"signup", at("/signup")},
        {"signup-with-errors", [](Learner &learner) {
             learner.app->router.go("/signup");
             learner.type("signup-password-input", "short");
             learner.type("signup-password-confirm-input", "other");
         }},
        {"verify-email", at("/verify-email")},
        {"forgot-password", at("/forgot-password")},
        {"forgot-password-sent", [](Learner &learner) {
             learner.app->router.go("/forgot-password");
             learner.type("forgot-password-email-input", email);
             learner.press("forgot-password-submit");
             learner.sees("forgot-password-resend");
         }},
    };
}

/// Opens a page anew and waits for what it loads.
static void open(Learner &learner, const QString &location) {
    Router &router = learner.app->router;
    router.go("/words");
    router.go(location);
    const QQuickItem *page = (router.root()->depth() > 1 ? *router.root() : router.tabStack(router.tab())).top()->item();
    auto *model = qobject_cast<ViewModel *>(page->property("model").value<QObject *>());
    if (!QTest::qWaitFor([=] { return !model || model->status() != ViewModel::Loading; }, 20000)) qWarning("%s still loads", qPrintable(location));
}

static std::vector<Scene> wordbooks(DevServer &server) {
    const auto id = [&](const char *name) { return QString::fromStdString(server.rows("select id from wordbooks where name = :name", {{"name", name}})[0]["id"]); };
    const auto scene = [](const QString &name, const QString &location, const QStringList &presses = {}) {
        return Scene{"wordbook-" + name, [=](Learner &learner) {
                         open(learner, location);
                         for (const QString &key : presses) learner.press(key);
                     }};
    };
    const QString own = "/wordbooks/" + id("회의 전에 한 번 더"), shared = id("드라마에서 들은 마음");
    return {
        scene("opened", own),
        scene("edited", own, {"wordbook-detail-edit-button"}),
        scene("filled", own + "/add-words"),
        scene("shared", "/wordbooks/browse", {shared}),
        scene("copied", "/wordbooks/browse", {shared, "import-copy-button"}),
        scene("of-the-service", "/wordbooks/browse", {"wordbook-browse-scope-system"}),
    };
}

/// What is found in a text.
static std::vector<Scene> scans() {
    const auto scan = [](Learner &learner) {
        learner.app->router.go("/words");
        learner.app->router.go("/words/scan-text", "昨日は友達と近所の喫茶店へ行きました。\n静かな店内で、窓際の席から桜並木が見えた。\nマスターが淹れてくれた珈琲は香りがよく、つい長居してしまった。");
        learner.sees("scan-word-tile-1");
    };
    const auto pressing = [=](const char *key) { return [=](Learner &learner) { scan(learner); learner.press(key); }; };
    return {{"words-scan-text-found", scan}, {"words-scan-text-source", pressing("scan-source-button")}, {"words-scan-text-levels", pressing("scan-jlpt-preset")}};
}

/// Every location of the route table whose page has arrived, with what a signed-in learner finds there.
static std::vector<Scene> places(const App &app) {
    std::vector<Scene> scenes;
    for (const Route &route : app.router.routes()) {
        static const QStringList without{"/splash", "/login", "/signup", "/verify-email", "/forgot-password", "/consent", "/welcome", "tabs"};
        if (route.page.isEmpty() || route.page == "Shell/LaterPage" || without.contains(route.path)) continue;
        QString path = route.path;
        for (const auto &[part, sample] : {std::pair(":script", "katakana"), {":scope", "hiragana"}, {":level", "n5"}}) path.replace(part, sample);
        scenes.push_back({path.mid(1).replace('/', '-').remove(':'), [path](Learner &learner) { open(learner, path); }});
    }
    return scenes;
}

/// What a beginner does.
static std::vector<Scene> basics(const QString &grammarPoint) {
    const auto at = [](const QString &location) { return [=](Learner &learner) { open(learner, "/settings/basics/" + location); }; };
    return {
        {"basics-strokes", [=](Learner &learner) {
             at("kana/katakana")(learner);
             learner.press("kana-cell-ヌ");
         }},
        {"basics-quiz-answered", [=](Learner &learner) {
             at("quiz/confusables")(learner);
             learner.press("quiz-choice-0");
         }},
        {"basics-romaji-quiz-wrong", [=](Learner &learner) {
             at("romaji-quiz")(learner);
             learner.type("romaji-quiz-field", "kakaka");
             learner.pressKey(Qt::Key_Return);
         }},
        {"basics-grammar-point", at("grammar/n5/" + grammarPoint)},
    };
}

class Album {
public:
    Album(Learner &learner, const QString &folder, const QString &only) : learner_(learner), folder_(folder), only_(only) { QDir().mkpath(folder); }

    void take(const Scene &scene) {
        if (!scene.name.contains(only_)) return;
        for (const auto language : {AppLocale::ko, AppLocale::en}) {
            learner_.app->settings.language.set(language).start();
            learner_.app->kit.notices.dismiss();  // what an earlier scene raised
            show(Appearance::Light, {1120, 820});
            scene.prepare(learner_);
            for (const QSize size : {QSize(1120, 820), QSize(960, 680)})
                for (const auto theme : {Appearance::Light, Appearance::Dark}) {
                    show(theme, size);
                    const QString name = QString("%1-%2-%3-%4.png").arg(scene.name, theme == Appearance::Dark ? "dark" : "light", languageCode(language)).arg(size.width());
                    learner_.window.grabWindow().save(folder_ + "/" + name);
                }
        }
    }

private:
    void show(Appearance::Mode theme, QSize size) {
        learner_.app->kit.appearance.setMode(theme);
        learner_.resize(size);
        QTest::qWait(300);
    }

    Learner &learner_;
    const QString folder_, only_;
};

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    const QStringList words = program.arguments();
    if (words.size() < 2) return fputs("pictures <folder> [part of a name]\n", stderr), 2;
    DevServer server;
    server.addAccount(email.toStdString(), password.toStdString(), 400);
    Learner learner(server);
    Album album(learner, words[1], words.value(2));

    learner.comesTo("/login");
    for (const Scene &scene : beforeSigningIn()) album.take(scene);
    server.rows("update accounts set termsAgreedAt = null");
    Learner::tryToSignIn(*learner.app, email, password).start();
    learner.comesTo("/consent");
    album.take({"consent", [](Learner &) {}});
    server.trouble({.path = "/v1/words", .status = 400, .times = 1});  // the welcome greets whom it doesn't know
    for (const char *key : {"consent-terms-checkbox", "consent-privacy-checkbox", "consent-submit"}) learner.press(key);
    learner.comesTo("/welcome");
    album.take({"welcome", [](Learner &) {}});
    learner.press("welcome-primary");
    learner.comesTo("/words");
    for (const Scene &scene : places(*learner.app)) album.take(scene);
    for (const Scene &scene : scans()) album.take(scene);
    album.take({"practice-turned", [](Learner &learner) {
         open(learner, "/words/random-practice");
         learner.press("practice-card");
     }});
    album.take({"practice-done", [](Learner &learner) {
         open(learner, "/words/random-practice");
         learner.press("practice-master");
         while (learner.sees("practice-advance") && !learner.find("practice-again")) learner.press("practice-advance");
     }});
    for (const Scene &scene : wordbooks(server)) album.take(scene);
    album.take({"adding-a-word-found", [](Learner &learner) {
         learner.app->router.go("/words");
         learner.app->router.push("/words/create?q=" + QUrl::toPercentEncoding("こうえん"));
         learner.sees("word-search-result-4");
     }});
    album.take({"adding-a-word-chosen", [](Learner &learner) {
         learner.app->router.go("/words");
         learner.app->router.push("/words/create?q=" + QUrl::toPercentEncoding("懐かしい"));
         learner.press("word-search-result-0");
     }});
    album.take({"adding-a-word-missing", [](Learner &learner) {
         learner.app->router.go("/words");
         learner.app->router.push("/words/create?q=" + QUrl::toPercentEncoding("ぬぬぬ"));
         learner.sees("word-search-no-results");
     }});
    album.take({"adding-a-word-by-hand", [](Learner &learner) {
         learner.app->router.go("/words/create");
         learner.press("word-search-handwriting");
     }});
    album.take({"choosing-wordbooks", [](Learner &learner) {
         learner.app->router.go("/words/create");
         learner.press("wordbook-picker-field");
     }});
    for (const Scene &scene : basics(server.rows("select id from grammar where slug = 'te-kara'")[0]["id"].get<std::string>().c_str())) album.take(scene);
    const auto word = [](const QString &doing) {
        return [=](Learner &learner) {
            learner.app->router.go("/words");
            learner.press("word-card-term");
            if (!doing.isEmpty()) learner.press(doing);
        };
    };
    album.take({"word", word({})});
    album.take({"word-being-changed", word("word-edit-button")});
    album.take({"word-into-wordbooks", word("word-detail-add-wordbook-button")});
    album.take({"settings-choosing-the-theme", [](Learner &learner) {
         learner.app->router.go("/settings");
         learner.press("settings-theme-row");
     }});
    album.take({"feedback", [](Learner &learner) {
         learner.app->router.go("/settings");
         learner.app->reports.showFeedbackSheet().start();
         learner.press("feedback-sheet-category-1");
     }});
    album.take({"unverified-address", [&](Learner &learner) {
         learner.app->router.go("/settings");
         server.rows("update accounts set emailVerifiedAt = null");
         learner.app->auth.loadSession().start();
         learner.sees("email-banner-dismiss");
     }});
}
