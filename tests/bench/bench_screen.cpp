// The cost of reading the screen during a game.
#include "core/lazy_library.h"
#include "core/message.h"
#include "game/played_game.h"
#include "host/screen/game_ocr_host_bridge.h"
#include "host/screen/screens.h"
#include "learner.h"
#include "measure.h"
#include "result_of.h"
#include <QScreen>

static const QRect textBox(120, 800, 1040, 160);
static const QStringList lines{"駅前の喫茶店で待っていた。", "約束の時間まで、あと少し。",
    "武器屋の主人は、不機嫌そうに剣を磨いていた。", "深い森を抜けると、小さな村が見えてきた。",
    "電車がホームに滑り込んできた。ドアが開く。", "夕焼けに染まる教室で、二人きりになった。",
    "この先は危険だ。引き返すなら今のうちだぞ。"};

static std::unique_ptr<ScreenCapturer> openCapturer() {
    return std::unique_ptr<ScreenCapturer>(
        resolveFunction<ScreenCapturer *()>("system_screen", "openScreen")());
}

/// Counts the captured images.
class CountingCapturer : public ScreenCapturer {
public:
    explicit CountingCapturer(std::atomic<int> &pictures) : pictures_(pictures) {}
    bool hasChanged(const QRect &area) override { return capturer_->hasChanged(area); }
    QImage capture(const QRect &area) override { return ++pictures_, capturer_->capture(area); }
    QImage captureGame(const GameWindow &game, const QRect &area) override {
        return ++pictures_, capturer_->captureGame(game, area);
    }
    GameWindow gameAt(QPoint place, const QString &program) override {
        return capturer_->gameAt(place, program);
    }
    std::optional<GameWindow> locate(const GameWindow &game) override {
        return capturer_->locate(game);
    }
    bool hasWindowAt(QPoint place) override { return capturer_->hasWindowAt(place); }
    QList<OpenWindow> windows() override { return capturer_->windows(); }
    QImage captureWindow(const QString &id) override {
        return ++pictures_, capturer_->captureWindow(id);
    }

private:
    std::atomic<int> &pictures_;
    const std::unique_ptr<ScreenCapturer> capturer_ = openCapturer();
};

static void readGame() {
    PlayedGame game({"full-screen", "still"});
    HostChannels channels;
    OcrService recognition(channels);
    std::atomic<int> pictures = 0;
    IdleReleasedWorker<ScreenCapturer> capturer([&] { return new CountingCapturer(pictures); });
    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    SelectedArea area(preferences);
    area.select(
        {.x = textBox.x(), .y = textBox.y(), .width = textBox.width(), .height = textBox.height()});
    AreaCapture capture(capturer, area);
    AreaScanner scanner(capture, recognition);
    int texts = 0;
    QObject::connect(&scanner, &AreaScanner::read, [&] { ++texts; });
    scanner.start(std::chrono::milliseconds(750));
    QTest::qWait(3000);

    double longest = 0;
    for (const QString &line : lines) {
        const int known = texts;
        game.say(line);
        const double begin = wallTime();
        if (!waitUntil([&] { return texts > known; })) qFatal("%s is not read", qPrintable(line));
        longest = std::max(longest, wallTime() - begin);
        QTest::qWait(1600);
    }
    const int before = pictures;
    QTest::qWait(5000);
    limit("Pictures taken of a screen that stands still:", pictures - before, 0);
    scanner.stop();

    const auto other = openCapturer();
    const QImage picture = other->capture(textBox);
    const double reading = quickest([&] { resultOf(readGame(recognition, picture)); }, wallTime);
    compare({"From a new line on the screen to its text", longest},
        {"the interval and reading it", 750 + reading}, 1.3);
    const auto captureWithQt = [] {
        QGuiApplication::primaryScreen()->grabWindow(
            0, textBox.x(), textBox.y(), textBox.width(), textBox.height());
    };
    compare({"Capturing the text box", quickest([&] { other->capture(textBox); }, wallTime)},
        {"with Qt", quickest(captureWithQt, wallTime)}, 1);
}

/// The host compares the regions of a window with their previous images. Unchanged ones aren't sent
/// to the application, and not recognized again.
static void compareWindow() {
    PlayedGame game({"still"});
    game.say(lines[0]);
    HostChannels channels;
    OcrService recognition(channels);
    IdleReleasedWorker<ScreenCapturer> camera([] { return openCapturer().release(); });
    const ProfileCapture profiles(channels, camera, recognition);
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
    QTest::qWait(1000);  // until the window no longer changes
    for (const GameProfileFrame &frame : look()) before[frame.id] = frame.frameKey;
    question["previousKeys"] = before;
    qsizetype pictures = 0;
    const auto compareAll = [&] {
        for (const GameProfileFrame &frame : look()) pictures += !frame.picture().isEmpty();
    };
    const QImage window = openCapturer()->captureWindow(targets.last().id);
    const auto readIt = [&] { resultOf(readGame(recognition, window)); };
    compare({"Comparing two regions of an unchanged window", quickest(compareAll, wallTime)},
        {"recognizing its text", quickest(readIt, wallTime)}, 0.2);
    limit("Images of it to recognize:", double(pictures), 0);
}

/// How long the UI thread is blocked while the words of a line are displayed in both windows.
static void showWords() {
    DevServer server;
    Learner learner(server, Demo);
    const auto host = learner.app->platform.host;
    OcrService recognition(*host);
    GameOcrHostBridge bridge(*host, recognition, *learner.app->platform.preferences);
    learner.app->router.go("/game-ocr");
    host->invoke("quelta/game-ocr", "showOverlay").detach();
    // minimum of several runs, since other load only adds to it
    std::vector<double> times(lines.size(), 1e9);
    int sequence = 100;
    for (int round = 0; round < 5; ++round)
        for (qsizetype i = 0; i < lines.size(); ++i)
            times[i] = std::min(times[i], longestBlock([&] {
                host->publish("quelta/game-ocr/events",
                    toEvent(GameOcrResult{.status = "ok",
                        .text = lines[i],
                        .code = "recognized",
                        .sequence = ++sequence}));
                QTest::qWait(300);
            }));
    compare(
        {"The words of a new line in two windows block the UI thread for", std::ranges::max(times)},
        pageOfText(), 1);
    learner.app.reset();
}

int main(int count, char **arguments) {
    VirtualScreen screen;
    QGuiApplication program(count, arguments);
    readGame();
    compareWindow();
    showWords();
}
