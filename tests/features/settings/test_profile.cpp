#include "data/repositories/profile_repository.h"
#include "features/settings/profile/google_link.h"
#include "features/settings/profile/photo_crop.h"
#include "learner.h"
#include "native/file_chooser.h"
#include "result_of.h"
#include "session.h"
#include <QAccessible>
#include <QClipboard>
#include <QPainter>

class TestProfile : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void aSquareOfThePhotoIsSeenEverywhere();
    void theSquareStaysOnThePhoto();
    void notEveryFileIsAPhoto_data();
    void notEveryFileIsAPhoto();
    void aRefusedPictureSaysWhy();
    void whatIsTypedStaysUntilItIsSaved();
    void takesTheNicknameBack();
    void keepsTheNicknameOfAnotherDevice();
    void loadsTheLevelOnceThereIsAConnection();
    void changesThePassword();
    void changesThePasswordAlthoughTheResponseIsLost();
    void changesNobodyElsesPassword();
    void linksAGoogleAccount();
    void cleanupTestCase() { learner_.reset(); }

private:
    void fillPasswords(const QString &current, const QString &next, const QString &again);
    bool says(const QString &text) { return learner_->reads("notice", text); }
    QString saved(const QImage &image, const char *name) {
        const QString path = folder_.filePath(name);
        return image.save(path) ? path : QString();
    }

    Desktop desktop_;
    FileChooser chooser_{desktop_};
    DevServer server_;
    QTemporaryDir folder_;
    std::unique_ptr<Learner> learner_;
};

/// An image with a red left and a blue right half.
static QImage twoColours(QSize size) {
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::red);
    QPainter(&image).fillRect(QRect(size.width() / 2, 0, size.width(), size.height()), Qt::blue);
    return image;
}

void TestProfile::initTestCase() {
    server_.addAccount("minji@example.com", "kotoba42");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("minji@example.com", "kotoba42"));
    learner_->app->texts.setLocale(AppLocale::en);
}

void TestProfile::init() {
    server_.clearFaults();
    learner_->app->kit.notices.dismiss();
    learner_->app->router.go("/settings");
    learner_->app->router.push("/settings/profile");
}

void TestProfile::aSquareOfThePhotoIsSeenEverywhere() {
    chooser_.file = saved(twoColours({600, 400}), "photo.png");
    learner_->pressTwice("profile-avatar");
    QVERIFY(learner_->sees("crop-stage"));
    QCOMPARE(chooser_.opened, 1);

    // Rotates to the right, so that red is above blue, then moves the square up as far as possible
    learner_->press("crop-rotate-right");
    const QPoint middle = learner_->press("crop-stage");
    QTest::mousePress(&learner_->window, Qt::LeftButton, {}, middle);
    QTest::mouseMove(&learner_->window, middle - QPoint(0, 900));
    QTest::mouseRelease(&learner_->window, Qt::LeftButton, {}, middle - QPoint(0, 900));
    learner_->press("crop-done");
    QVERIFY(says("Photo updated"));

    const auto rows = server_.rows("select picture from avatars");
    const auto &stored = rows[0]["picture"].get_binary();
    const QImage picture = QImage::fromData(stored.data(), int(stored.size()), "JPEG");
    QCOMPARE(picture.size(), QSize(400, 400));
    QVERIFY(picture.pixelColor(200, 290).red() > 200);
    QVERIFY(picture.pixelColor(200, 310).blue() > 200);
    QTRY_VERIFY(learner_->find("avatar-picture")->property("there").toBool());
}

