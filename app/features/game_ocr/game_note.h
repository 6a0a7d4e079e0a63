#pragma once
#include <QObject>
#include <QtQml/qqmlregistration.h>

/// What the learner is told about the reading of a game and its words.
namespace GameNote {
Q_NAMESPACE
QML_ELEMENT
enum Value {
    None,

    // The screen
    Ready,
    Busy,
    Running,
    Recognized,
    Empty,
    Cancelled,
    Unreadable,  // on this desktop
    PermissionGranted,
    Wayland,
    RegionMissing,
    GameMissing,
    DisplayChanged,
    ImageUnreadable,
    JapaneseUnavailable,
    NotRead,

    // The words
    Looking,
    Found,
    Partial,
    NoWords,
    Saving,
    Saved,
    SaveFailed,
    LookupFailed,
    InvalidText,
    InvalidTerm,
    InvalidResponse,
    InvalidBook,
    SelectionChanged,
    ServerUpdateRequired,
    AccountChanged,
    Consent,

    // The assistant
    AiReading,
    AiSetupRequired,
    AiStopFirst,
    AiInvalidImage,
    AiImageMissing,
    AiAuthFailed,
    AiModelUnavailable,
    AiBilling,
    AiRateLimited,
    AiRefused,
    AiInvalidResult,
    AiUnavailable,

    // Profiles
    TargetMissing,
    TargetAmbiguous,
    CaptureUnavailable,
    ProfileLocked,
    ProfilesDamaged,
    ProfileInvalid,
    ProfileDuplicate,
    StorageError,
    HistoryError,
    PictureMissing
};
Q_ENUM_NS(Value)
}  // namespace GameNote

/// What the codes mean that reading the screen and looking up its words end with.
GameNote::Value noteOf(const QString &code);
/// What the reading with a profile ends with.
GameNote::Value profileNoteOf(const QString &code);
