#pragma once
#include "core/task.h"
#include <variant>

/// What somebody said. It is never empty.
struct SttText {
    QString text;
};
struct SttPermissionDenied {};
struct SttUnavailable {};  // this time
struct SttUnsupported {};  // nor will it be
using SttResult = std::variant<SttText, SttPermissionDenied, SttUnavailable, SttUnsupported>;

/// Listens to somebody who speaks Japanese.
class SttService : public QObject {
public:
    /// Listens until a word or a sentence has been said.
    virtual Task<SttResult> transcribeOnce() = 0;
};

/// Stands in where nothing understands Japanese speech.
class UnsupportedSttService : public SttService {
public:
    Task<SttResult> transcribeOnce() override { co_return SttUnsupported(); }
};
