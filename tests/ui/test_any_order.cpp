// Random actions while the server fails and the session expires. Detects access to destroyed
// objects. ROUNDS=10000 SEED=7 build/test/bin/test_any_order runs longer.
#include "assistive_technology.h"
#include "config/settings.h"
#include "features/wordbooks/wordbook_import_args.h"
#include "visible_items.h"
#include <QDesktopServices>

class TestAnyOrder : public QObject {
    Q_OBJECT
public slots:
    void browse(const QUrl &) {}
private slots:
    void initTestCase() { QDesktopServices::setUrlHandler("https", this, "browse"); }
    void cleanupTestCase() { QDesktopServices::unsetUrlHandler("https"); }
    void allPagesOpen();
    void everyPageFollowsTheLanguage();
    void controlsSayWhatTheyShow();
    void randomNavigation();
    void twoInstancesAtOnce();
};

/// Text from the server or a learner must not be interpreted as markup, which could load remote
/// images.
static void everyTextIsPlain(const QQuickItem &top) {
    for (const QQuickItem *item : top.childItems()) {
        const QVariant format = item->property("textFormat");
        QVERIFY2(!format.isValid() || format.toInt() == Qt::PlainText,
            qPrintable("Not the kit's Label: " + item->property("text").toString()));
        everyTextIsPlain(*item);
    }
}

/// What screen readers say when the focus enters the page.
static QString nameOfPage(const QQuickWindow &window) {
    const ScreenReader reader;
    for (QQuickItem *item = window.activeFocusItem(); item; item = item->parentItem()) {
        auto *part = QAccessible::queryAccessibleInterface(item);
        if (part && part->role() == QAccessible::LayeredPane) return part->text(QAccessible::Name);
    }
    return {};
}

/// A location for this route, with values for its parameters.
static QString placeOf(const Route &route) {
    static const QHash<QString, QString> samples{{":script", "hiragana"}, {":scope", "katakana"},
        {":level", "n5"}, {":date", "2026-01-02"}, {":milestone", "3"},
        {":requestId", "0123abcd-0123-4567-89ab-0123456789ab"}};
    QStringList parts = route.path.split('/');
    for (QString &part : parts)
        if (part.startsWith(':')) part = samples.value(part, "42");
    return parts.join('/');
}

void TestAnyOrder::allPagesOpen() {
    failOnWarnings();
    DevServer server;
    server.addAccount("a@b.c", "kotoba42");
    Learner learner(server);
    QVERIFY(learner.comeIn("a@b.c", "kotoba42"));
    for (const Route &route : learner.app->router.routes()) {
        if (route.path == "tabs") continue;
        const QString location = placeOf(route);
        learner.app->router.go(location,
            route.path == "/wordbooks/browse/:id" ? QVariant::fromValue(WordbookImportArgs())
                                                  : QVariant());
        static const QStringList entries{"/splash", "/login", "/signup", "/verify-email",
            "/forgot-password", "/consent", "/welcome", "/words/scan/edit",
            "/settings/quiz-history/2026-01-02/practice"};
        const bool leadsElsewhere = route.page.isEmpty() || entries.contains(location);
        QVERIFY2(leadsElsewhere || learner.location() == location,
            qPrintable(location + " led to " + learner.location()));
        QTest::qWait(5);
        everyTextIsPlain(*learner.app->view());
        // a missing wordbook, and a spinner
        static const QStringList untitled{"/wordbooks/42", "/words/share"};
        QVERIFY2(untitled.contains(location) || !nameOfPage(learner.window).isEmpty(),
            qPrintable(location));
    }
    for (const char *nonsense : {"/no/such/place?secret", "tabs", "words", ""}) {
        QTest::ignoreMessage(QtWarningMsg, QRegularExpression("^There is no page [^?]*$"));
        learner.app->router.go(nonsense);
        QCOMPARE(learner.location(), "/words");
    }
}

