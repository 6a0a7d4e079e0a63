#include "adding_words.h"
#include "domain/scan/shared_text.h"
#include "l10n/texts.h"
#include "option_picker.h"
#include "ui.h"
#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

/// One word is looked up; in a longer text the learner chooses some.
static void openText(Router &router, const QString &text) {
    const SharedText shared = classifySharedText(text);
    if (shared.kind == SharedTextKind::Word) router.push("/words/create?q=" + QString::fromLatin1(QUrl::toPercentEncoding(shared.text)));
    else router.push("/words/scan-text", shared.text);
}

Task<> addWords(QObject &, const Ui &ui) {
    enum Way { Undecided, ByImage, ByHand, ByText, FromClipboard };
    const WordsTexts texts = ui.texts.words();
    const QClipboard &clipboard = *QGuiApplication::clipboard();
    QList<SegmentOption<Way>> ways{{ByImage, texts.addByImage(), "add-word-sheet-scan", "image-plus"},
                                   {ByHand, texts.enterManually(), "add-word-sheet-manual", "pencil"},
                                   {ByText, texts.addByText(), "add-word-sheet-text", "text-select"}};
    if (clipboard.mimeData() && clipboard.mimeData()->hasText()) ways += {FromClipboard, texts.addFromClipboard(), "add-word-sheet-clipboard", "clipboard-paste"};
    const auto way = co_await pickOption(ui.router, texts.addWord(), ways, Undecided);
    if (!way) co_return;
    switch (*way) {
    case Undecided:
    case ByImage: co_return ui.router.push("/words/scan");
    case ByHand: co_return ui.router.push("/words/create");
    case ByText: co_return ui.router.push("/words/scan-text");
    case FromClipboard:
        if (clipboard.text().trimmed().isEmpty()) ui.say(ui.texts.share().empty());
        else openText(ui.router, clipboard.text());
    }
}
