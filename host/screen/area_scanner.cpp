#include "area_scanner.h"
#include "domain/game_ocr/text_change_detector.h"

Task<> AreaScanner::scan(Run, std::chrono::milliseconds interval) {
    OcrResult last;
    TextChangeDetector news;
    try {
        while (!last.hasFailed()) {
            const Task<bool> next = pause(*this, interval);
            const QImage picture = co_await capture_.capture(last.picture);
            if (!picture.isNull()) last = co_await readGame(reader_, picture);
            const bool isNews = picture.isNull()
                ? news.isNewWhenStill()
                : last.hasFailed() || news.isNew(last.text(), last.isSure());
            if (std::exchange(isTextAppearing_, news.isAppearing()) != news.isAppearing())
                emit changed();
            if (isNews) emit read(last);
            co_await next;
        }
        co_return;
    } catch (const std::exception &) { unhandledFailure(std::current_exception()); }
    emit read({"capture_failed"});
}