/// All Korean texts, also those that a card shows once it is turned.
static QStringList koreanOf(const Learner &learner) {
    static const QRegularExpression korean("[가-힣]");
    QStringList found;
    for (const QQuickItem *item : visibleIn(*learner.app->view())) {
        const QMetaObject &kind = *item->metaObject();
        for (int i = 0; i < kind.propertyCount(); ++i) {
            const QMetaProperty each = kind.property(i);
            const bool mayBeText =
                each.typeId() == QMetaType::QString || each.typeId() == QMetaType::QVariant;
            const QString text = mayBeText ? each.read(item).toString() : QString();
            if (text.contains(korean)) found += text;
        }
    }
    return found;
}

/// A page that is open during a change of language then reads like one that is opened afterwards.
/// In both, what learners have written stays Korean.
void TestAnyOrder::everyPageFollowsTheLanguage() {
    DevServer server;
    Learner changing(server, Demo), english(server);
    QVERIFY(english.comeIn("demo@example.com", "kotoba42"));
    server.rows("update words set notes = null");  // random practice may show one
    const auto speak = [](const Learner &learner, AppLocale language) {
        learner.app->settings->language.set(language).detach();
    };
    speak(english, AppLocale::en);
    for (const Route &route : changing.app->router.routes()) {
        // needs an argument, or reads its cards to the end in the language that it began with
        if (QStringList{"tabs", "/wordbooks/browse/:id", "/words/listen"}.contains(route.path))
            continue;
        speak(changing, AppLocale::ko);
        changing.app->router.go(placeOf(route));
        QVERIFY2(waitUntil([&] { return isLoaded(changing); }), qPrintable(route.path));
        speak(changing, AppLocale::en);
        english.app->router.go(placeOf(route));
        const bool isTranslated =
            waitUntil([&] { return isLoaded(english) && koreanOf(changing) == koreanOf(english); });
        QVERIFY2(isTranslated, qPrintable(route.path + ": " + koreanOf(changing).join(", ")));
    }
}

/// Texts inside of a control that screen readers leave out when it gets the focus. Single letters
/// are pictures, and what a toggle reveals is announced.
static QStringList unsaidBy(const QQuickItem &control) {
    const auto *part = QAccessible::queryAccessibleInterface(const_cast<QQuickItem *>(&control));
    if (!part || part->state().checked) return {};
    const QString said =
        part->text(QAccessible::Name) + '\n' + part->text(QAccessible::Description);
    QStringList unsaid;
    for (const QQuickItem *item : visibleIn(control)) {
        const QString text = item->inherits("QQuickText") ? item->property("text").toString() : "";
        const QQuickItem *owner = item;
        while (!owner->inherits("QQuickAbstractButton")) owner = owner->parentItem();
        if (owner == &control && text.size() > 1 && !said.contains(text)) unsaid += text;
    }
    return unsaid;
}

void TestAnyOrder::controlsSayWhatTheyShow() {
    DevServer server;
    Learner learner(server, Demo);
    const ScreenReader reader;
    for (const Route &route : learner.app->router.routes()) {
        if (route.path == "tabs") continue;
        learner.app->router.go(placeOf(route));
        QVERIFY2(waitUntil([&] { return isLoaded(learner); }), qPrintable(route.path));
        for (const QQuickItem *item : visibleIn(*learner.app->view())) {
            if (!item->inherits("QQuickAbstractButton") || !item->activeFocusOnTab()) continue;
            const QStringList unsaid = unsaidBy(*item);
            QVERIFY2(unsaid.isEmpty(), qPrintable(route.path + ": " + unsaid.join(", ")));
        }
    }
}

