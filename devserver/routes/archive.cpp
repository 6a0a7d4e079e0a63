/*
 * Serves a learner's archive of conversations, and a separate backup that can be read and deleted.
 * The row in `aiArchives` holds a generation, which stays until the archive is deleted, and a
 * revision, which each new commit replaces. Clients send back the values they know, and outdated
 * ones are refused with 409. An upload goes through `start`, `putPart` for its parts and `commit`,
 * which alone makes it visible as a session.
 */
#include "devserver/routes/routes.h"

namespace dev {

/// The archive is created with the learner's consent.
static Json info(const Call &call) {
    // Without an archive there is no row, so the count inside this query is missing too. The
    // answer then has null for the IDs and the time, 0 sessions and `consentAccepted` false.
    const auto archive = call.row(
        R"(select backedUpAt, generation, revision, (select count(*) from aiSessions where userId = :me) as count
                                     from aiArchives where userId = :me)");
    const auto known = [&](const char *name) { return archive.is_null() ? Json() : archive[name]; };
    const Json count = archive.is_null() ? Json(0) : archive["count"];
    return {{"backedUpAt", known("backedUpAt")}, {"consentAccepted", !archive.is_null()},
        {"exists", count > 0}, {"generation", known("generation")}, {"revision", known("revision")},
        {"sessionCount", count}, {"writesEnabled", true}};
}

static Response accept(Call &call) {
    // Repeated consent keeps the existing row, and with it the generation and revision that
    // clients already know.
    call.run("insert or ignore into aiArchives values (:me, newId(), newId(), null)");
    return info(call);
}

// A value missing from the request counts as null, which matches as long as there is no archive.
static bool isCurrent(const Call &call, const char *name) {
    return info(call)[name] == call.values.value(name, Json());
}

static void refuseOutdated(const Call &call, std::initializer_list<const char *> names) {
    for (const auto *name : names)
        if (!isCurrent(call, name))
            throw HttpError{409, "AI_ARCHIVE_CHANGED", "The archive was changed meanwhile."};
}

static Response changes(Call &call) {
    Response answer = info(call);
    // True only if the client already knows both IDs, so that the answer has no news for it.
    answer.longPoll = isCurrent(call, "generation") && isCurrent(call, "revision");
    return answer;
}

static Response sessions(Call &call) {
    // Both IDs must match, or a commit between two pages could mix two states of the list.
    refuseOutdated(call, {"generation", "revision"});
    // Asks for one row more than wanted: with a limit of 20, a 21st row shows that another page
    // follows.
    auto sessions = call.rows(
        R"(select messageCount, metadataJson, partCount, revision, sessionKey from aiSessions
                                 where userId = :me and (:after is null or sessionKey > :after) order by sessionKey limit :limit + 1)");
    const size_t limit = std::stoul(call.text("limit"));
    const bool more = sessions.size() > limit;
    // The extra row has to go before the cursor is taken. The cursor is the last key delivered,
    // and the next page starts behind it.
    if (more) sessions.resize(limit);
    return Json{{"generation", call.values["generation"]},
        {"nextCursor", more ? sessions.back()["sessionKey"] : Json()},
        {"revision", call.values["revision"]}, {"sessions", sessions}};
}

static Response part(Call &call) {
    // The archive's revision isn't checked: the session's own revision in the query is enough, and
    // commits of other conversations don't interrupt the download.
    refuseOutdated(call, {"generation"});
    // `json_each` numbers the array from 0 with integer keys. Without the cast, a part number
    // given as text would match none of them.
    return call.found(R"(select value as messagesJson from aiSessions, json_each(parts)
                         where userId = :me and sessionKey = :sessionKey and revision = :revision and key = cast(:part as integer))");
}

/// Resumes an upload with the same ID, even if it was already completed.
static Json uploadOf(const Call &call) {
    refuseOutdated(call, {"generation"});
    return call.row(
        "select committed, expectedRevision, sessionKey from aiUploads where uploadId = :uploadId "
        "and userId = :me");
}

static const HttpError conflict{
    409, "AI_ARCHIVE_CHANGED", "This conversation was changed meanwhile."};

// `is` also holds for two nulls: a new conversation has no session to join and expects a null
// revision. If a session exists by then, null no longer matches and the upload is refused.
static void refuseConflict(const Call &call) {
    if (!call.has(R"(select 1 from aiUploads u left join aiSessions s using (userId, sessionKey)
                      where uploadId = :uploadId and s.revision is u.expectedRevision)"))
        throw conflict;
}

static Response start(Call &call) {
    if (uploadOf(call).is_null()) {
        call.run(
            R"(insert into aiUploads (uploadId, userId, expectedRevision, sessionKey, metadataJson, messageCount, partCount)
                    values (:uploadId, :me, :expectedRevision, :sessionKey, :metadataJson, :messageCount, :partCount))");
        // Reads the expected revision from the upload's row, so the insert must come first.
        refuseConflict(call);
    }
    return info(call);
}

static Response putPart(Call &call) {
    if (uploadOf(call).is_null()) throw conflict;
    // A part that is sent again replaces its earlier content.
    call.run("replace into aiUploadParts values (:uploadId, :part, :messagesJson)");
    return 204;
}

/// Deletes the other uploads of this conversation, which can only end in a conflict now.
static Response commit(Call &call) {
    const auto upload = uploadOf(call);
    if (upload.is_null()) throw conflict;
    // A repeated commit must end here: the first one gave the session a new revision, so the check
    // below would report a conflict.
    if (upload["committed"] == 1) return info(call);
    // Checked again, since another upload of this conversation may have been committed after
    // `start`.
    refuseConflict(call);
    const auto parts = call.row(
        R"(select count(*) as count, partCount from aiUploadParts join aiUploads using (uploadId)
                                   where uploadId = :uploadId)");
    // Without any parts, the query still gives a row, with count 0 and a null `partCount`. These
    // differ, so the commit is refused.
    if (parts["count"] != parts["partCount"])
        throw HttpError{400, "INCOMPLETE", "Some parts are missing."};
    // The inner query sorts the parts before they are joined into one array, whose index `part`
    // later uses. The new ID makes uploads based on the old revision conflict.
    call.run(R"(
        replace into aiSessions select userId, sessionKey, newId(), metadataJson, messageCount, partCount,
            (select json_group_array(messagesJson) from (select messagesJson from aiUploadParts where uploadId = :uploadId order by part))
        from aiUploads where uploadId = :uploadId)");
    call.run(R"(
        delete from aiUploads where uploadId <> :uploadId
            and (userId, sessionKey) = (select userId, sessionKey from aiUploads where uploadId = :uploadId))");
    call.run("delete from aiUploadParts where uploadId = :uploadId");
    // The row stays as a mark for repeated commits, while its parts are no longer needed.
    call.run("update aiUploads set committed = 1 where uploadId = :uploadId");
    call.run("update aiArchives set revision = newId(), backedUpAt = now() where userId = :me");
    return info(call);
}

static Response remove(Call &call) {
    // Comes before the check for outdated IDs, which a repeated request would fail because its
    // first run removed the archive.
    if (call.has("select 1 from aiDeletions where requestId = :requestId and userId = :me"))
        return 204;
    refuseOutdated(call, {"generation", "revision"});
    call.run("insert into aiDeletions values (:requestId, :me)");
    call.run("delete from aiArchives where userId = :me");
    return 204;
}

static Response backupInfo(Call &call) {
    const auto backup = call.row(
        "select backedUpAt, true as \"exists?\", revision, sessionCount from aiBackups where "
        "userId = :me");
    return backup.is_null() ? Json{{"backedUpAt", nullptr}, {"exists", false},
                                  {"revision", nullptr}, {"sessionCount", 0}}
                            : backup;
}

std::vector<Route> archiveRoutes() {
    return {
        {"GET", "/v1/ai/archive/info", [](Call &call) { return info(call); }},
        {"POST", "/v1/ai/archive/consent", accept},
        {"GET", "/v1/ai/archive/changes", changes},
        {"GET", "/v1/ai/archive/sessions", sessions},
        {"GET", "/v1/ai/archive/session/parts", part},
        {"POST", "/v1/ai/archive/uploads", start},
        {"PUT", "/v1/ai/archive/uploads/{uploadId}/parts/{part}", putPart},
        {"POST", "/v1/ai/archive/uploads/{uploadId}/commit", commit},
        {"DELETE", "/v1/ai/archive", remove},
        {"GET", "/v1/ai/backup/info", backupInfo},
        {"GET", "/v1/ai/backup",
            [](Call &call) {
                return call.found(
                    "select backedUpAt, revision, 1 as schemaVersion, snapshotJson from aiBackups "
                    "where userId = :me");
            }},
        {"DELETE", "/v1/ai/backup",
            [](Call &call) {
                // Called only for its failure when there is no backup, which keeps that case apart
                // from the 409 below.
                call.found("select 1 from aiBackups where userId = :me");
                // Compares the revision and deletes in one statement. A row comes back only if one
                // was deleted.
                if (!call.has("delete from aiBackups where userId = :me and revision = :revision "
                              "returning 1"))
                    throw HttpError{409, "AI_ARCHIVE_CHANGED", "The backup was changed meanwhile."};
                return 204;
            }},
    };
}

}  // namespace dev
