#include "capture_history.h"
#include "core/json/codec.h"
#include "features/game_ocr/words/game_terms.h"
#include "speaker_names.h"

static const std::string readerRevision = "ja-local-pixels-v1";

Json recordOf(const OcrObservation &observation, bool anchor) {
    Json record{{"type", anchor ? "aiAnchor" : "observation"}};
    record.update(encode(observation));
    if (!anchor && observation.source != CaptureMode::ai)
        record["recognizerRevision"] = readerRevision;
    return record;
}

Json recordOf(const GameProfileAiAttempt &attempt, bool reused) {
    Json record{{"type", "ai"}};
    record.update(encode(attempt));
    if (reused) record["reused"] = true;
    return record;
}

QString CaptureHistory::apply(const Json &record) {
    const auto type = decode<QString>(entryOf(record, "type"));
    if (type == "runStarted") {
        runs += decode<GameProfileRun>(record);
    } else if (type == "runEnded") {
        const auto runId = decode<QString>(entryOf(record, "runId"));
        decode<DateTime>(entryOf(record, "at"));
        if (std::ranges::find(runs, runId, &GameProfileRun::runId) == runs.end())
            throw JsonFormatError("the end of an unknown run");
    } else if (type == "aiAnchor") {
        const auto anchor = decode<OcrObservation>(record);
        byId_[anchor.id] = anchor;
    } else if (type == "observation") {
        return take(decode<OcrObservation>(record),
            entryOf(record, "recognizerRevision") == readerRevision);
    } else if (type == "ai") {
        take(decode<GameProfileAiAttempt>(record), entryOf(record, "reused") == true);
    } else if (type != "frame") {
        throw JsonFormatError("Unknown game OCR history record");
    }
    return {};
}

/// Models read some lines before they are complete. One that ends, or stood for a while, is
/// complete.
static bool isContinued(const OcrObservation &line, const OcrObservation &next) {
    static const QString ends = "。．.！!？?」』♪";
    const QString said = gameOcrTextIdentity(line.text), now = gameOcrTextIdentity(next.text);
    const bool isComplete = ends.contains(line.text.trimmed().back()) ||
        next.at.moment() - line.at.moment() > std::chrono::seconds(2);
    return !isComplete && now.startsWith(said);
}

static Moment momentOf(const OcrObservation &line) { return line.at.moment(); }

static bool isOf(const OcrObservation &line, const QString &regionId, const QString &runId) {
    return (regionId.isEmpty() || line.regionId == regionId) &&
        (runId.isEmpty() || line.runId == runId);
}

/// Finds an earlier version of the line: a piece of it, or the same picture if both this device and
/// a model read it.
QList<OcrObservation>::iterator CaptureHistory::versionOf(const OcrObservation &line) {
    const OcrObservation *before = find(latest_.value({line.runId, line.regionId}));
    const bool isPiece = before && momentOf(*before) <= momentOf(line) &&
        !gameOcrTextIdentity(before->text).isEmpty() &&
        line.replacesLast.value_or(isContinued(*before, line));
    const auto [first, last] =
        std::ranges::equal_range(observations, momentOf(isPiece ? *before : line), {}, momentOf);
    const auto version = std::find_if(first, last, [&](const OcrObservation &other) {
        return other.runId == line.runId && other.regionId == line.regionId;
    });
    return version == last ? observations.end() : version;
}

QString CaptureHistory::take(const OcrObservation &observation, bool readHere) {
    if (const auto *known = find(observation.id); known && !known->text.isEmpty())
        return observation.text.isEmpty() ? takeBack(*known) : QString();
    const auto end = std::ranges::upper_bound(observations, momentOf(observation), {}, momentOf);
    qsizetype place = end - observations.begin();
    QString image;  // of the earlier version
    if (const auto version = versionOf(observation); version != observations.end()) {
        // a name that is read again stays above its line, which was seen at the same time
        const bool isSameTime = momentOf(*version) == momentOf(observation);
        place = isSameTime ? version - observations.begin() : place - (version < end);
        image = remove(version);
    }
    observations.insert(place, observation);
    if (observation.imageId) ++images[*observation.imageId];

    const QString identity = gameOcrTextIdentity(observation.text);
    // a model may answer after the next line was read
    QString &latest = latest_[{observation.runId, observation.regionId}];
    const OcrObservation *before = find(latest);
    if (!before || momentOf(*before) <= momentOf(observation)) latest = observation.id;
    byId_[observation.id] = observation;
    if (!identity.isEmpty()) seen_.insert({observation.regionId, identity});
    if (readHere && !observation.frameKey.isEmpty())
        cachedTexts_[{observation.frameKey, observation.regionId}] = observation.text;
    return unused(image);
}

QString CaptureHistory::takeBack(const OcrObservation &line) {
    const auto place = std::ranges::find(observations, line.id, &OcrObservation::id);
    if (place == observations.end()) return {};
    const QString image = remove(place);
    const auto before = std::find_if(observations.rbegin(), observations.rend(),
        [&](const OcrObservation &other) { return isOf(other, line.regionId, line.runId); });
    latest_[{line.runId, line.regionId}] = before == observations.rend() ? QString() : before->id;
    return unused(image);
}

