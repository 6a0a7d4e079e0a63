// What it costs to read the screen while a game is played: bench_screen
#include "core/lazy_library.h"
#include "core/message.h"
#include "game/played_game.h"
#include "host/screen/game_ocr_host_bridge.h"
#include "host/screen/screens.h"
#include "learner.h"
#include "quickest.h"
#include "result_of.h"
#include <cstdio>

static const QRect textBox(120, 800, 1040, 160);
static const QStringList lines{"駅前の喫茶店で待っていた。", "約束の時間まで、あと少し。",
    "武器屋の主人は、不機嫌そうに剣を磨いていた。", "深い森を抜けると、小さな村が見えてきた。",
    "電車がホームに滑り込んできた。ドアが開く。", "夕焼けに染まる教室で、二人きりになった。",
    "この先は危険だ。引き返すなら今のうちだぞ。"};

/// Counts the pictures that are taken.
class CountingCapturer : public ScreenCapturer {
public:
    explicit CountingCapturer(std::atomic<int> &pictures) : pictures_(pictures) {}
    bool hasChanged(const QRect &area) override { return capturer_->hasChanged(area); }
    QImage capture(const QRect &area) override { return ++pictures_, capturer_->capture(area); }
    bool hasWindowAt(QPoint place) override { return capturer_->hasWindowAt(place); }
    QList<OpenWindow> windows() override { return capturer_->windows(); }
    QImage captureWindow(const QString &id) override {
        return ++pictures_, capturer_->captureWindow(id);
    }

private:
    std::atomic<int> &pictures_;
    const std::unique_ptr<ScreenCapturer> capturer_{
        resolveFunction<ScreenCapturer *()>("system_screen", "openScreen")()};
};

static void readGame() {
    PlayedGame game({"full-screen", "still"});
    HostChannels channels;
    OcrService recognition(channels);
    std::atomic<int> pictures = 0;
    IdleReleasedWorker<ScreenCapturer> camera([&] { return new CountingCapturer(pictures); });
    RegionScanner scanner(camera, recognition);
    int texts = 0;
    QObject::connect(&scanner, &RegionScanner::read, [&] { ++texts; });
    scanner.start(textBox, std::chrono::milliseconds(750));
    QTest::qWait(3000);

    double longest = 0;
    for (const QString &line : lines) {
        const int known = texts;
        game.say(line);
        QElapsedTimer since;
        since.start();
        if (!waitUntil([&] { return texts > known; })) qFatal("%s is not read", qPrintable(line));
        longest = std::max(longest, double(since.elapsed()));
        QTest::qWait(1600);
    }
    std::printf(
        "From a new line on the screen to its text: %.0f ms, of which 750 are the interval, ratio "
        "%.2f (at most 1)\n",
        longest, std::max(0.0, longest - 750) / 400);
    const int before = pictures;
    QTest::qWait(5000);
    std::printf("Pictures taken of a screen that stands still: %d, ratio %d (at most 0)\n",
        pictures - before, pictures - before);
    scanner.stop();

    const std::unique_ptr<ScreenCapturer> other(
        resolveFunction<ScreenCapturer *()>("system_screen", "openScreen")());
    const double time = quickest([&] { other->capture(textBox); });
    std::printf("A picture of the text box: %.2f ms, ratio %.2f (at most 1)\n", time, time);
}

/// A window that rests is compared with how it was. No picture of it leaves the host, so there is
/// nothing to read.
static void compareWindow() {
    PlayedGame game({"still"});
    game.say(lines[0]);
    HostChannels channels;
    OcrService recognition(channels);
    IdleReleasedWorker<ScreenCapturer> camera(
        [] { return resolveFunction<ScreenCapturer *()>("system_screen", "openScreen")(); });
    const ProfileCapture capture(channels, camera, recognition);
    const auto ask = [&](const char *method, const QVariantMap &arguments) {
        return resultOf(channels.invoke("quelta/game-ocr", method, arguments));
    };
    const auto targets = *fromMessage<QList<GameProfileTarget>>(ask("listProfileTargets", {}));
    QVariantMap question{{"targetId", targets.last().id}, {"previousKeys", QVariantMap()},
        {"regions",
            toMessage(QList<GameProfileRegion>{
                {"text", 0.09, 0.72, 0.82, 0.23}, {"choices", 0.3, 0.2, 0.4, 0.3}})}};
    const auto look = [&] {
        return *fromMessage<QList<GameProfileFrame>>(ask("captureProfileRegions", question));
    };
    QVariantMap before;
    look();
    QTest::qWait(1000);  // until the game rests
    for (const GameProfileFrame &frame : look()) before[frame.id] = frame.frameKey;
    question["previousKeys"] = before;
    qsizetype pictures = 0;
    const double time = quickest([&] {
        for (const GameProfileFrame &frame : look()) pictures += !frame.picture().isEmpty();
    });
    std::printf(
        "Comparing two regions of a window that rests: %.1f ms, ratio %.2f (at most 1)\nPictures "
        "of it to be read: %d, ratio %d (at most 0)\n",
        time, time / 20, int(pictures), int(pictures));
}

/// The longest moment in which nothing else can happen, while the words of a line come into both
/// windows.
static void showWords() {
    DevServer server;
    Learner learner(server, Demo);
    const auto host = learner.app->platform.host;
    OcrService recognition(*host);
    GameOcrHostBridge bridge(*host, recognition, *learner.app->platform.preferences);
    learner.app->router.go("/game-ocr");
    host->invoke("quelta/game-ocr", "showOverlay").start();
    double longest = 1e9;
    int sequence = 100;
    for (int round = 0; round < 4; ++round) {
        double standstill = 0;
        for (const QString &line : lines) {
            host->publish("quelta/game-ocr/events",
                toEvent(GameOcrResult{
                    .status = "ok", .text = line, .code = "recognized", .sequence = ++sequence}));
            QElapsedTimer since;
            for (int i = 0; i < 150; ++i) {
                since.start();
                QCoreApplication::processEvents();
                standstill = std::max(standstill, double(since.nsecsElapsed()) / 1e6);
                QThread::msleep(2);
            }
        }
        longest = std::min(longest, standstill);
    }
    std::printf(
        "The words of a new line in two windows hold up the screen for %.1f ms, ratio %.2f (at "
        "most 1)\n",
        longest, longest / 8);
    learner.app.reset();
}

int main(int count, char **arguments) {
    VirtualScreen screen;
    QGuiApplication program(count, arguments);
    readGame();
    compareWindow();
    showWords();
}
