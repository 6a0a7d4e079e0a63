#include "devserver/routes/routes.h"

namespace dev {

/// Examples by entry, for a JSON list of entry IDs.
static Json examplesOf(const Call &call, const Json &ids) {
    Json byEntry = Json::object();
    const Json wanted = {{"ids", ids}, {"locale", call.text("locale")}};
    for (const auto &example : call.backend.data.rows(R"(
             select createdAt, dictionaryEntryId, examples.id, sentenceJa, iif(:locale = 'ko', sentenceKo, sentenceEn) as sentenceMeaning,
                    sentenceReading, 'quelta' as source
             from examples join json_each(:ids) on value = dictionaryEntryId order by examples.rowid)",
             wanted))
        byEntry[example["dictionaryEntryId"].get<std::string>()].push_back(example);
    return byEntry;
}

static Response ofEntry(Call &call) {
    return Json{{"examples",
        examplesOf(call, Json::array({call.text("id")})).value(call.text("id"), Json::array())}};
}

static Response ofEntries(Call &call) {
    return Json{{"examplesByEntry",
        examplesOf(call, call.values.value("dictionaryEntryIds", Json::array()))}};
}

std::vector<Route> exampleRoutes() {
    return {
        {"GET", "/v1/dictionary-entries/{id}/examples", ofEntry},
        {"POST", "/v1/dictionary-entries/examples/batch", ofEntries},
    };
}

}  // namespace dev
