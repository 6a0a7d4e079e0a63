#include "devserver/core/edict.h"
#include "devserver/routes/dictionary_entries.h"
#include "devserver/routes/routes.h"
#include <QString>

namespace dev {

/// The meaning of a reading is that of the word that it forms: "た.べる" of 食 is 食べる.
static Json reading(
    Call &call, const std::string &text, const std::string &type, const Json &general) {
    const auto parts = QString::fromStdString(text).remove('-').split('.');
    call.values.update({{"term", call.text("c") + parts.value(1).toStdString()},
        {"reading", parts.join("").toStdString()}});
    Json reading = {{"meanings", general}, {"meaningsKo", Json::array()}, {"position", 0},
        {"reading", call.values["reading"]}, {"readingType", type}};
    for (const auto &entry :
        entriesOf(call, "where e.term = :term and e.reading = :reading limit 1")) {
        const auto &sense = entry["senses"][0];
        reading["meanings"] = sense["englishDefinitions"];
        reading["meaningsKo"] = sense.value("koreanDefinitions", Json::array());
    }
    return reading;
}

static Response lookUp(Call &call) {
    Json answer = call.found(
        "select character, jlptLevel, 'kanjidic' as source, line from dictionary.kanji where "
        "character = :c");
    const auto kanji = kanjiOf(answer["line"]);
    Json readings = Json::array();
    for (const std::string type : {"on", "kun"})
        for (const auto &text : kanji[type]) {
            auto next = reading(call, text, type, kanji["meanings"]);
            next["position"] = readings.size();
            const auto isSame = [&](const Json &known) {
                return known["reading"] == next["reading"];
            };
            if (std::ranges::none_of(readings, isSame)) readings.push_back(next);
        }
    for (const auto *number : {"frequency", "grade", "strokeCount"}) answer[number] = kanji[number];
    answer["readings"] = readings;
    answer.erase("line");
    return answer;
}

std::vector<Route> kanjiRoutes() { return {{"GET", "/v1/kanji", lookUp}}; }

}  // namespace dev
