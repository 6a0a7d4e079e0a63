#pragma once
#include "core/json/json.h"
#include "domain/game_ocr/capture_messages.h"
#include <QUuid>

/// Why a profile can't be kept, or nothing be read with it, told by a code such as "targetMissing".
struct GameProfileFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

inline QString newGameProfileId() { return QUuid::createUuid().toString(QUuid::WithoutBraces); }

/// A part of a game's picture that is read for itself, such as its dialogue.
struct CaptureRegion {
    VALUE(CaptureRegion)
    QML_VALUE_TYPE(captureRegion)
    FIELD(QString, id);
    FIELD(double, x) = 0;  // in fractions of the whole, like the others
    FIELD(double, y) = 0;
    FIELD(double, width) = 1;
    FIELD(double, height) = 1;
    FIELD(QString, label);
    // or "assistNew", "aiFirst": what the assistant does with it
    FIELD(QString, aiMode) = "localOnly";
    OPTIONAL(QString, aiProvider);

    GameProfileRegion coordinates() const {
        return {.id = id, .x = x, .y = y, .width = width, .height = height};
    }
    bool isValid() const {
        return coordinates().isValid() &&
            (aiMode == "localOnly" ||
                (aiProvider && QStringList{"openai", "claude"}.contains(*aiProvider)));
    }
};

/// How a certain game is read: its window, and what of it.
struct CaptureProfile {
    VALUE(CaptureProfile)
    QML_VALUE_TYPE(captureProfile)
    FIELD(QString, id);
    FIELD(QString, name);
    FIELD(int, revision) = 0;  // grows whenever it is saved
    FIELD(GameProfileTarget, target);
    FIELD(QList<CaptureRegion>, regions);  // in the order in which they are read

    bool isValid() const;
};

Json storedForm(const CaptureProfile &profile);
CaptureProfile storedProfile(Json json);

/// The profile as it is saved next. A region that shows something else than before becomes a new
/// one, so that no old reading passes for its own.
CaptureProfile nextRevision(CaptureProfile profile, const CaptureProfile &before);

/// Finds a profile's window or screen among those that are there now.
GameProfileTarget findTarget(const GameProfileTarget &wanted, QList<GameProfileTarget> there);
