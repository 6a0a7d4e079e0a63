#include "devserver/routes/reports.h"
#include "devserver/routes/routes.h"

namespace dev {

Response report(const Call &call, const Report &report) {
    call.backend.data.rows(R"(
        insert into reports (userId, kind, subject, reading, detail, note, createdAt)
        values (:me, :kind, nullif(:subject, ''), nullif(:reading, ''), nullif(:detail, ''), nullif(:note, ''), now()))",
        {{"me", call.text("me")}, {"kind", report.kind}, {"subject", report.subject},
            {"reading", report.reading}, {"detail", report.detail}, {"note", report.note}});
    return 204;
}

static Response history(Call &call) {
    auto items = call.rows(R"(
        select createdAt, detail, cast(number as text) as id, kind, note, reading, status, subject from reports
        where userId = :me and (:before is null or number < cast(:before as integer)) and (:kind is null or kind = :kind)
          and (:q is null or instr(searchKey(coalesce(subject, '') || ' ' || coalesce(reading, '') || ' ' || coalesce(note, '')), searchKey(:q)))
        order by number desc limit coalesce(:limit, 20) + 1)");
    Json next;
    if (const size_t limit = size_t(std::stoul(call.values.value("limit", "20")));
        items.size() > limit) {
        items.resize(limit);
        next = items.back()["id"];
    }
    return Json{{"items", items}, {"nextCursor", next}};
}

static Response feedback(Call &call) {
    return report(call,
        {.kind = "app_feedback", .detail = call.text("category"), .note = call.text("message")});
}

std::vector<Route> reportRoutes() {
    return {
        {"POST", "/v1/feedback", feedback},
        {"GET", "/v1/feedback/history", history},
    };
}

}  // namespace dev
