#include "features/game_ocr/game_ocr_status.h"

class TestGameOcrStatus : public QObject {
    Q_OBJECT
private slots:
    void saysWhyTheAssistantCannotBeAsked_data();
    void saysWhyTheAssistantCannotBeAsked();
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

QTEST_MAIN(TestGameOcrStatus)
#include "test_game_ocr_status.moc"
