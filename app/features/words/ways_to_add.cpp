#include "ways_to_add.h"
#include "core/clipboard.h"
#include "option_picker.h"
#include "share_inbox.h"
#include "share_texts.h"
#include "ui.h"
#include "words_texts.h"
#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

Task<> askHowToAdd(QObject &, const Ui &ui) {
    enum Way { Undecided, ByImage, ByHand, ByText, FromClipboard };
    const WordsTexts texts(ui.texts);
    const QClipboard &clipboard = *QGuiApplication::clipboard();
    QList<SegmentOption<Way>> ways{
        {ByImage, texts.addByImage(), "add-word-sheet-scan", "image-plus"},
        {ByHand, texts.enterManually(), "add-word-sheet-manual", "pencil"},
        {ByText, texts.addByText(), "add-word-sheet-text", "text-select"}};
    const QMimeData *copied = clipboard.mimeData();
    if (copied && copied->hasText() && copiedFiles(*copied).isEmpty())
        ways += {
            FromClipboard, texts.addFromClipboard(), "add-word-sheet-clipboard", "clipboard-paste"};
    const auto way = co_await pickOption(ui.router, texts.addWord(), ways, Undecided);
    if (!way) co_return;
    switch (*way) {
    case Undecided:
    case ByImage: co_return ui.router.push("/words/scan");
    case ByHand: co_return ui.router.push("/words/create");
    case ByText: co_return ui.router.push("/words/scan-text");
    case FromClipboard:
        const QString copiedNow = copiedText(*clipboard.mimeData());
        if (copiedNow.trimmed().isEmpty()) co_return ui.say(ShareTexts(ui.texts).empty());
        const auto [location, text] = shareTextDestination(copiedNow);
        ui.router.push(location, text);
    }
}
