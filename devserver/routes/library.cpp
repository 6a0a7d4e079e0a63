#include "devserver/routes/routes.h"

namespace dev {

static Response grammarPage(Call &call) {
    const std::string from = R"(
        from grammar where (:level is null or jlptLevel = :level)
        and (:query is null or instr(searchKey(title || titleKo || slug || ' ' || replace(slug, '-', ' ') || ' ' || replace(slug, '-', '') || ' ' || shortExplanation || shortExplanationKo), searchKey(:query))))";
    return Json{
        {"items",
            call.rows("select id, jlptLevel, shortExplanation, shortExplanationKo, slug, title, "
                      "titleKo " +
                from + " order by rowid limit coalesce(:limit, 50) offset coalesce(:offset, 0)")},
        {"totalCount", call.row("select count(*) as count " + from)["count"]}};
}

static Response grammarPoint(Call &call) {
    return call.found(R"(
        select examples as "examples[]", formation, formationKo, id, jlptLevel, longExplanation, longExplanationKo,
               shortExplanation, shortExplanationKo, slug, 'quelta' as source, title, titleKo from grammar where id = :id)");
}

static Response grammarLevels(Call &call) {
    return Json{{"levels",
        call.rows("select count(*) as count, jlptLevel from grammar group by jlptLevel order by "
                  "jlptLevel desc")}};
}

static std::vector<Json> idiomsOf(const Call &call, const std::string &from) {
    return call.rows(
        R"(select id, linkedTerms as "linkedTerms[]", iif(:locale = 'ko', meaningKo, meaning) as meaning, reading, term, type )" +
        from);
}

static Response idiomPage(Call &call) {
    const std::string from = R"(
        from idioms where (:type is null or type = :type)
        and (:query is null or instr(searchKey(term || ' ' || reading || ' ' || meaning || ' ' || meaningKo), searchKey(:query))))";
    return Json{
        {"idioms",
            idiomsOf(call,
                from + " order by rowid limit coalesce(:limit, 50) offset coalesce(:offset, 0)")},
        {"totalCount", call.row("select count(*) as count " + from)["count"]}};
}

static Response idiomsOfEntry(Call &call) {
    return Json{{"idioms", idiomsOf(call, R"(
        from idioms where exists (select 1 from json_each(linkedTerms) join dictionary.entries e on e.term = value where e.id = :id)
        order by rowid)")}};
}

std::vector<Route> libraryRoutes() {
    return {
        {"GET", "/v1/grammar", grammarPage},
        {"GET", "/v1/grammar/levels", grammarLevels},
        {"GET", "/v1/grammar/{id}", grammarPoint},
        {"GET", "/v1/idioms", idiomPage},
        {"GET", "/v1/dictionary-entries/{id}/idioms", idiomsOfEntry},
    };
}

}  // namespace dev
