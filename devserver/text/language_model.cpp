/*
 * Looks up log likelihoods of token sequences in libkkc's model and remembers them for later
 * calls. Each thread loads its own model and keeps its own table of results, so neither needs a
 * lock.
 */
#include "devserver/text/language_model.h"
#include <unordered_map>
#undef signals  // a name in GLib
#include <libkkc/libkkc.h>

namespace dev {

static double likelihoodIn(
    KkcLanguageModel *model, unsigned first, unsigned second, unsigned third) {
    static char none[] = "";
    KkcLanguageModelEntry one{none, none, first}, two{none, none, second}, three{none, none, third};
    // The nearest missing token decides: with second 0, a first that isn't 0 is ignored too.
    if (!second)
        return kkc_unigram_language_model_unigram_cost(KKC_UNIGRAM_LANGUAGE_MODEL(model), &three);
    if (!first)
        return kkc_bigram_language_model_bigram_backoff_cost(
            KKC_BIGRAM_LANGUAGE_MODEL(model), &two, &three);
    return kkc_trigram_language_model_trigram_backoff_cost(
        KKC_TRIGRAM_LANGUAGE_MODEL(model), &one, &two, &three);
}

static KkcLanguageModel *model() {
    // Tried once per thread: after a failure, each later call throws without loading again.
    thread_local KkcLanguageModel *const model = kkc_language_model_load("sorted3", nullptr);
    if (!model) throw std::runtime_error("Install the package libkkc-data.");
    return model;
}

unsigned sentenceStart() {
    KkcLanguageModelEntry start;
    kkc_language_model_get_bos(model(), &start);
    return start.id;
}

double likelihood(unsigned first, unsigned second, unsigned third) {
    static const double ofMissing = -6;
    if (!third) return ofMissing;
    thread_local std::unordered_map<quint64, double> known;
    // Each token gets 21 bits, so numbers from 2097152 on would run into their neighbour's and mix
    // up entries.
    const quint64 key = quint64(first) << 42 | quint64(second) << 21 | third;
    const auto [place, isNew] = known.try_emplace(key);
    if (isNew) place->second = likelihoodIn(model(), first, second, third);
    return place->second;
}

}  // namespace dev
