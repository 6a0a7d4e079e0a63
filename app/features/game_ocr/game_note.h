#pragma once
#include <QObject>
#include <QtQml/qqmlregistration.h>

/// Messages about the recognition of game text and its words.
namespace GameNote {
Q_NAMESPACE
QML_ELEMENT
enum Value {
    None,

    // Text recognition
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

    // Words
    Looking,
    Found,
    Partial,
    NoWords,
    Saving,
    Saved,
    SaveFailed,
    SavedLater,
    OtherEntrySaved,
    LookupFailed,
    InvalidText,
    InvalidTerm,
    InvalidResponse,
    InvalidBook,
    SelectionChanged,
    ServerUpdateRequired,
    AccountChanged,
    Consent,

    // Language model
    AiReading,
    AiSetupRequired,
    AiStopFirst,
    AiInvalidImage,
    AiImageMissing,
    AiAuthFailed,
    AiModelUnavailable,
    AiBilling,
    AiRateLimited,
    AiPaused,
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

/// Maps the codes of text recognition and word lookup to messages.
GameNote::Value noteOf(const QString &code);
/// Maps the codes of game profiles to messages.
GameNote::Value profileNoteOf(const QString &code);
