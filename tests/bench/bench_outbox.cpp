// Storing, sending and removing a rating while 1,000 are queued, compared with 100. The fake server
// responds immediately.
#include "data/local/pending_review_store.h"
#include "measure.h"
#include "tests/result_of.h"
#include <QTemporaryDir>

static Task<> sendAll(PendingReviewStore &outbox, int count) {
    for (int i = 0; i < count; ++i) {
        outbox.hold(RecordReviewRequest{.cardType = "word",
            .reviewId = QString::number(i),
            .studyDate = "2026-07-01",
            .wordId = "猫"});
        outbox.release();
    }
    co_await outbox.drainReviewsWith([&](RecordReviewRequest record) -> Task<RecordReviewResponse> {
        Promise<RecordReviewResponse> answer;
        answer.set({.reviewId = record.reviewId});
        return answer.wait();
    });
}

/// Milliseconds per rating, until everything is written to the disk.
static double costOfOne(int count) {
    const QTemporaryDir folder;
    const auto run = [&] {
        Preferences preferences(folder.path());
        PendingReviewStore outbox(preferences, "mina", [] { return true; });
        resultOf(sendAll(outbox, count));
    };
    return quickest(run, processTime) / count;
}

int main(int argc, char *argv[]) {
    QCoreApplication program(argc, argv);
    const double few = costOfOne(100), many = costOfOne(1000);
    compare({"Storing and sending one rating of 1,000", many}, {"one of 100", few}, 1.5);
}
