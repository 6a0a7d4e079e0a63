#include "domain/scan/segment_refiner.h"
#include "scenes.h"
#include "session.h"

static const QString text =
    "昨日は友達と近所の喫茶店へ行きました。\n静かな店内で、窓際の席から桜並木が見えた。\nマスターが"
    "淹れてくれた珈琲は香りがよく、つい長居してしまった。";

static void scanText(Learner &learner, const QString &text) {
    learner.app->session->service<SegmentRefiner>() = {};
    learner.app->router.go("/words");
    learner.app->router.go("/words/scan-text", text);
}

/// `answer` is the recognized text of the image.
static void scanPicture(Learner &learner, Task<QVariant> answer) {
    QFile sign(QFINDTESTDATA("../host/pictures/sign.jpg"));
    if (!sign.open(QIODevice::ReadOnly)) qFatal("There is no picture to scan");
    learner.app->platform.host->registerMethod(
        "quelta/ocr", "recognize", [answer](QVariantMap) { return answer; });
    learner.app->router.go("/words");
    learner.app->router.go("/words/scan", sign.readAll());
}

static Task<QVariant> read(QObject &, QStringList lines) {
    QVariantList answer;
    for (const QString &line : lines) answer += QVariantMap{{"text", line}};
    co_return answer;
}

Scenes scanScenes(DevServer &server) {
    const auto pressing = [](const QStringList &keys) {
        return [=](Learner &learner) {
            scanText(learner, text);
            learner.sees("scan-word-tile-1");
            for (const QString &key : keys) learner.press(key);
        };
    };
    static const Promise<QVariant> noLines;
    static const Promise<SegmentRefineResult> noTerms;
    return {
        {"words-scan-text-nothing",
            [](Learner &learner) {
                scanText(learner, "佐々木");
                learner.sees("scan-text-message");
            }},
        {"words-scan-text-found", pressing({})},
        {"words-scan-text-source", pressing({"scan-source-button"})},
        {"words-scan-text-levels", pressing({"scan-jlpt-preset"})},
        {"words-scan-text-discard", pressing({"scan-discard-button"})},
        {"words-scan-text-edit", pressing({"scan-edit-button"})},
        {"words-scan-text-refining",
            [](Learner &learner) {
                scanText(learner, {});
                learner.app->session->service<SegmentRefiner>() = {"Claude", "Anthropic",
                    [](QStringList, QString, std::stop_token) { return noTerms.wait(); }};
                learner.type("scan-text-input", text);
                learner.press("scan-text-submit-button");
                learner.reads("async-loading-label", "Claude");
            }},
        {"words-scan-text-added",
            [&server](Learner &learner) {
                server.rows(
                    "delete from words where term in ('茸', '炙る', '濯ぐ', '繕う', '障子')");
                scanText(learner, "茸を炙り、鍋を濯いで、障子を繕った。");
                learner.press("scan-select-all");
                server.injectFault({.method = "POST",
                    .path = "/v1/words",
                    .status = 409,
                    .body = R"({"code": "DUPLICATE_WORD"})",
                    .times = 1});
                server.injectFault(
                    {.method = "POST", .path = "/v1/words", .status = 500, .times = 1});
                learner.press("scan-add-button");
                learner.sees("scan-add-failed-button");
                server.clearFaults();
            }},
        {"words-scan-picture-read",
            [](Learner &learner) {
                scanPicture(learner, noLines.wait());
                learner.sees("scan-picture");
            }},
        {"words-scan-picture-found",
            [&server](Learner &learner) {
                server.rows("delete from words where term in ('方面', '右', '曲がる', '徒歩')");
                scanPicture(learner,
                    read(learner.window,
                        {"東京駅方面", "この先、右に曲がってください", "徒歩五分"}));
                learner.sees("scan-word-tile-1");
            }},
        {"words-scan-picture-empty",
            [](Learner &learner) {
                scanPicture(learner, read(learner.window, {}));
                learner.sees("scan-nothing");
            }},
    };
}
