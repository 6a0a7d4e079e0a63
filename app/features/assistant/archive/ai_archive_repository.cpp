/*
 * Keeps the conversations on this device and those in the server's archive in step. A
 * synchronization reads digests of the local ones, downloads and merges revisions that no receipt
 * covers, then uploads what still differs; restoring leaves out the upload. A receipt holds the
 * archive's generation, the revision and the digest of the content last exchanged, and most
 * decisions compare it with the list of the archive and the local digest. Such comparisons need
 * fresh digests, so readDigests has to run before them. A preference marks a backup or restore
 * until it succeeds, so that resume can continue it.
 */
#include "ai_archive_repository.h"
#include "conversation_merge.h"
#include "core/background.h"
#include "core/waiting.h"
#include "data/api/server_call_codec.h"
#include "data/http/api_failure.h"
#include "data/repositories/retry_unanswered.h"
#include "features/assistant/turn_plan.h"
#include "l10n/texts.h"
#include "transfer_format.h"
#include "ui.h"
#include <QCryptographicHash>
#include <QUuid>

namespace {

/// Hash for comparing two copies. Never sent to the server.
QByteArray digestOf(const Json &conversation) {
    return QCryptographicHash::hash(canonicalForm(conversation), QCryptographicHash::Sha256)
        .toBase64(QByteArray::Base64UrlEncoding);
}

/// A conversation as it is sent, with the digest of what is stored here.
struct Parcel {
    QByteArray digest;
    PackedConversation packed;
};
Parcel parcelOf(const QByteArray &stored, const QString &language, const AttachmentLabels &labels) {
    Json conversation = parseJson(stored);
    // Taken before the language is filled in and the texts are sanitized, since readDigests hashes
    // the stored text. A digest of the sent form could differ from that, and the conversation
    // would seem changed right after its upload.
    const QByteArray digest = digestOf(conversation);
    if (conversation["responseLanguage"].is_null())
        conversation["responseLanguage"] = encode(language);
    Json backup{{"sessions", Json::array({std::move(conversation)})}};
    sanitizeChatBackup(backup, labels);
    return {digest, packed(backup["sessions"][0])};
}

}  // namespace

AiArchiveRepository::AiArchiveRepository(Session &session)
    : session_(session),
      store_(session.service<ChatSessionStore>()),
      receipts_(*session.platform.preferences, session.userId),
      list_(session.api.aiArchiveController(), [this] { return likelyChanged(); }) {}

Task<> AiArchiveRepository::pass(Checkpoint checkpoint) {
    // Called between the steps of a transfer. The exception is no HttpFailure, so the handlers
    // that retry a conflict or put off a failed download let it through, and the transfer ends.
    if (store_.isClosed()) throw std::runtime_error("The learner is signing out");
    if (checkpoint) co_await checkpoint();
}

/// Remembers which archive there is: a sign-out without connection deletes what that one has.
Task<AiArchiveInfo> AiArchiveRepository::info() {
    const AiArchiveInfo info = co_await client().getAiArchiveInfo();
    if (receipts_.generation().value_or("") != info.generation.value_or(""))
        co_await receipts_.saveGeneration(info.generation);
    co_return info;
}

void AiArchiveRepository::requireScope(const AiArchiveInfo &info) const {
    if (!info.writesEnabled) throw AiArchiveUnavailable();
    // Consent counts for one generation only. If the archive was deleted and begun anew, the
    // stored generation no longer matches and the learner is asked again. The test for an absent
    // generation is needed because two empty optionals would be equal.
    if (!info.consentAccepted || !info.generation || !info.revision ||
        session_.platform.preferences->text(scopeKey()) != info.generation)
        throw AiArchiveConsentRequired();
}

Task<> AiArchiveRepository::acceptScope() {
    const AiArchiveInfo before = co_await this->info();
    if (!before.writesEnabled) throw AiArchiveUnavailable();
    const AiArchiveInfo info =
        co_await retryUnanswered(*this, [this] { return client().acceptAiArchiveConsent(); });
    if (!info.writesEnabled || !info.consentAccepted || !info.generation)
        throw AiArchiveConsentRequired();
    // This is the value that requireScope compares. It is stored only after the server has
    // confirmed the consent, so a failed request leaves the device without it.
    co_await session_.platform.preferences->setText(scopeKey(), *info.generation);
}