void TestProfile::theSquareStaysOnThePhoto() {
    PhotoCrop crop(twoColours({600, 400}));
    const struct {
        std::function<void()> step;
        QRectF square;
    } cases[] = {
        {[&] { crop.moveTo({0, 0}); }, {0, 0, 400, 400}},
        {[&] { crop.pull(PhotoCrop::BottomRight, {150, 250}); }, {0, 0, 200, 200}},
        {[&] { crop.pull(PhotoCrop::TopLeft, {-500, -500}); }, {0, 0, 200, 200}},
        {[&] { crop.moveTo({1000, 1000}); }, {400, 200, 200, 200}},
        {[&] { crop.pull(PhotoCrop::BottomLeft, {590, 210}); }, {520, 200, 80, 80}},
        {[&] { crop.grab({515, 205}, 20), crop.drag({475, 165}); }, {480, 160, 120, 120}},
        {[&] { crop.grab({550, 200}, 20), crop.drag({560, 240}); }, {480, 200, 120, 120}},
        {[&] { crop.pull(PhotoCrop::BottomLeft, {590, 210}); }, {520, 200, 80, 80}},
        {[&] { crop.turn(1); }, {120, 520, 80, 80}},
        {[&] { crop.zoom(100); }, {0, 200, 400, 400}},
        {[&] { crop.reset(); }, {100, 0, 400, 400}},
    };
    for (const auto &[step, square] : cases) {
        step();
        QCOMPARE(crop.state().cut.frame, square);
    }
}

void TestProfile::notEveryFileIsAPhoto_data() {
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("notice");  // or empty if the image is accepted
    const auto write = [this](const char *name, const QByteArray &content) {
        QFile file(folder_.filePath(name));
        file.open(QFile::WriteOnly);
        file.write(content);
        return file.fileName();
    };
    const QString unsupported = "That file type isn't supported. Use JPG, PNG, or WebP.";
    QTest::newRow("40 million pixels") << saved(twoColours({8000, 5000}), "large.jpg") << "";
    QTest::newRow("40 million pixels, unpacked at once")
        << saved(twoColours({8000, 5000}), "large.png") << "";
    QTest::newRow("40 million pixels, unpacked before they are scaled")
        << saved(twoColours({8000, 5000}), "large.webp") << "";
    QTest::newRow("one pixel") << saved(twoColours({1, 1}), "small.png") << "";
    QTest::newRow("a thread") << saved(twoColours({20000, 1}), "thread.png") << "";
    QTest::newRow("a renamed text") << write("letter.jpg", "Dear Minji,") << unsupported;
    QTest::newRow("nothing inside") << write("empty.png", "") << unsupported;
    QTest::newRow("a drawing")
        << write("drawing.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'/>")
        << unsupported;
    QTest::newRow("gone meanwhile")
        << folder_.filePath("gone.jpg") << "Couldn't upload your photo. Try again.";
    QTest::newRow("thought better of it") << "" << "-";
}

void TestProfile::notEveryFileIsAPhoto() {
    QFETCH(QString, file);
    QFETCH(QString, notice);
    chooser_.file = file;
    const auto before = server_.requests("POST", "/v1/profile/avatar").size();
    learner_->press("profile-avatar");
    if (notice.isEmpty()) {
        learner_->press("crop-cancel");
    } else if (notice != "-") {
        QVERIFY(says(notice));
    }
    QTRY_VERIFY(learner_->find("profile-avatar")->isEnabled());
    QVERIFY(!learner_->find("crop-stage") || notice.isEmpty());
    QCOMPARE(server_.requests("POST", "/v1/profile/avatar").size(), before);
}

void TestProfile::aRefusedPictureSaysWhy() {
    const struct {
        int status;
        const char *sentence;
    } refusals[] = {{413, "That photo is too large. Try a smaller one."},
        {400, "That file type isn't supported."}, {500, "Couldn't upload your photo. Try again."}};
    chooser_.file = saved(twoColours({40, 40}), "photo.png");
    for (const auto &refusal : refusals) {
        server_.injectFault({.path = "/v1/profile/avatar", .status = refusal.status, .times = 1});
        learner_->press("profile-avatar");
        learner_->press("crop-done");
        QVERIFY(says(refusal.sentence));
    }
}