void TestAnyOrder::randomNavigation() {
    const int rounds = std::max(400, qEnvironmentVariableIntValue("ROUNDS"));
    DevServer server;
    server.addAccount("a@b.c", "kotoba42");
    Learner learner(server);
    QRandomGenerator dice(quint32(qEnvironmentVariableIntValue("SEED")));
    const auto oneOf = [&](const auto &all) { return all[dice.bounded(int(all.size()))]; };
    QVERIFY(learner.comeIn("a@b.c", "kotoba42"));  // the features are loaded after the sign-in
    QStringList places;
    for (const Route &route : learner.app->router.routes())
        if (route.path != "tabs") places += placeOf(route);
    std::ranges::shuffle(places, dice);
    QSet<QString> reached;
    int visits = 0;
    const auto nextPlace = [&] { return places[visits++ % places.size()]; };
    const QList<Qt::Key> keys{Qt::Key_Tab, Qt::Key_Backtab, Qt::Key_Return, Qt::Key_Space,
        Qt::Key_Escape, Qt::Key_Left, Qt::Key_Down, Qt::Key_A};
    int pressed = 0;
    for (int round = 0; round < rounds; ++round) {
        switch (dice.bounded(28)) {
        case 0:
            server.injectFault({.status = oneOf(QList<int>{200, 400, 401, 403, 500}),
                .times = 1 + dice.bounded(3)});
            break;
        case 1:
            server.injectFault({.delay = std::chrono::milliseconds(dice.bounded(60)),
                .drop = dev::Fault::BeforeWork,
                .times = 1});
            break;
        case 2: server.clearFaults(); break;
        case 3: server.forward(std::chrono::minutes(dice.bounded(40))); break;
        case 4:
        case 24:
        case 25: learner.app->router.go(nextPlace()); break;
        case 5:
        case 26:
        case 27: learner.app->router.push(nextPlace()); break;
        case 6: learner.app->router.pop(); break;
        case 7:
        case 8: Learner::tryToSignIn(*learner.app, "a@b.c", "kotoba42").detach(); break;
        case 9: learner.app->auth.loadSession().detach(); break;
        case 10: learner.resize({300 + dice.bounded(2000), 300 + dice.bounded(1000)}); break;
        case 11:
            if (dice.bounded(10) == 0) learner.start(nextPlace());
            break;
        case 12:
            if (dice.bounded(20) == 0) server.rows("update accounts set termsAgreedAt = null");
            break;
        case 13:
            for (const char *field :
                {"login-email-input", "signup-email-input", "forgot-password-email-input"})
                if (learner.find(field)) learner.type(field, "a@b.c");
            for (const char *field :
                {"login-password-input", "signup-password-input", "signup-password-confirm-input"})
                if (learner.find(field))
                    learner.type(field, dice.bounded(3) ? "kotoba42" : "<b>no</b>");
            break;
        case 14:
        case 15: learner.pressKey(oneOf(keys)); break;
        default: {
            const auto controls = learner.controls();
            if (controls.isEmpty()) break;
            learner.press(*oneOf(controls));
            ++pressed;
        }
        }
        if (dice.bounded(3)) QTest::qWait(dice.bounded(12));
        reached += learner.location();
    }
    qInfo("%d steps, %d presses, %zu requests, %d places of %d", rounds, pressed,
        server.requests().size(), int(reached.size()), int(places.size()));
    QVERIFY(pressed > rounds / 20 && reached.size() > places.size() / 3);
}

void TestAnyOrder::twoInstancesAtOnce() {
    DevServer here, there;
    here.addAccount("here@b.c", "kotoba42");
    there.addAccount("there@b.c", "kotoba42");
    Learner one(here), other(there);
    QVERIFY(one.comeIn("here@b.c", "kotoba42"));
    QVERIFY(other.comeIn("there@b.c", "kotoba42"));
    other.app->texts.setLocale(AppLocale::en);
    QCOMPARE(one.app->auth.state().user.email, "here@b.c");
    QCOMPARE(other.app->auth.state().user.email, "there@b.c");
    QCOMPARE(one.textOf("desktop-navigation-0"), "단어");
    QCOMPARE(other.textOf("desktop-navigation-0"), "Words");
    one.app->auth.signOut().detach();
    QVERIFY(one.comesTo("/login"));
    QCOMPARE(other.location(), "/words");
}

QTEST_MAIN(TestAnyOrder)
#include "test_any_order.moc"