/// On another device, the learner probably starts a conversation or continues one of the latest.
QStringList AiArchiveRepository::likelyChanged() const {
    QStringList keys{newSessionKeyFor(GeneralScope(), momentNow())};
    for (const ChatSessionMeta &latest : store_.sessionIndex().mid(0, 3)) keys += latest.key;
    return keys;
}

/// Identifies what is stored of a conversation, so that nobody has to read its messages.
static QString stateOf(const auto &record) {
    // Works for a ChatRecord and for a remembered Digest alike, since both have body and about.
    // That lets receive compute the state without looking up the record.
    const QByteArray stored = record.body.toUtf8() + jsonBytes(record.about);
    return QCryptographicHash::hash(stored, QCryptographicHash::Sha256).toBase64();
}

/// Conversations that have changed since their digest was read.
QStringList AiArchiveRepository::unread() const {
    QStringList keys;
    for (const ChatRecord &record : store_.records()) {
        const QString key = record.key();
        const auto known = digests_.constFind(key);
        if (known == digests_.cend() || known->body != record.body || known->about != record.about)
            keys += key;
    }
    return keys;
}

/// Unless it `checksTexts`, which may be damaged, it only reads conversations that changed since
/// the last call, or since they were synchronized.
Task<> AiArchiveRepository::readDigests(bool checksTexts) {
    QHash<QString, QString> read;
    for (const QString &key : checksTexts ? store_.keys() : unread()) {
        const auto record = store_.record(key);
        if (!record) continue;
        const auto seen = receipts_.seen(key);
        const QString state = stateOf(*record);
        // Stays empty if the text is unavailable or can't be parsed. An empty digest differs from
        // that of an archived conversation, so a download can replace the text, and send refuses
        // to upload it.
        QByteArray digest;
        // The receipt was saved for exactly this stored state, so its digest still holds and the
        // messages needn't be read. The digest is Base64, so it survives the way through a QString
        // and back.
        if (seen && seen->state == state && !checksTexts) {
            digest = seen->digest.toLatin1();
        } else {
            const auto stored = store_.text(*record);
            try {
                if (stored)
                    digest =
                        co_await inBackground([stored] { return digestOf(parseJson(*stored)); });
            } catch (const JsonError &failure) {
                qWarning("A conversation can't be read: %s", failure.what());
            }
            read[key] = state;
        }
        // Remembered even if the digest is empty. Otherwise unread would return a damaged
        // conversation on each call.
        digests_[key] = {record->body, record->about, digest};
    }
    QHash<QString, SeenInArchive> unchanged;
    for (const auto &[key, state] : read.asKeyValueRange()) {
        // Looked up again, because receipts may have changed while digests were computed in the
        // background. If the content is what was synchronized and only its stored form differs,
        // the receipt gets the new state, and the next start can skip reading it.
        auto seen = receipts_.seen(key);
        if (!seen || seen->digest != digests_[key].value) continue;
        seen->state = state;
        unchanged[key] = *seen;
    }
    if (!unchanged.isEmpty()) co_await receipts_.saveSeen(unchanged);
}

void AiArchiveRepository::fetchAgain(const QString &key) {
    checkAgain();
    // Without a receipt, isKnownThere rejects whatever revision the archive lists, so the
    // conversation is downloaded. Without the digest, the next readDigests looks at the stored
    // text again, as it has no receipt to take a shortcut with.
    digests_.remove(key);
    receipts_.forgetSeen(key);
}

/// Whether this device has synchronized that revision and has no later changes.
bool AiArchiveRepository::isKnownThere(const QString &key, const QString &revision) const {
    // The generation matters because a receipt from a deleted archive says nothing about the
    // present one. The digest check makes a local edit count as unknown even if the archive still
    // has the same revision.
    const auto seen = receipts_.seen(key);
    return seen && seen->generation == list_.generation() && seen->revision == revision &&
        seen->digest == digests_.value(key).value;
}