void TestProfile::whatIsTypedStaysUntilItIsSaved() {
    server_.injectFault({.method = "PUT", .path = "/v1/profile", .status = 500, .times = 1});
    server_.injectFault({.method = "PUT", .drop = dev::Fault::AfterWork, .times = 1});
    learner_->type("profile-nickname-input", " 민지 ");
    learner_->press("profile-jlpt-field");
    learner_->press("word-form-jlpt-1");
    for (const char *outcome : {"Couldn't save", "Saved"}) {
        learner_->press("profile-save-button");
        QVERIFY(says(outcome));
        QCOMPARE(learner_->textOf("profile-nickname-input"), " 민지 ");
    }
    QCOMPARE(server_.requests("PUT", "/v1/profile").back().body,
        R"({"avatarUrl":null,"jlptLevel":1,"nickname":"민지","studyPurpose":null})");
    QCOMPARE(learner_->app->auth.state().user.nickname, "민지");
    // unchanged
    QCOMPARE(
        server_.rows("select count(*) as n from accounts where avatarUrl is not null")[0]["n"], 1);
}

/// Although the last answer was lost, so that the server has another name.
void TestProfile::takesTheNicknameBack() {
    const auto save = [this](const char *nickname) {
        learner_->type("profile-nickname-input", nickname);
        learner_->press("profile-save-button");
    };
    const auto stored = [this] {
        return server_.rows("select nickname from accounts where email = 'minji@example.com'")[0];
    };
    save("Minji");
    QVERIFY(says("Saved"));
    server_.injectFault({.method = "PUT", .drop = dev::Fault::AfterWork, .times = 2});
    save("Somebody");
    QVERIFY(says("may be done already"));
    QCOMPARE(stored()["nickname"], "Somebody");
    save("Minji");
    QVERIFY(says("Saved"));
    QCOMPARE(stored()["nickname"], "Minji");

    server_.injectFault({.method = "PUT", .drop = dev::Fault::AfterWork, .times = 2});
    save("Somebody");
    QVERIFY(says("may be done already"));
    learner_->type("profile-nickname-input", "Minji");  // before the page knows what was saved
    learner_->app->auth.loadSession().detach();
    QTRY_COMPARE(learner_->app->auth.state().user.nickname.value_or(""), "Somebody");
    QCOMPARE(learner_->textOf("profile-nickname-input"), "Minji");
}

void TestProfile::keepsTheNicknameOfAnotherDevice() {
    const auto stored = [this] {
        return QString::fromStdString(server_
                .rows("select jlptLevel, nickname from accounts where "
                      "email = 'minji@example.com'")[0]
                .dump());
    };
    server_.rows("update accounts set jlptLevel = 3, nickname = 'Min'");
    learner_->app->router.go("/settings");
    learner_->app->router.push("/settings/profile");
    QTRY_COMPARE(learner_->textOf("profile-nickname-input"), "Min");
    server_.rows("update accounts set nickname = 'Ji'");
    learner_->press("profile-jlpt-field");
    learner_->press("word-form-jlpt-2");
    learner_->press("profile-save-button");
    QVERIFY(says("Saved"));
    QCOMPARE(stored(), R"({"jlptLevel":2,"nickname":"Ji"})");
    QTRY_COMPARE(learner_->textOf("profile-nickname-input"), "Ji");

    server_.rows("update accounts set jlptLevel = 4");
    learner_->type("profile-nickname-input", "");
    learner_->pressKey(Qt::Key_Backspace);
    learner_->press("profile-save-button");
    QTRY_COMPARE(stored(), R"({"jlptLevel":4,"nickname":null})");
}

