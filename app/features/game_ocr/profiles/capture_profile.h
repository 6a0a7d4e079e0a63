#pragma once
#include "core/json/json.h"
#include "core/json/wire_names.h"
#include "domain/game_ocr/capture_messages.h"
#include <QSet>
#include <QUuid>

/// A failure of a profile, with a code such as "targetMissing".
struct GameProfileFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

inline QString newGameProfileId() { return QUuid::createUuid().toString(QUuid::WithoutBraces); }

/// When a region is sent to the language model: never, when this device reads a new text, or with
/// each new image, whose text then replaces that of this device.
namespace GameRegionAiMode {
Q_NAMESPACE
QML_ELEMENT
enum Value { LocalOnly, AssistNew, AiFirst, unknown };
Q_ENUM_NS(Value)
WIRE_NAMES(Value, "localOnly", "assistNew", "aiFirst")
}  // namespace GameRegionAiMode

/// An area of a game's window that is recognized separately, such as the dialogue.
struct CaptureRegion {
    VALUE(CaptureRegion)
    QML_VALUE_TYPE(captureRegion)
    FIELD(QString, id);
    FIELD(double, x) = 0;  // relative to the window, like the following
    FIELD(double, y) = 0;
    FIELD(double, width) = 1;
    FIELD(double, height) = 1;
    FIELD(QString, label);
    FIELD(GameRegionAiMode::Value, aiMode) = GameRegionAiMode::LocalOnly;
    Q_PROPERTY(int mode READ mode FINAL)  // the same for QML
    int mode() const { return aiMode; }
    OPTIONAL(QString, aiProvider);
    OPTIONAL(int, drawnWidth);  // as in `GameProfileRegion`
    OPTIONAL(int, drawnHeight);
    OPTIONAL(int, contentWidth);
    OPTIONAL(int, contentHeight);

    GameProfileRegion coordinates() const {
        return {.id = id,
            .x = x,
            .y = y,
            .width = width,
            .height = height,
            .drawnWidth = drawnWidth,
            .drawnHeight = drawnHeight,
            .contentWidth = contentWidth,
            .contentHeight = contentHeight};
    }
    bool usesAi() const { return aiMode != GameRegionAiMode::LocalOnly; }
    bool isValid() const {
        return coordinates().isValid() &&
            (!usesAi() || (aiProvider && QStringList{"openai", "claude"}.contains(*aiProvider)));
    }
};

/// Settings for reading a game: its window and the regions in it.
struct CaptureProfile {
    VALUE(CaptureProfile)
    QML_VALUE_TYPE(captureProfile)
    FIELD(QString, id);
    FIELD(QString, name);
    FIELD(int, revision) = 0;  // incremented by each save
    FIELD(GameProfileTarget, target);
    FIELD(QList<CaptureRegion>, regions);  // in reading order

    bool isValid() const;
};

Json storedForm(const CaptureProfile &profile);
CaptureProfile storedProfile(Json json);

/// Prepares an edited profile for saving. A region with a new position gets a new ID, so that old
/// results aren't assigned to it.
CaptureProfile nextRevision(CaptureProfile profile, const CaptureProfile &before);

/// Finds the window or screen of a profile among the current ones.
GameProfileTarget findTarget(const GameProfileTarget &wanted, QList<GameProfileTarget> there);

/// Follows the window or screen of a profile while it is read. When it has gone, only the same game
/// takes its place: not its other windows, such as its settings, which were open beside it.
class TargetFollower {
public:
    /// Returns the current target. Throws if it isn't there.
    const GameProfileTarget &find(const GameProfileTarget &wanted, QList<GameProfileTarget> there);

private:
    GameProfileTarget current_;
    QSet<QString> others_;  // IDs of what was open beside it
};