/// Retries after a conflict with another device, whose changes are downloaded first.
Task<bool> AiArchiveRepository::synchronize(Checkpoint checkpoint) {
    // The flag is cleared as it is read, so one request for a full check leads to one full
    // listing, even if this run fails later.
    if (std::exchange(checksAll_, false)) list_.forget();
    for (int attempt = 1;; ++attempt) {
        try {
            co_await pass(checkpoint);
            const AiArchiveInfo info = co_await this->info();
            requireScope(info);
            co_await download(info, BothWays, checkpoint);
            co_await upload(checkpoint);
            co_await noteMerged();
            co_return list_.isCurrent();
        } catch (const HttpFailure &failure) {
            // A 409 in the first attempt leads to a new listing, a download of the other device's
            // changes and an upload based on the new revisions. A second 409, or any other
            // failure, goes to the caller.
            if (attempt == 2 || failure.status() != 409) throw;
        }
        list_.forget();
    }
}

/// The transfer that is running, "backup" or "restore".
static QString transferKey(const Session &session) {
    return "ai_archive_transfer:" + session.userId;
}

bool AiArchiveRepository::isInterrupted(const Session &session) {
    return session.platform.preferences->text(transferKey(session)).has_value();
}

Task<> AiArchiveRepository::endTransfer(Session &session) {
    co_await session.platform.preferences->remove(transferKey(session));
}

Task<> AiArchiveRepository::resume(Checkpoint checkpoint) {
    const auto transfer = session_.platform.preferences->text(transferKey(session_));
    // Anything but a noted restore leads to a backup, also if no transfer was noted.
    return transfer == "restore" ? restore(checkpoint) : backUp(checkpoint);
}

void AiArchiveRepository::show(std::optional<Progress> transfer) {
    transfer_ = transfer;
    emit transferChanged();
}

/// Not for a synchronization in the background. Never counts backwards, although a conflict with
/// another device starts it again.
void AiArchiveRepository::noteProgress(qsizetype left, qsizetype total) {
    if (!transfer_) return;
    // With 10 in total and 4 left, 6 are done. If a conflict then starts again with 10 left, the
    // count stays at 6 until fewer than 4 are left.
    const int all = std::max(int(total), transfer_->total);
    show(Progress{std::max(all - int(left), transfer_->done), all});
}

/// The transfer ends with the returned object.
std::shared_ptr<void> AiArchiveRepository::beginTransfer() {
    show(Progress());
    // The pointer owns nothing; its deleter only clears the progress. That happens on return as
    // well as on an exception. The QPointer covers a repository that is destroyed before the
    // transfer's last reference.
    return {this, [self = QPointer(this)](void *) {
                if (self) self->show({});
            }};
}

Task<> AiArchiveRepository::backUp(Checkpoint checkpoint) {
    const std::shared_ptr<void> running = beginTransfer();
    // Noted before the work and removed only after it has succeeded, so a failure or the end of
    // the app leaves the mark for isInterrupted and resume.
    co_await session_.platform.preferences->setText(transferKey(session_), "backup");
    co_await synchronize(checkpoint);
    co_await endTransfer(session_);
}

Task<> AiArchiveRepository::restore(Checkpoint checkpoint) {
    const std::shared_ptr<void> running = beginTransfer();
    co_await session_.platform.preferences->setText(transferKey(session_), "restore");
    QString restored;
    for (int run = 1; run <= 2; ++run) {  // the second for what has changed during the first
        const AiArchiveInfo info = co_await this->info();
        // If the first run restored revision r1 and the archive still has r1, there is nothing to
        // add. If it has r2 by now, the second run fetches the difference.
        if (info.revision == restored) break;
        if (!info.generation || !info.revision) {
            // An archive deleted after the first run does no harm if everything could be read,
            // since its conversations are here. Otherwise the mark is removed before throwing, as
            // resuming couldn't bring back anything.
            if (!restored.isEmpty() && unreadable_.isEmpty()) break;
            co_await endTransfer(session_);
            throw AiArchiveDeleted();
        }
        list_.forget();
        try {
            co_await download(info, OnlyDown, checkpoint);
            restored = *info.revision;
        } catch (const HttpFailure &) {
            // A conflict in the first run is left to the second, which starts from fresh
            // information. Other failures end the restore and keep its mark.
            if (run == 2 || !answered(std::current_exception(), 409)) throw;
        }
    }
    co_await noteMerged();
    co_await endTransfer(session_);
}

