#pragma once
#include "core/date_time.h"
#include "core/json/json.h"
#include "core/json/wire_names.h"
#include <QHash>
#include <QSet>

/// How a text was recognized: while the game runs, in a run that reads each region once, or by the
/// language model.
enum class CaptureMode { live, once, ai, unknown };
WIRE_NAMES(CaptureMode, "live", "once", "ai")

/// Text recognized in a region.
struct OcrObservation {
    VALUE(OcrObservation)
    QML_VALUE_TYPE(ocrObservation)
    FIELD(QString, id);
    FIELD(QString, runId);
    FIELD(QString, regionId);
    FIELD(QString, regionLabel);
    FIELD(QString, text);
    FIELD(CaptureMode, source) = CaptureMode::live;
    FIELD(QString, frameKey);
    OPTIONAL(QString, imageId);
    FIELD(DateTime, at);
    FIELD(bool, isNew) = false;    // first occurrence of this text in the region
    OPTIONAL(bool, replacesLast);  // the region's last line, of which that was only a piece

    /// Whether it was added to what stood there, see `LineFollower::place`.
    bool isAdded() const { return frameKey.contains('@'); }
};

/// A recording, from start to stop.
struct GameProfileRun {
    VALUE(GameProfileRun)
    QML_VALUE_TYPE(gameProfileRun)
    FIELD(QString, runId);
    FIELD(DateTime, at);
    FIELD(CaptureMode, mode) = CaptureMode::live;
};

/// A request to recognize an image with the language model.
struct GameProfileAiAttempt {
    VALUE(GameProfileAiAttempt)
    QML_VALUE_TYPE(gameProfileAiAttempt)
    FIELD(QString, observationId);
    FIELD(QString, provider);
    FIELD(QString, model);
    // "requested", "ok", "empty", "skipped" or an error code
    FIELD(QString, status);
    FIELD(bool, automatic) = false;
    FIELD(QString, text);

    /// Whether the result is final, so that the same image need not be sent again.
    bool isAnswer() const { return status == "ok" || status == "empty" || status == "refused"; }
    /// The recognized text, or nothing on failure.
    std::optional<QString> said() const {
        return status == "ok" || status == "empty" ? std::optional(text) : std::nullopt;
    }
};

/// The history of a profile, built from its log records.
class CaptureHistory {
public:
    /// Returns the ID of an image that no line needs any longer, or empty.
    QString apply(const Json &record);
    /// Must be called after loading, since files are read in any order.
    void sort();

    // The oldest first. A line that was recognized several times while it appeared is stored once.
    QList<OcrObservation> observations;
    QList<GameProfileRun> runs;
    QHash<QString, GameProfileAiAttempt> attempts;  // latest request by observation ID
    QHash<QString, int> images;                     // number of lines by ID of their image
    bool isWhole = true;                            // every record was readable
    int requested = 0, completed = 0, skipped = 0;  // counts of automatic requests

    const OcrObservation *find(const QString &id) const;
    bool isNew(const QString &regionId, const QString &text) const;
    /// The cached local result for the same pixels.
    std::optional<QString> cachedText(const QString &frameKey, const QString &regionId) const;
    /// The cached result of the language model for the same pixels.
    std::optional<GameProfileAiAttempt> cachedAnswer(
        const QString &frameKey, const QString &regionId, const QString &model) const;
    /// Returns up to `most` entries after this one, the newest first.
    QList<OcrObservation> page(const OcrObservation *after, int most, const QString &regionId = {},
        const QString &runId = {}) const;
    int count(const QString &regionId = {}, const QString &runId = {}) const;
    /// The texts of the region before and after a line.
    QStringList context(const OcrObservation &line) const;
    /// The ID of the last line of all regions.
    QString lastLineId() const;
    const OcrObservation *lastLineWith(const QString &regionId, const QString &text) const;
    /// Whether this is mostly what was said before, in the same order. Then the game's log covers
    /// the current line.
    bool isLog(const QString &text) const;

private:
    using Key = std::pair<QString, QString>;
    QList<OcrObservation>::iterator versionOf(const OcrObservation &observation);
    QString take(const OcrObservation &observation, bool readHere);
    QString takeBack(const OcrObservation &line);
    QString remove(QList<OcrObservation>::iterator line);
    QString unused(const QString &image);
    void take(const GameProfileAiAttempt &attempt, bool reused);
    QHash<QString, OcrObservation> byId_;
    QHash<Key, QString> latest_;                      // ID of the latest line by run and region
    QSet<Key> seen_;                                  // region and text
    QHash<Key, QString> cachedTexts_;                 // by pixels and region
    QHash<Key, GameProfileAiAttempt> cachedAnswers_;  // by pixels and region, and model
};

/// The format of log records.
Json recordOf(const OcrObservation &observation, bool anchor = false);
Json recordOf(const GameProfileAiAttempt &attempt, bool reused = false);
