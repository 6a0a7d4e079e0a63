/*
 * Carries corrections of words over to the copies that learners have, as long as they can access
 * the original. Each round updates the direct copies of some words, and the next one starts from
 * these.
 */
#include "devserver/routes/corrections.h"

namespace dev {

/// Copies whose learners can see the original.
static const char *const followOriginal = R"(
    update or ignore words as copy set dictionaryEntryId = w.dictionaryEntryId, term = w.term, reading = w.reading, meaning = w.meaning,
                                       meaningKo = w.meaningKo, updatedAt = now()
    from json_each(:words) cross join words w on w.id = value
    where copy.copyOf = w.id and (copy.dictionaryEntryId, copy.term, copy.reading, copy.meaning, copy.meaningKo)
        is not (w.dictionaryEntryId, w.term, w.reading, w.meaning, w.meaningKo)
    and exists (select 1 from accessibleWords where learnerId = copy.userId and wordId = w.id)
    returning id)";

// `id` may be a word or a wordbook. A wordbook stands for those of its words, and of the originals
// they were copied from, that were updated after their creation.
void followCorrections(const Call &call, const Json &id) {
    Call one = call.with({{"changed", id}});
    one.values["words"] = one.row(R"(
        select json_group_array(id) as "words[]" from words where id = :changed or updatedAt > createdAt
        and id in (select wordId from wordbookWords where wordbookId = :changed
                   union select copyOf from wordbookWords join words on words.id = wordId where wordbookId = :changed))")
                              ["words"];
    // Only copies that differ are updated and returned, so the rounds end once all that can follow
    // are equal.
    while (!one.values["words"].empty()) {  // and copies of copies
        Json corrected = Json::array();
        for (const Json &copy : one.rows(followOriginal)) corrected.push_back(copy["id"]);
        one.values["words"] = corrected;
    }
}

}  // namespace dev