Task<> AiArchiveRepository::restoreNextTime() {
    const auto isThere = [this](const ChatRecord &record) {
        return record.count && receipts_.seen(record.key());
    };
    auto &preferences = *session_.platform.preferences;
    const QString key = transferKey(session_);
    // A receipt for a conversation with messages shows that this device has exchanged something
    // with the archive. Without one, a noted backup is dropped, but a restore that was already
    // noted remains.
    if (std::ranges::any_of(store_.records(), isThere))
        co_await preferences.setText(key, "restore");
    else if (preferences.text(key) != "restore") co_await preferences.remove(key);
}

Task<> AiArchiveRepository::completeNextTime() {
    const bool isComplete = receipts_.merged() && arriving_.isEmpty();
    // A transfer that is already noted keeps its kind: a backup must not turn into a restore here.
    if (!isComplete && !isInterrupted(session_) && hasAny()) co_await restoreNextTime();
}

/// The last updated first. Those with damaged metadata are last.
static QList<AiArchiveSession> latestFirst(const QList<AiArchiveSession> &sessions) {
    // A multimap, since conversations may share a time and none may get lost. If the metadata
    // can't be read, the time keeps its default value.
    std::multimap<Moment, AiArchiveSession, std::greater<>> sorted;
    for (const AiArchiveSession &session : sessions) {
        Moment updatedAt;
        try {
            const Json metadata = parseJson(session.metadataJson);
            updatedAt = decodeTime(entryOf(metadata, "updatedAt")).moment();
        } catch (const JsonError &) {}
        sorted.emplace(updatedAt, session);
    }
    QList<AiArchiveSession> latest;
    for (const auto &[updatedAt, session] : sorted) latest += session;
    return latest;
}

/// Merges the conversations that have changed in the archive. The latest are first, since a long
/// history takes minutes, and the assistant opens the latest one that has arrived.
Task<> AiArchiveRepository::download(
    AiArchiveInfo info, Direction direction, Checkpoint checkpoint) {
    // Has to come before follow, after which the list has the new generation. Announcements from
    // another archive would name revisions that can't be fetched from this one.
    if (info.generation != list_.generation()) arriving_.clear();
    list_.follow(info);
    co_await readDigests(direction == OnlyDown);  // restoring replaces damaged texts
    co_await pass(checkpoint);
    while (const auto page = co_await list_.next()) {
        // Announcements are kept in a member, so those not yet fetched survive a failure. A later
        // revision replaces an earlier one of the same conversation. One that couldn't be read is
        // left out until the archive has another revision of it.
        for (const AiArchiveSession &announced : page->sessions)
            if (!isKnownThere(announced.sessionKey, announced.revision) &&
                unreadable_.value(announced.sessionKey) != announced.revision)
                arriving_[announced.sessionKey] = announced;
        co_await pass(checkpoint);
    }
    const auto latest =
        co_await inBackground([all = arriving_.values()] { return latestFirst(all); });
    // A set, so that a conversation changed on both sides counts once: a and b arriving, b and c
    // unsent make 3.
    QSet<QString> differing(arriving_.keyBegin(), arriving_.keyEnd());
    if (direction == BothWays)
        for (const QString &key : unsent()) differing += key;
    const qsizetype total = direction == BothWays ? countAll() : list_.size();
    noteProgress(differing.size(), total);
    // Each batch is merged before the next is fetched, so an interruption loses little. With 45
    // conversations the batches have 20, 20 and 5, and the minimum keeps the last step at 45
    // instead of 60.
    for (qsizetype i = 0; i < latest.size(); i += 20) {
        co_await receive(latest.mid(i, 20), checkpoint);
        noteProgress(differing.size() - std::min(i + 20, latest.size()), total);
    }
}

