/*
 * Captures, recognizes and reports text in a loop until it is stopped or fails. LineFollower
 * decides what is news: it sees each new recognition, and is only told the time when the picture
 * hasn't changed. `last` keeps the latest picture for the next comparison.
 */
#include "area_scanner.h"
#include "core/waiting.h"
#include "domain/game_ocr/line_follower.h"

using namespace std::chrono_literals;

Task<> AreaScanner::scan(Run, std::chrono::milliseconds interval) {
    OcrResult last;
    LineFollower lines;
    const int most = 5;  // a moving scene may look like ever other letters
    int repeats = 0;
    try {
        while (true) {
            // Begins before the work and is awaited after it, so that the time for recognition is
            // part of the interval.
            const Task<bool> next = pause(*this, interval);
            reader_.prepare().detach();  // the next line may be gone soon
            const QImage picture = co_await capture_.capture(last.picture);
            const auto at = std::chrono::steady_clock::now();  // the recognition may take long
            if (!picture.isNull()) last = co_await readGame(reader_, picture);
            if (last.hasFailed()) {
                emit read(last);
                co_return;
            }
            const auto news = picture.isNull() ? lines.wait(at) : lines.see(last.seen(), at);
            if (std::exchange(isTextAppearing_, lines.isAppearing()) != lines.isAppearing())
                emit changed();
            if (news == LineFollower::News::Hidden) emit read(last);
            else if (news != LineFollower::News::None)
                emit read(
                    {.lines = {{.text = lines.line()}}, .picture = lines.partOf(last.picture)});
            // An unconfirmed line is looked at again after 100 ms, up to five times in a row.
            // After that the usual interval applies until a line is confirmed, which resets the
            // count.
            repeats = lines.isUnconfirmed() ? repeats + 1 : 0;
            if (repeats && repeats <= most) co_await pause(*this, 100ms);
            else co_await next;
        }
    } catch (const std::exception &) { unhandledFailure(std::current_exception()); }
    emit read({"capture_failed"});
}
