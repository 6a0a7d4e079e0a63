// Loading the first page of a game's history of 20,000 lines, compared with 200.
#include "features/game_ocr/profiles/game_profile_store.h"
#include "measure.h"
#include <QCoreApplication>
#include <QTemporaryDir>

static CaptureHistory historyOf(int lines) {
    CaptureHistory history;
    for (int i = 0; i < lines; ++i) {
        const QString number = QString::number(i);
        history.apply(recordOf(OcrObservation{.id = number,
            .runId = "run",
            .regionId = i % 3 ? "dialogue" : "choices",
            .text = number + "人の旅人が、森を抜けて村へ向かった。",
            .source = CaptureMode::live,
            .frameKey = number,
            .at = DateTime(Moment(std::chrono::seconds(i)))}));
    }
    return history;
}

/// Milliseconds for 1,000 first pages.
static double costOf(const CaptureHistory &history) {
    return quickest([&] {
        for (int i = 0; i < 1000; ++i)
            if (history.page(nullptr, 24).size() != 24 || !history.count()) qFatal("No page");
    });
}

int main(int count, char **arguments) {
    QCoreApplication program(count, arguments);
    const double few = costOf(historyOf(200)), many = costOf(historyOf(20'000));
    compare({"1,000 first pages of a history of 20,000 lines", many}, {"of 200 lines", few}, 1.5);
}
