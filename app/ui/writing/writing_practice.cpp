#include "writing_practice.h"
#include "data/api/study_api.h"
#include "handwriting_texts.h"

Task<> WritingPractice::practise(QString term, QString reading) {
    const QVariant done = co_await ui_.router.ask(
        "Writing/WritingPracticeSheet", {{"term", term}, {"reading", reading}});
    if (!done.isValid()) co_return;
    try {
        co_await api_.studyController().incrementWriting({.known = false});
    } catch (const std::exception &) { ui_.warn(HandwritingTexts(ui_.texts).saveFailed()); }
}