/// Returns the ID of its image, or empty.
QString CaptureHistory::remove(QList<OcrObservation>::iterator line) {
    const QString image = line->imageId.value_or(QString());
    --images[image];
    observations.erase(line);
    return image;
}

/// Returns the image if no line needs it any longer, else empty.
QString CaptureHistory::unused(const QString &image) {
    if (images.value(image) > 0) return {};
    images.remove(image);
    return image;
}

void CaptureHistory::take(const GameProfileAiAttempt &attempt, bool reused) {
    const auto *observation = find(attempt.observationId);
    if (!observation) throw JsonFormatError("a response without a request");
    attempts[attempt.observationId] = attempt;
    auto &answer = cachedAnswers_[{observation->frameKey + attempt.model, observation->regionId}];
    if (attempt.isAnswer() && (answer.status != "ok" || attempt.status == "ok")) answer = attempt;
    if (!attempt.automatic || reused) return;
    requested += attempt.status == "requested";
    completed += attempt.status == "ok";
    skipped += attempt.status == "skipped";
}

void CaptureHistory::sort() {
    std::ranges::sort(runs, {}, [](const GameProfileRun &run) { return run.at.moment(); });
}

const OcrObservation *CaptureHistory::find(const QString &id) const {
    const auto found = byId_.constFind(id);
    return found == byId_.cend() ? nullptr : &*found;
}

bool CaptureHistory::isNew(const QString &regionId, const QString &text) const {
    return !text.isEmpty() && !seen_.contains({regionId, gameOcrTextIdentity(text)});
}

std::optional<QString> CaptureHistory::cachedText(
    const QString &frameKey, const QString &regionId) const {
    const auto found = cachedTexts_.constFind({frameKey, regionId});
    return found == cachedTexts_.cend() ? std::nullopt : std::optional(*found);
}

std::optional<GameProfileAiAttempt> CaptureHistory::cachedAnswer(
    const QString &frameKey, const QString &regionId, const QString &model) const {
    const auto found = cachedAnswers_.constFind({frameKey + model, regionId});
    return found == cachedAnswers_.cend() || found->status.isEmpty() ? std::nullopt
                                                                     : std::optional(*found);
}

QList<OcrObservation> CaptureHistory::page(
    const OcrObservation *after, int most, const QString &regionId, const QString &runId) const {
    auto line = observations.rbegin();
    if (after) {
        line = std::ranges::find(
            observations.rbegin(), observations.rend(), after->id, &OcrObservation::id);
        if (line != observations.rend()) ++line;
        else
            line = std::find_if(
                observations.rbegin(), observations.rend(), [&](const OcrObservation &older) {
                    return older.at.moment() < after->at.moment();
                });
    }
    QList<OcrObservation> page;
    for (; line != observations.rend() && page.size() < most; ++line)
        if (isOf(*line, regionId, runId)) page += *line;
    return page;
}

int CaptureHistory::count(const QString &regionId, const QString &runId) const {
    if (regionId.isEmpty() && runId.isEmpty()) return int(observations.size());
    return int(std::ranges::count_if(
        observations, [&](const OcrObservation &line) { return isOf(line, regionId, runId); }));
}

QStringList CaptureHistory::context(const OcrObservation &line) const {
    QList<OcrObservation> lines;
    for (const OcrObservation &one : observations)
        if (one.runId == line.runId && one.regionId == line.regionId) lines += one;
    const auto place = std::ranges::find(lines, line.id, &OcrObservation::id) - lines.begin();
    QStringList texts;
    for (const auto beside : {place - 1, place + 1})
        if (place < lines.size() && beside >= 0 && beside < lines.size() &&
            !lines[beside].text.isEmpty())
            texts += lines[beside].text;
    return texts;
}

QString CaptureHistory::lastLineId() const {
    return observations.isEmpty() ? QString() : observations.last().id;
}

const OcrObservation *CaptureHistory::lastLineWith(
    const QString &regionId, const QString &text) const {
    const auto line =
        std::find_if(observations.rbegin(), observations.rend(), [&](const OcrObservation &each) {
            return each.regionId == regionId && isSameText(each.text, text);
        });
    return line == observations.rend() ? nullptr : &*line;
}

/// Without the speaker's name in its first row.
static QString withoutName(const QString &text) {
    const bool hasName = text.contains('\n') && mayBeName(text.section('\n', 0, 0));
    return hasName ? text.section('\n', 1) : text;
}

/// A log may have the names of the speakers in a column of its own.
bool CaptureHistory::isLog(const QString &text) const {
    const qsizetype most = 100;
    const QString shown = gameOcrTextIdentity(text);
    const auto lines = observations.last(std::min(most, observations.size()));
    QStringList before;
    for (const OcrObservation &line : lines) before += gameOcrTextIdentity(withoutName(line.text));
    for (qsizetype first = 0; first < before.size(); ++first) {
        qsizetype known = 0, end = 0, next = first, texts = 0;
        for (; next < before.size() && !before[next].isEmpty(); ++next) {
            const auto place = shown.indexOf(before[next], end);
            if (place < 0 && mayBeName(lines[next].text)) continue;
            if (place < 0) break;
            known += before[next].size();
            end = place + before[next].size();
            if (!texts || !lines[next].isAdded()) ++texts;
        }
        if (texts > 1 && known * 2 > shown.size()) return true;
    }
    return false;
}
