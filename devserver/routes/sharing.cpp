/*
 * Lets learners list, subscribe to, copy and report wordbooks, and block other accounts. A
 * subscription is a row that points to the original, whereas a copy becomes a new wordbook with
 * its own words. The list of subscriptions joins only wordbooks that are shared at the moment.
 * Blocks are kept in a table of their own, which the list of shared wordbooks reads on each
 * request.
 */
#include "devserver/routes/corrections.h"
#include "devserver/routes/routes.h"
#include "devserver/routes/reports.h"
#include "devserver/routes/wordbooks.h"
#include "devserver/routes/words.h"

namespace dev {

static Response subscribed(Call &call) {
    return Json{{"wordbooks", wordbooksOf(call, R"(
        from subscriptions s join wordbooks b on b.id = s.wordbookId and b.shared
        where s.subscriberId = :me order by s.createdAt desc, s.rowid desc)")}};
}

static Response shared(Call &call) {
    Json found = Json::array();
    for (auto &wordbook : wordbooksOf(call, R"(
             from wordbooks b where b.shared and b.userId not in (select blockedId from blocks where userId = :me) order by b.rowid)")) {
        // `userId` is copied to `ownerId` and bound as `owner` before the loop below erases it.
        call.values["owner"] = wordbook["ownerId"] = wordbook["userId"];
        wordbook["ownerNickname"] =
            call.row("select nickname from accounts where id = :owner")["nickname"];
        for (const auto *own : {"userId", "updatedAt", "shared"}) wordbook.erase(own);
        found.push_back(wordbook);
    }
    return Json{{"wordbooks", found}};
}

static Response subscribe(Call &call) {
    call.found("select 1 from wordbooks where id = :id and shared and userId <> :me");
    call.run("insert or ignore into subscriptions values (newId(), :me, :id, now())");
    followCorrections(call, call.values["id"]);
    // Read back instead of built here, as the id and the time are made in SQL and a repeated
    // request may meet an earlier row.
    return call.row(
        "select createdAt, id, subscriberId, wordbookId from subscriptions where subscriberId = "
        ":me and wordbookId = :id");
}

static Response unsubscribe(Call &call) {
    call.run("delete from subscriptions where subscriberId = :me and wordbookId = :id");
    return 204;
}

static Response copy(Call &call) {
    const auto original = wordbookOf(call, call.values["id"]);
    // Has to precede `newWordbook`, which is given nothing but the call. These values replace any
    // the request sent, so the copy takes the tags of the original.
    call.values.update({{"tags", original["tags"]}, {"shared", false}});
    const auto copy = newWordbook(call);
    fill(call, copy,
        "from wordbookWords m join words w on w.id = m.wordId where m.wordbookId = :id");
    // `:id` is still the original here; the new wordbook is known only by `copy`.
    call.run("insert or ignore into copies values (:id, :me)");
    return wordbookOf(call, copy);
}

/// Hiding a wordbook doesn't prevent its report, which then leaves out the name: it may be private.
static Response reportWordbook(Call &call) {
    const auto wordbook =
        call.found("select iif(shared, name, '') as name from wordbooks where id = :id");
    return report(
        call, {.kind = "wordbook", .subject = wordbook["name"], .note = call.text("reason")});
}

static Response block(Call &call) {
    call.found("select 1 from accounts where id = :id and id <> :me");
    call.run("insert or ignore into blocks values (:me, :id)");
    // Goes by the owner alone, so subscriptions to wordbooks that are no longer shared end too.
    call.run(
        "delete from subscriptions where subscriberId = :me and wordbookId in (select id from "
        "wordbooks where userId = :id)");
    return 204;
}

std::vector<Route> sharingRoutes() {
    return {
        {"GET", "/v1/wordbooks/subscribed", subscribed},
        {"GET", "/v1/wordbooks/shared", shared},
        {"POST", "/v1/wordbooks/{id}/subscribe", subscribe},
        {"POST", "/v1/wordbooks/{id}/unsubscribe", unsubscribe},
        {"POST", "/v1/wordbooks/{id}/copy", copy},
        {"POST", "/v1/wordbooks/{id}/report", reportWordbook},
        {"POST", "/v1/users/{id}/block", block},
    };
}

}  // namespace dev
