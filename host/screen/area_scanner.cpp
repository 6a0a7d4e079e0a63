#include "area_scanner.h"
#include "domain/game_ocr/filled_page.h"
#include "domain/game_ocr/text_change_detector.h"

static OcrResult newIn(OcrResult result, FilledPage &page, bool isSameLineAgain) {
    const QString text = result.text();
    if (!text.isEmpty()) result.lines = {{.text = page.newIn(text, isSameLineAgain)}};
    return result;
}

Task<> AreaScanner::scan(Run, std::chrono::milliseconds interval) {
    OcrResult last;
    TextChangeDetector news;
    FilledPage page;
    try {
        while (!last.hasFailed()) {
            const Task<bool> next = pause(*this, interval);
            const QImage picture = co_await capture_.capture(last.picture);
            if (!picture.isNull()) last = co_await readGame(reader_, picture);
            const bool isNews = picture.isNull()
                ? news.isNewWhenStill()
                : last.hasFailed() || news.isNew(last.text(), last.isSure(), picture);
            if (std::exchange(isTextAppearing_, news.isAppearing()) != news.isAppearing())
                emit changed();
            if (isNews) emit read(newIn(last, page, news.isSameLineAgain()));
            co_await next;
        }
        co_return;
    } catch (const std::exception &) { unhandledFailure(std::current_exception()); }
    emit read({"capture_failed"});
}
