#include "handwriting_model.h"
#include "dialogs.h"
#include "handwriting_texts.h"

Task<> HandwritingDownload::ask() {
    const auto &engine = AppEngine::of(this);
    const HandwritingTexts texts(*engine.provided<Texts>());
    const bool agreed = co_await confirm(*engine.provided<Router>(),
        {.title = texts.modelConfirmTitle(),
            .message = texts.modelConfirmBody(),
            .confirmLabel = texts.modelDownload(),
            .iconName = "download",
            .calm = true});
    if (!agreed) co_return;
    enter(Downloading);
    auto &model = *engine.provided<HandwritingModelReady>();
    const bool ready = co_await model.recognizer.downloadModel();
    ready ? model.markDownloaded() : enter(Failed);
}
