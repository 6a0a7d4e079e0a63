#include "features/game_ocr/game_ocr_status.h"

class TestGameOcrStatus : public QObject {
    Q_OBJECT
private slots:
    void saysWhyTheAssistantCannotBeAsked_data();
    void saysWhyTheAssistantCannotBeAsked();
    void choosesNotice_data();
    void choosesNotice();
};

void TestGameOcrStatus::saysWhyTheAssistantCannotBeAsked_data() {
    QTest::addColumn<GameOcrStatus>("status");
    QTest::addColumn<GameNote::Value>("block");
    QTest::addColumn<bool>("isLocked");
    const auto row = [](const char *name, const GameOcrStatus &status, GameNote::Value block,
                         bool isLocked = false) {
        QTest::newRow(name) << status << block << isLocked;
    };
    row("there is no key", {.hasPicture = true}, GameNote::AiSetupRequired);
    row("a region was selected", {.canAsk = true, .hasPicture = true}, GameNote::None);
    row("nothing was selected", {.canAsk = true}, GameNote::RegionMissing);
    row("it is reading a picture", {.isAsking = true, .canAsk = true, .hasPicture = true},
        GameNote::AiReading, true);
    row("the host is selecting a region", {.isHostBusy = true, .canAsk = true, .hasPicture = true},
        GameNote::Busy, true);
    row("the host reads continuously", {.isLive = true, .canAsk = true, .hasPicture = true},
        GameNote::AiStopFirst);
    row("a profile reads continuously", {.hasProfile = true, .isLive = true, .canAsk = true},
        GameNote::None);
    row("a profile has it read a region",
        {.hasProfile = true, .isLive = true, .isAsking = true, .canAsk = true},
        GameNote::AiReading);
    row("it reads continuously", {.isLive = true, .canAsk = true, .asksByItself = true},
        GameNote::None);
    row("it reads the next line by itself",
        {.isLive = true, .isAsking = true, .canAsk = true, .asksByItself = true}, GameNote::Busy);
    row("it reads at once what it would read by itself",
        {.isAsking = true, .canAsk = true, .asksByItself = true}, GameNote::AiReading, true);
}

void TestGameOcrStatus::saysWhyTheAssistantCannotBeAsked() {
    QFETCH(GameOcrStatus, status);
    QTEST(status.askBlock(), "block");
    QTEST(status.isLocked(), "isLocked");
}

void TestGameOcrStatus::choosesNotice_data() {
    using namespace GameNote;
    QTest::addColumn<GameOcrStatus>("status");
    QTest::addColumn<GameNote::Value>("note");
    QTest::addColumn<GameNote::Value>("wordsNote");
    const auto row = [](const char *name, const GameOcrStatus &status, GameNote::Value note,
                         GameNote::Value wordsNote) {
        QTest::newRow(name) << status << note << wordsNote;
    };
    row("nothing is read", {.hostNote = RegionMissing}, RegionMissing, Ready);
    row("the host reads", {.isLive = true, .hostNote = Recognized}, Recognized, Running);
    row("there is no text", {.isLive = true, .isTextMissing = true, .hostNote = Empty}, Empty,
        Empty);
    row("words were found", {.isLive = true, .hostNote = Recognized, .lookupNote = Found},
        Recognized, Found);
    row("the desktop can't be read", {.isReadable = false, .hostNote = Wayland}, Unreadable, Ready);
    row("a profile reads", {.hasProfile = true, .isLive = true, .hostNote = RegionMissing}, Ready,
        Running);
    row("the assistant has failed", {.isReadable = false, .assistantNote = AiBilling}, AiBilling,
        Ready);
    row("the profile has failed", {.profileNote = TargetMissing, .assistantNote = AiBilling},
        TargetMissing, Ready);
}

void TestGameOcrStatus::choosesNotice() {
    QFETCH(GameOcrStatus, status);
    QTEST(status.note(), "note");
    QTEST(status.wordsNote(), "wordsNote");
}

QTEST_MAIN(TestGameOcrStatus)
#include "test_game_ocr_status.moc"
