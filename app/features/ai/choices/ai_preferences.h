#pragma once
#include "config/setting.h"
#include "session.h"

enum class AiResponseLanguage { ko, en, ja };
WIRE_NAMES(AiResponseLanguage, "ko", "en", "ja")
enum class AiResponseStyle { concise, detailed };
WIRE_NAMES(AiResponseStyle, "concise", "detailed")

/// Preferences for replies on this device.
struct AiPreferences {
    explicit AiPreferences(Session &session)
        : language(*session.platform.preferences, "ai_response_language",
              {{std::nullopt, ""}, {AiResponseLanguage::ko, "ko"}, {AiResponseLanguage::en, "en"},
                  {AiResponseLanguage::ja, "ja"}}),
          style(*session.platform.preferences, "ai_response_style",
              {{AiResponseStyle::concise, "concise"}, {AiResponseStyle::detailed, "detailed"}}),
          furigana(*session.platform.preferences, "ai_furigana", true),
          telemetryConsent(*session.platform.preferences,
              "ai_telemetry_consent_granted:" + session.userId, false) {}

    Setting<std::optional<AiResponseLanguage>> language;  // empty: the language of the interface
    Setting<AiResponseStyle> style;
    // furigana in completed replies
    Setting<bool> furigana;
    // stored per learner
    Setting<bool> telemetryConsent;
};
