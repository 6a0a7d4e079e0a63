#include "share_inbox.h"
#include "core/background.h"
#include "core/picture.h"
#include "core/router.h"
#include "core/waiting.h"
#include "domain/scan/shared_text.h"
#include "share_texts.h"
#include <QFile>

Destination shareTextDestination(const QString &text) {
    const SharedText shared = classifySharedText(text);
    if (shared.kind == SharedTextKind::Word)
        return {"/words/create?q=" + QString::fromLatin1(QUrl::toPercentEncoding(shared.text))};
    return {"/words/scan-text", shared.text};
}

Task<> ShareInbox::open() {
    co_await pause(*this, std::chrono::milliseconds(0));  // after the construction of the page
    const auto shared = co_await take();
    if (!shared) ui_.say(ShareTexts(ui_.texts).empty());
    ui_.router.go(shared ? shared->location : "/words", shared ? shared->extra : QVariant());
}

Task<std::optional<Destination>> ShareInbox::take() {
    QVariantMap shared;
    try {
        shared = (co_await host_.invoke("quelta/share", "take")).toMap();
    } catch (const ChannelFailure &) {}
    const QString text = shared.value("text").toString(),
                  file = shared.value("imagePath").toString();
    if (shared.contains("text"))
        co_return shared.value("mode") == "text"
            ? Destination{"/words/scan-text", classifySharedText(text).text}
            : shareTextDestination(text);
    if (file.isEmpty()) co_return std::nullopt;
    const QByteArray picture = co_await inBackground([file] {
        const QByteArray contents = contentsOf(QUrl::fromLocalFile(file));
        QFile::remove(file);  // temporary file of the host
        return contents;
    });
    if (picture.isEmpty()) co_return std::nullopt;
    co_return Destination{"/words/scan", picture};
}
