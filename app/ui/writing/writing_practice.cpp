#include "writing_practice.h"
#include "l10n/texts.h"
#include "notices.h"

WritingPractice::WritingPractice(QueltaApiClient &api, Router &router, Notices &notices, const Texts &texts)
    : study_(api), router_(router), notices_(notices), texts_(texts) {}

Task<> WritingPractice::practise(QString term, QString reading) {
    const QVariant done = co_await router_.ask("Writing/WritingPracticeSheet", {{"term", term}, {"reading", reading}});
    if (!done.isValid()) co_return;
    try {
        co_await study_.incrementWriting();
    } catch (const std::exception &) {
        notices_.show(texts_.handwriting().saveFailed(), Notices::Warning);
    }
}
