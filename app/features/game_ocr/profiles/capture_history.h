#pragma once
#include "core/date_time.h"
#include "core/json/json.h"
#include <QHash>
#include <QSet>

/// What was read in a region at a certain time.
struct OcrObservation {
    VALUE(OcrObservation)
    QML_VALUE_TYPE(ocrObservation)
    FIELD(QString, id);
    FIELD(QString, runId);
    FIELD(QString, regionId);
    FIELD(QString, regionLabel);
    FIELD(QString, text);
    FIELD(QString, source);  // "live", "once" or "ai"
    FIELD(QString, frameKey);
    OPTIONAL(QString, imageId);
    FIELD(DateTime, at);
    FIELD(bool, isNew) = false;  // this region never said it before
};

/// From the start of the reading to its end.
struct GameProfileRun {
    VALUE(GameProfileRun)
    QML_VALUE_TYPE(gameProfileRun)
    FIELD(QString, runId);
    FIELD(DateTime, at);
    FIELD(QString, mode);  // "live" or "once"
};

/// What became of a picture that was to go to the assistant.
struct GameProfileAiAttempt {
    VALUE(GameProfileAiAttempt)
    QML_VALUE_TYPE(gameProfileAiAttempt)
    FIELD(QString, observationId);
    FIELD(QString, provider);
    FIELD(QString, model);
    // "requested", "ok", "empty", "skipped" or why it failed
    FIELD(QString, status);
    FIELD(bool, automatic) = false;
    FIELD(QString, text);

    /// The same picture would give the same answer.
    bool isAnswer() const { return status == "ok" || status == "empty" || status == "refused"; }
    /// What the assistant has read, or nothing where it didn't.
    std::optional<QString> said() const {
        return status == "ok" || status == "empty" ? std::optional(text) : std::nullopt;
    }
};

/// All that was read with a profile, put together from its records.
class CaptureHistory {
public:
    void apply(const Json &record);
    /// Files are read in any order.
    void sort();

    // the oldest first. A line that was read while it appeared stands here once
    QList<OcrObservation> observations;
    QList<GameProfileRun> runs;
    QHash<QString, GameProfileAiAttempt> attempts;  // the latest, by observation
    QSet<QString> images;                           // that somebody may still want to see
    int requested = 0, completed = 0, skipped = 0;  // of what went to the assistant by itself

    const OcrObservation *find(const QString &id) const;
    bool isNew(const QString &regionId, const QString &text) const;
    /// What this device has read in the same pixels before.
    std::optional<QString> textOf(const QString &frameKey, const QString &regionId) const;
    /// What the assistant has read in them.
    std::optional<GameProfileAiAttempt> answerFor(
        const QString &frameKey, const QString &regionId, const QString &model) const;
    /// At most so many, the newest first, that come after this one.
    QList<OcrObservation> page(const OcrObservation *after, int most, const QString &regionId = {},
        const QString &runId = {}) const;
    int count(const QString &regionId = {}, const QString &runId = {}) const;
    /// What was said in the region just before and after it.
    QStringList around(const OcrObservation &line) const;

private:
    using Key = std::pair<QString, QString>;
    void take(const OcrObservation &observation, bool readHere);
    void take(const GameProfileAiAttempt &attempt, bool reused);
    QHash<QString, OcrObservation> byId_;
    // by run and region: the last line, and its text as it is compared
    QHash<Key, std::pair<QString, QString>> latest_;
    QSet<Key> seen_;                            // region and text
    QHash<Key, QString> texts_;                 // by pixels and region
    QHash<Key, GameProfileAiAttempt> answers_;  // by pixels and region, and the model
};

/// The records as they are stored.
Json recordOf(const OcrObservation &observation, bool anchor = false);
Json recordOf(const GameProfileAiAttempt &attempt, bool reused = false);