/// Downloads some conversations in parallel. Those that arrive are kept, also if others fail.
Task<> AiArchiveRepository::receive(QList<AiArchiveSession> some, Checkpoint checkpoint) {
    std::vector<std::pair<AiArchiveSession, Task<Arrived>>> fetched;
    for (const AiArchiveSession &announced : some)
        fetched.emplace_back(announced, fetch(announced, checkpoint));
    QList<QByteArray> arrived;
    QHash<QString, SeenInArchive> seen;
    QStringList missing;
    std::exception_ptr failed;
    for (const auto &[announced, arrival] : fetched) {
        const QString &key = announced.sessionKey;
        unreadable_.remove(key);
        try {
            const auto [conversation, digest] = co_await arrival;
            const Digest here = digests_.value(key);
            const bool isNew = digest != here.value;
            if (isNew) arrived += conversation;
            // The digest is that of the archived version, not of the merged one. If merging keeps
            // local messages that the archive lacks, the digests differ afterwards, and unsent
            // lists the conversation for upload.
            seen[key] = {
                .generation = list_.generation(), .revision = announced.revision, .digest = digest};
            // Only known if the content is already here. After a merge the stored form is a new
            // one, whose state readDigests adds later.
            if (!isNew) seen[key].state = stateOf(here);
        } catch (const JsonError &failure) {
            qWarning("Skipping an archived conversation: %s", failure.what());
            unreadable_[key] = announced.revision;
        } catch (const HttpFailure &) {
            // Only remembered for now, so that the other downloads can still be merged. The
            // announcement stays in arriving_ for the next time, while that of an unreadable
            // conversation is removed below.
            failed = std::current_exception();
            missing += key;
        }
    }
    co_await pass(checkpoint);
    co_await merge(arrived, seen);
    for (const AiArchiveSession &announced : some)
        if (!missing.contains(announced.sessionKey)) arriving_.remove(announced.sessionKey);
    if (failed) std::rethrow_exception(failed);
}

/// Saves each receipt at once, since a conversation without one seems to be only on this device.
Task<> AiArchiveRepository::merge(
    QList<QByteArray> conversations, QHash<QString, SeenInArchive> seen) {
    // Limits the connection to this call. The handler refers to local variables, so it must not
    // run after they are gone, even if merging throws.
    QObject merging;
    connect(&store_, &ChatSessionStore::merged, &merging, [&](const QString &key) {
        if (seen.contains(key)) receipts_.saveSeen({{key, seen.take(key)}}).detach();
    });
    co_await store_.merge(conversations);
    // The handler has taken out the receipts of merged conversations. What remains is mainly for
    // content that was already here, for which no merge is needed: of 3 receipts with 1 new
    // conversation, 2 are left.
    co_await receipts_.saveSeen(seen);
}

/// Throws a `JsonError` if it is no valid conversation.
Task<AiArchiveRepository::Arrived> AiArchiveRepository::fetch(
    AiArchiveSession announced, Checkpoint checkpoint) {
    QStringList parts;
    for (int part = 0; part < announced.partCount; ++part) {
        co_await pass(checkpoint);
        try {
            parts += (co_await client().getAiArchivePart(
                          list_.generation(), part, announced.revision, announced.sessionKey))
                         .messagesJson;
        } catch (const HttpFailure &) {
            // Reported as a format error, so that receive skips this one conversation and
            // remembers its revision, instead of failing the whole transfer.
            if (isNotFound(std::current_exception())) throw JsonFormatError("A part is missing");
            throw;
        } catch (const JsonError &) {
            throw HttpFailure(HttpResponse{502});  // a captive portal, not a damaged conversation
        }
    }
    co_return co_await inBackground([announced, parts] {
        ConversationAssembler arriving(announced);
        for (const QString &part : parts) arriving.add(part);
        const Json conversation = arriving.conversation();
        checkedConversation(conversation);
        return Arrived{jsonBytes(conversation), digestOf(conversation)};
    });
}

Task<> AiArchiveRepository::noteMerged() {
    if (list_.isCurrent() && !list_.mayHaveMissed() && isBehind(list_.revision()))
        co_await receipts_.saveMerged(list_.revision());
}

bool AiArchiveRepository::isBehind(const QString &revision) const {
    return receipts_.merged() != revision;
}

int AiArchiveRepository::countUnreadable() const {
    int count = 0;
    // A revision that the archive has replaced or no longer lists doesn't count, although its
    // entry may still be here.
    for (const auto &[key, revision] : unreadable_.asKeyValueRange())
        count += list_.revisionOf(key) == revision;
    return count;
}

/// Without new conversations that have no messages, which the learner has only opened.
QStringList AiArchiveRepository::unsent() const {
    QStringList changed;
    for (const ChatRecord &record : store_.records()) {
        const QString key = record.key();
        const auto revision = list_.revisionOf(key);
        // If the archive lists the conversation, the receipt and digest decide. If not, only one
        // without messages needs no upload. Conversations whose archived version is unreadable are
        // left out, so they aren't sent over it.
        const bool isKnown = revision ? isKnownThere(key, *revision) : !record.count;
        if (!isKnown && !unreadable_.contains(key)) changed += key;
    }
    return changed;
}

