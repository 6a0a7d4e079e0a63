#include "devserver/routes/routes.h"

namespace dev {

/// The examples by entry, easy ones first, for a JSON list of entry IDs.
static Json examplesOf(const Call &call, const Json &ids, const std::string &which = "") {
    Json byEntry = Json::object();
    const Json wanted = {{"ids", ids}, {"locale", call.text("locale")}, {"me", call.values["me"]}};
    for (const auto &example : call.backend.data.rows(R"(
             select createdAt, dictionaryEntryId, id, sentenceJa, iif(:locale = 'ko', sentenceKo, sentenceEn) as sentenceMeaning,
                    sentenceReading, 'quelta' as source
             from (select examples.*, examples.rowid as place, coalesce(level, 0) as level,
                          max(coalesce(level, 0)) over (partition by dictionaryEntryId) as easiest
                   from examples join json_each(:ids) on value = dictionaryEntryId left join dictionary.sentences on ja = sentenceJa) )" +
                 which + " order by level desc, place",
             wanted))
        byEntry[example["dictionaryEntryId"].get<std::string>()].push_back(example);
    return byEntry;
}

static Response ofEntry(Call &call) {
    return Json{{"examples",
        examplesOf(call, Json::array({call.text("id")})).value(call.text("id"), Json::array())}};
}

/// For studying: only what learners of this level can read, or what comes closest to it.
static Response ofEntries(Call &call) {
    return Json{{"examplesByEntry",
        examplesOf(call, call.values.value("dictionaryEntryIds", Json::array()),
            "where level >= min(easiest, coalesce((select jlptLevel from accounts where id = :me), "
            "0))")}};
}

std::vector<Route> exampleRoutes() {
    return {
        {"GET", "/v1/dictionary-entries/{id}/examples", ofEntry},
        {"POST", "/v1/dictionary-entries/examples/batch", ofEntries},
    };
}

}  // namespace dev
