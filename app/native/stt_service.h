#pragma once
#include "core/task.h"
#include <variant>

/// Recognized speech, never empty.
struct SttText {
    QString text;
};
struct SttPermissionDenied {};
struct SttUnavailable {};  // temporarily
struct SttUnsupported {};  // permanently
using SttResult = std::variant<SttText, SttPermissionDenied, SttUnavailable, SttUnsupported>;

/// Speech recognition for Japanese.
class SttService : public QObject {
public:
    /// Records and transcribes a single utterance.
    virtual Task<SttResult> transcribeOnce() = 0;
};

/// For platforms without Japanese speech recognition.
class UnsupportedSttService : public SttService {
public:
    Task<SttResult> transcribeOnce() override { co_return SttUnsupported(); }
};