/// The number of conversations here and in the archive.
qsizetype AiArchiveRepository::countAll() const {
    // Conversations on both sides count once: 5 in the archive and 4 with messages here, 3 of them
    // archived, make 6.
    return list_.size() + std::ranges::count_if(store_.records(), [this](const ChatRecord &record) {
        return record.count && !list_.revisionOf(record.key());
    });
}

Task<> AiArchiveRepository::upload(Checkpoint checkpoint) {
    // The download may have merged something since the last reading, so the digests are brought up
    // to date before unsent compares them.
    co_await readDigests();
    const QStringList changed = unsent();
    const qsizetype total = countAll();
    // Counts down while the index goes up: with 3 changed, left is 3, 2, 1 and the index 0, 1, 2.
    // A conversation deleted meanwhile is skipped but still counts as progress.
    for (qsizetype left = changed.size(); left > 0; noteProgress(--left, total))
        if (const auto record = store_.record(changed[changed.size() - left]))
            co_await send(*record, checkpoint);
}

/// Remembers the ID, so that an interrupted upload of the same content is resumed.
Task<QString> AiArchiveRepository::uploadId(QString key, QByteArray digest) {
    const Json pending = receipts_.pending(key);
    // The ID is copied from the pending upload, so the comparison depends on the rest. Another
    // generation, content or expected revision makes it a different upload, which gets its own ID,
    // saved before it is used.
    Json upload{{"id", entryOf(pending, "id")}, {"generation", encode(list_.generation())},
        {"digest", digest.toStdString()}, {"expected", encode(list_.revisionOf(key))}};
    if (upload != pending) {
        upload["id"] = encode(QUuid::createUuid().toString(QUuid::WithoutBraces));
        co_await receipts_.savePending(key, upload);
    }
    co_return decodeText(upload["id"]);
}

Task<> AiArchiveRepository::send(ChatRecord record, Checkpoint checkpoint) {
    const auto stored = store_.text(record);
    if (!stored || digests_.value(record.key()).value.isEmpty()) co_return;  // damaged
    const QString key = record.key(), generation = list_.generation();
    const auto expected = list_.revisionOf(key);
    const auto [digest, packed] = co_await inBackground(
        [stored, language = replyLanguage(session_), labels = store_.labels()] {
            return parcelOf(*stored, language, labels);
        });

    // Has to be read before uploadId, which may replace the pending entry.
    const Json interrupted = entryOf(receipts_.pending(key), "id");
    const QString id = co_await uploadId(key, digest);
    co_await pass(checkpoint);
    const AiArchiveInfo before = co_await retryUnanswered(*this, [&] {
        return client().startAiArchiveUpload({.expectedRevision = expected,
            .generation = generation,
            .messageCount = packed.messageCount,
            .metadataJson = packed.metadataJson,
            .partCount = int(packed.parts.size()),
            .sessionKey = key,
            .uploadId = id});
    });
    for (int part = 0; part < packed.parts.size(); ++part) {
        co_await pass(checkpoint);
        co_await retryUnanswered(*this, [&] {
            return client().putAiArchivePart(
                id, part, {.generation = generation, .messagesJson = packed.parts[part]});
        });
    }
    co_await pass(checkpoint);
    // With an ID from an earlier run, that run may already have committed, so counting starts at 1
    // and the next commit makes it 2. Only a new ID whose first commit is answered ends at exactly
    // 1.
    int attempts = encode(id) == interrupted ? 1 : 0;
    const AiArchiveInfo after = co_await retryUnanswered(*this, [&] {
        ++attempts;
        return client().commitAiArchiveUpload(id, {.generation = generation});
    });
    list_.uploaded(key, before, after);
    // An earlier attempt may have succeeded, and another device may have continued the conversation
    // since. Without its revision, it is downloaded next time.
    const QString revision = attempts == 1 ? co_await list_.readUploaded(key) : "";
    // Digest and state describe the record as it was when sending began. If the learner writes on
    // during the upload, the stored conversation no longer matches and is sent next time.
    const SeenInArchive seen{
        .generation = generation, .revision = revision, .digest = digest, .state = stateOf(record)};
    co_await receipts_.saveUploaded(key, seen);
}