void TestProfile::loadsTheLevelOnceThereIsAConnection() {
    server_.rows("update accounts set jlptLevel = 2");
    server_.injectFault({.path = "/v1/profile", .drop = dev::Fault::BeforeWork});
    learner_->app->router.go("/settings");
    learner_->app->router.push("/settings/profile");
    const QQuickItem *level = learner_->find("profile-jlpt-field");
    QTRY_COMPARE(level->property("hint").toString(), "Failed to load");
    server_.clearFaults();
    QTRY_COMPARE(level->property("value").toString(), "N2");

    // what was saved before the level arrived is saved
    learner_->app->router.go("/settings");
    using namespace std::chrono_literals;
    server_.injectFault({.method = "GET", .path = "/v1/profile", .delay = 300ms, .times = 1});
    server_.injectFault({.method = "PUT", .path = "/v1/profile", .delay = 600ms, .times = 1});
    learner_->app->router.push("/settings/profile");
    learner_->type("profile-nickname-input", "Min");
    learner_->press("profile-save-button");
    QVERIFY(says("Saved"));
    learner_->app->router.back();
    QTRY_VERIFY(!learner_->find("profile-nickname-input"));
}

void TestProfile::fillPasswords(const QString &current, const QString &next, const QString &again) {
    if (!current.isEmpty()) learner_->type("change-password-current-input", current);
    learner_->type("change-password-new-input", next);
    learner_->type("change-password-confirm-input", again);
}

void TestProfile::changesThePasswordAlthoughTheResponseIsLost() {
    learner_->press("profile-password-row");
    fillPasswords("kotoba42", "kotoba43", "kotoba43");
    server_.injectFault({.path = "/v1/auth/password", .drop = dev::Fault::AfterWork, .times = 1});
    learner_->press("change-password-submit");
    QVERIFY(says("Password changed"));
    QTRY_COMPARE(learner_->location(), "/settings/profile");

    learner_->press("profile-password-row");
    fillPasswords("kotoba43", "kotoba42", "kotoba42");
    server_.injectFault({.path = "/v1/auth/password", .drop = dev::Fault::AfterWork});
    learner_->press("change-password-submit");
    QVERIFY(says("The server didn't answer, so your password may be changed already."));
    server_.clearFaults();
    learner_->press("quelta-header-back");
    learner_->press("quelta-confirm-accept");
    learner_->press("profile-password-row");
    fillPasswords("kotoba43", "kotoba42", "kotoba42");
    learner_->press("change-password-submit");
    QVERIFY(says("Password changed"));
}

/// Somebody else has signed in when the response turns out to be lost.
void TestProfile::changesNobodyElsesPassword() {
    server_.addAccount("next@example.com", "kotoba42");
    learner_->press("profile-password-row");
    fillPasswords("kotoba42", "kotoba43", "kotoba43");
    const auto sent = [this] { return server_.requests("POST", "/v1/auth/password").size(); };
    const size_t before = sent();
    server_.injectFault({.path = "/v1/auth/password",
        .delay = std::chrono::seconds(2),
        .drop = dev::Fault::BeforeWork});
    learner_->press("change-password-submit");
    QTRY_COMPARE(sent(), before + 1);
    resultOf(learner_->app->auth.signOut());
    QVERIFY(learner_->comeIn("next@example.com", "kotoba42"));
    QTest::qWait(2500);
    QCOMPARE(sent(), before + 1);
    resultOf(learner_->app->auth.signOut());
    QVERIFY(learner_->comeIn("minji@example.com", "kotoba42"));
}

