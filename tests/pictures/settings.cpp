#include "data/repositories/profile_repository.h"
#include "features/settings/profile/photo_crop.h"
#include "scenes.h"
#include "session.h"
#include "speech/packs/voice_packs.h"
#include "ui/reports/report_sheets.h"
#include <QBuffer>
#include <QPainter>

/// A landscape with a sun above a lake.
static QImage photo() {
    QImage image(960, 640, QImage::Format_RGB32);
    QLinearGradient sky(0, 0, 0, 640);
    for (const auto &[place, colour] : {std::pair(0.0, "#4A4A7A"), {0.35, "#B5607A"},
             {0.6, "#F0A868"}, {0.61, "#D9A070"}, {1.0, "#5A4E7A"}})
        sky.setColorAt(place, colour);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.fillRect(image.rect(), sky);
    painter.setBrush(QColor("#FFF0C8"));
    painter.drawEllipse(QPointF(560, 250), 56, 56);
    painter.setBrush(QColor("#4E4668"));
    painter.drawPolygon(QPolygonF{{0, 384}, {200, 290}, {330, 330}, {470, 270}, {700, 384}});
    return image;
}

static Task<> giveAvatar(App &app) {
    QByteArray file;
    QBuffer buffer(&file);
    photo().copy(240, 40, 560, 560).save(&buffer, "JPEG");
    co_await app.session->service<ProfileRepository>().uploadAvatar(file);
    co_await app.auth.loadSession();
}

Scenes settingsScenes(DevServer &server) {
    const auto at = [](const QString &location) {
        return [=](Learner &learner) { open(learner, location); };
    };
    return {
        {"profile-with-a-photo",
            [&](Learner &learner) {
                giveAvatar(*learner.app).detach();
                server.rows(
                    "update accounts set googleSubject = 'minji' where email like 'minji%'");
                open(learner, "/settings/profile");
            }},
        {"profile-cropping",
            [](Learner &learner) {
                open(learner, "/settings/profile");
                auto crop = std::make_unique<PhotoCrop>(photo());
                crop->zoom(0.775);
                learner.app->router.ask("Settings/Profile/PhotoCropPage", {}, std::move(crop))
                    .detach();
            }},
        {"password-with-errors",
            [](Learner &learner) {
                open(learner, "/settings/password");
                learner.type("change-password-current-input", "secret");
                learner.type("change-password-new-input", "short");
                learner.type("change-password-confirm-input", "other");
            }},
        {"survey-after-a-month", at("/settings/survey/30")},
        {"survey-being-due",
            [&](Learner &learner) {
                server.rows("delete from surveys");
                learner.app->router.go("/words");
            }},
        {"voices-ready-and-paused",
            [](Learner &learner) {
                open(learner, "/settings/read-aloud");
                learner.app->voicePacks.characters.install();
                (void)QTest::qWaitFor(
                    [&] {
                        return learner.app->voicePacks.characters.status() ==
                            VoicePackStatus::ready;
                    },
                    30000);
                learner.app->voicePacks.korean.install();
                learner.app->voicePacks.korean.pause();
                QTest::qWait(500);
                // scroll it into view
                if (learner.sees("read-aloud-korean-pack-cancel"))
                    learner.find("read-aloud-korean-pack-cancel")->forceActiveFocus();
                learner.press("read-aloud-korean-pack-cancel");
                learner.press("quelta-confirm-cancel");
            }},
        {"danger-zone-asking",
            [](Learner &learner) {
                open(learner, "/settings/danger-zone");
                learner.press("danger-delete-account-button");
            }},
        {"extension-connecting",
            [&](Learner &learner) {
                const std::string id = "0b1c7d1e-1111-4222-8333-123456789abc";
                server.rows(
                    "insert or replace into extensionRequests (requestId, clientName, userCode, "
                    "expiresAt) values (:id, 'Browser', 'QK7-42M', '9999-12-31T00:00:00Z')",
                    {{"id", id}});
                open(learner, "/settings/extension-connect/" + QString::fromStdString(id));
            }},
        {"settings-choosing-the-theme",
            [](Learner &learner) {
                learner.app->router.go("/settings");
                learner.press("settings-theme-row");
            }},
        {"feedback-found",
            [](Learner &learner) {
                open(learner, "/settings/report-history");
                learner.press("feedback-history-kind-open");
                learner.press("feedback-history-kind-select-dictionary");
            }},
        {"feedback",
            [](Learner &learner) {
                learner.app->router.go("/settings");
                learner.app->reports->showFeedbackSheet().detach();
                learner.press("feedback-sheet-category-1");
            }},
    };
}