/// Resumes an interrupted deletion with the same ID.
Task<> AiArchiveRepository::remove(QString revision) {
    Json begun = receipts_.deletion();
    // For a deletion already begun, the archive isn't checked again: the server may have carried
    // it out without the answer arriving, and the check would then report a change. The entry is
    // saved before the request for that reason.
    if (entryOf(begun, "revision") != encode(revision)) {
        const AiArchiveInfo info = co_await this->info();
        if (info.revision != revision || !info.generation) throw AiArchiveChanged();
        begun = {{"id", encode(QUuid::createUuid().toString(QUuid::WithoutBraces))},
            {"generation", encode(info.generation)}, {"revision", encode(revision)}};
        co_await receipts_.saveDeletion(begun);
    }
    const QString generation = decodeText(entryOf(begun, "generation")),
                  id = decodeText(entryOf(begun, "id"));
    co_await retryUnanswered(
        *this, [=, this] { return client().deleteAiArchive(generation, id, revision); });
    co_await endTransfer(session_);
    auto &preferences = *session_.platform.preferences;
    // The consent may already belong to a newer archive, which it must keep.
    if (preferences.text(scopeKey()) == generation) preferences.remove(scopeKey()).detach();
    // Comes last, so that the noted deletion is still there to resume if an earlier step fails.
    co_await receipts_.clear();
}

/// Long polling: the server responds after a while even without changes. Repeated after that or a
/// timeout.
Task<AiArchiveInfo> AiArchiveRepository::waitForChange(AiArchiveInfo known, std::stop_token stop) {
    const QByteArray target = targetOf({"ai", "archive", "changes"},
        {{"generation", known.generation}, {"revision", known.revision}});
    for (;;) {
        // Checked in each round, because an answer with the same generation and revision may still
        // say that writes are disabled or the consent is gone. The target can stay as it is, since
        // only those two values are in it.
        requireScope(known);
        try {
            const HttpResponse answer = co_await client().http.send({.path = target, .stop = stop});
            const auto info = decode<AiArchiveInfo>(parseJson(answer.body));
            if (info.generation != known.generation || info.revision != known.revision)
                co_return info;
            known = info;
        } catch (const HttpFailure &failure) {
            if (failure.kind != HttpFailure::ReceiveTimeout) throw;
        }
    }
}

/// The archive may have been deleted on another device. Without an answer, it counts as the one
/// that this device has used last.
Task<QString> AiArchiveRepository::currentGeneration() {
    Task<AiArchiveInfo> asking = info();
    try {
        // An answer without a generation gives an empty text, so hasMore finds no matching
        // receipt. A timeout or failure instead falls through to the generation remembered by
        // info.
        if (co_await waitWithTimeout(*this, std::chrono::seconds(5), asking))
            co_return (co_await asking).generation.value_or("");
    } catch (const std::exception &) {}
    co_return receipts_.generation().value_or("");
}

bool AiArchiveRepository::hasAny() const {
    const auto generation = receipts_.generation();
    // Uses only what is stored on the device, so it needs no connection and may not know of a
    // deletion elsewhere.
    return generation && std::ranges::any_of(store_.records(), [&](const ChatRecord &record) {
        const auto seen = receipts_.seen(record.key());
        return record.count && seen && seen->generation == generation;
    });
}

/// Ignores what arrives from the archive meanwhile.
Task<bool> AiArchiveRepository::hasMore() {
    QStringList here;
    for (const ChatRecord &record : store_.records())
        if (record.count) here += record.key();
    if (here.isEmpty()) co_return false;
    const QString generation = co_await currentGeneration();
    const auto isNew = [&](const QString &key) {
        const auto seen = receipts_.seen(key);
        return !seen || seen->generation != generation;
    };
    // Receipts alone often settle the question, which saves reading the digests.
    if (std::ranges::any_of(here, isNew)) co_return true;
    co_await readDigests();
    co_return std::ranges::any_of(here, [&](const QString &key) {
        // Receipts may have been forgotten while the digests were read. Testing isNew first also
        // ensures that there is a receipt to compare.
        return isNew(key) || receipts_.seen(key)->digest != digests_.value(key).value;
    });
}