void TestProfile::changesThePassword() {
    learner_->press("profile-password-row");
    const struct {
        const char *next, *again;
        bool enough;
    } forms[] = {{"kotoba4", "kotoba4", false}, {"kotobako", "kotobako", false},
        {"20260102", "20260102", false}, {"kotoba43", "Kotoba43", false},
        {"kotoba43", "kotoba43 ", false}, {"kotoba43", "", false}, {"kotoba43", "kotoba43", true}};
    for (const auto &form : forms) {
        fillPasswords("wrong", form.next, form.again);
        QVERIFY2(learner_->find("change-password-submit")->isEnabled() == form.enough, form.again);
    }
    learner_->press("change-password-submit");
    QTRY_COMPARE(
        QAccessible::queryAccessibleInterface(learner_->find("change-password-current-input"))
            ->text(QAccessible::Description),
        "Current password doesn't match");
    QCOMPARE(learner_->app->kit.notices.text(), "");
    learner_->type("right");  // without a press on the field
    QCOMPARE(learner_->textOf("change-password-current-input"), "right");
    QCOMPARE(learner_->textOf("change-password-current-input-message"), "");

    server_.injectFault({.drop = dev::Fault::BeforeWork});
    fillPasswords("kotoba42", "kotoba43", "kotoba43");
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(says("Couldn't change your password."));
    server_.clearFaults();

    learner_->type("change-password-current-input", "");
    QGuiApplication::clipboard()->setText("kotoba42\n");
    QTest::keySequence(&learner_->window, QKeySequence::Paste);
    learner_->press("change-password-submit");
    QVERIFY(says("Password changed"));
    QCOMPARE(learner_->location(), "/settings/profile");

    // An account without a password
    server_.rows("update accounts set passwordHash = null");
    resultOf(learner_->app->auth.loadSession());
    QCOMPARE(learner_->textOf("profile-password-row"), "Set password");
    QVERIFY(!learner_->find("profile-google-link-button"));
    learner_->press("profile-password-row");
    QVERIFY(!learner_->find("change-password-current-input"));
    fillPasswords("", "kotoba42", "kotoba42");
    learner_->press("change-password-submit");
    QVERIFY(learner_->comesTo("/settings/profile"));
    QCOMPARE(server_.requests("POST", "/v1/auth/password").back().body,
        R"({"currentPassword":null,"newPassword":"kotoba42"})");
    QCOMPARE(learner_->textOf("profile-password-row"), "Change password");
}

void TestProfile::linksAGoogleAccount() {
    learner_->press("profile-google-link-button");
    QVERIFY(says("Available in production only"));

    server_.addAccount("other@example.com", "kotoba42");
    server_.rows("update accounts set googleSubject = 'taken' where email = 'other@example.com'");
    server_.rows(
        "insert into identityTokens (provider, token, subject, email) values ('google', 'mine', "
        "'minji', 'm@example.com'), ('google', 'other', 'taken', 'o@example.com')");
    const auto confirm = [this](const QString &token, const QString &password) {
        App &app = *learner_->app;
        if (!learner_->find("google-link-password-input"))
            app.router
                .ask("Settings/Profile/GoogleLinkSheet", {},
                    std::make_unique<GoogleLinkForm>(
                        app.auth, app.session->service<ProfileRepository>(), app.ui, token))
                .detach();
        learner_->type("google-link-password-input", password);
        learner_->press("google-link-confirm-button");
    };
    confirm("expired", "kotoba42");
    QVERIFY(says("Your Google sign-in expired."));
    QTRY_VERIFY(!learner_->find("google-link-password-input"));
    confirm("other", "kotoba42");
    QVERIFY(says("This Google account is already linked to another Quelta account."));
    QTRY_VERIFY(!learner_->find("google-link-password-input"));

    confirm("mine", "wrong");
    QTRY_COMPARE(QAccessible::queryAccessibleInterface(learner_->find("google-link-password-input"))
                     ->text(QAccessible::Description),
        "Incorrect password");
    server_.injectFault({.path = "/v1/profile/google-link", .status = 409, .times = 1});
    confirm("mine", "kotoba42");
    QVERIFY(says("Couldn't link your Google account."));
    confirm("mine", "kotoba42");
    QVERIFY(says("Google account linked"));
    QTRY_VERIFY(!learner_->find("google-link-password-input"));
    QVERIFY(!learner_->find("profile-google-link-button"));
}

QTEST_MAIN(TestProfile)
#include "test_profile.moc"
