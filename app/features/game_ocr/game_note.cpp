/*
 * Turns the codes of the text recognition, the word lookup, the profiles and the language model
 * into the notes that the learner gets to see. The same code can mean different things depending
 * on where it comes from, so the tables are separate and the order in which they are searched
 * matters. A code that no table knows becomes `NotRead`, so a new code needs a row here to get a
 * note of its own.
 */
#include "game_note.h"
#include <QHash>

using Notes = QHash<QString, GameNote::Value>;

/// Errors of the language model.
static const Notes &ofAssistant() {
    // The keys include the codes that `GameAiOcrRecognizer` throws, so a code renamed there has to
    // be renamed here too. Several share a note where the learner can do the same about them, such
    // as a missing key and a missing consent.
    static const Notes notes{{"aiConsentRequired", GameNote::AiSetupRequired},
        {"providerConsentRequired", GameNote::AiSetupRequired},
        {"keyRequired", GameNote::AiSetupRequired}, {"invalidImage", GameNote::AiInvalidImage},
        {"authFailed", GameNote::AiAuthFailed}, {"modelUnavailable", GameNote::AiModelUnavailable},
        {"billing", GameNote::AiBilling}, {"rateLimited", GameNote::AiRateLimited},
        {"paused", GameNote::AiPaused}, {"refused", GameNote::AiRefused},
        {"incomplete", GameNote::AiInvalidResult}, {"invalidResponse", GameNote::AiInvalidResult},
        {"outputTooLong", GameNote::AiInvalidResult}, {"cancelled", GameNote::Cancelled},
        {"network", GameNote::AiUnavailable}, {"timeout", GameNote::AiUnavailable},
        {"unavailable", GameNote::AiUnavailable}};
    return notes;
}

GameNote::Value noteOf(const QString &code) {
    // The empty code means that there is nothing to tell, unlike an unknown one.
    static const Notes notes{{"", GameNote::None},
        // text recognition
        {"ready", GameNote::Ready}, {"session_cleared", GameNote::Ready}, {"busy", GameNote::Busy},
        {"recognized", GameNote::Recognized}, {"empty", GameNote::Empty},
        {"cancelled", GameNote::Cancelled}, {"ocr_cancelled", GameNote::Cancelled},
        {"permission_required", GameNote::Unreadable},
        {"screen_permission_required", GameNote::Unreadable},
        {"permission_granted", GameNote::PermissionGranted}, {"wayland", GameNote::Wayland},
        {"region_required", GameNote::RegionMissing}, {"game_missing", GameNote::GameMissing},
        {"region_display_changed", GameNote::DisplayChanged},
        {"image_unreadable", GameNote::ImageUnreadable},
        {"japanese_unavailable", GameNote::JapaneseUnavailable},
        {"ocr_text_too_long", GameNote::InvalidText}, {"ocr_image_stale", GameNote::AiImageMissing},
        {"ocr_image_unavailable", GameNote::AiImageMissing},
        // word lookup
        {"ai_reading", GameNote::AiReading}, {"looking", GameNote::Looking},
        {"found", GameNote::Found}, {"partial", GameNote::Partial}, {"noWords", GameNote::NoWords},
        {"saving", GameNote::Saving}, {"saved", GameNote::Saved},
        {"saveFailed", GameNote::SaveFailed}, {"savedLater", GameNote::SavedLater},
        {"otherEntrySaved", GameNote::OtherEntrySaved}, {"lookupFailed", GameNote::LookupFailed},
        {"invalidText", GameNote::InvalidText}, {"invalidSelection", GameNote::InvalidTerm},
        {"invalidResponse", GameNote::InvalidResponse}, {"invalidBook", GameNote::InvalidBook},
        {"selectionChanged", GameNote::SelectionChanged},
        {"serverUpdateRequired", GameNote::ServerUpdateRequired},
        {"accountChanged", GameNote::AccountChanged}, {"consent", GameNote::Consent}};
    // The prefix keeps equal codes apart: "ai:invalidResponse" is looked up as "invalidResponse"
    // among the model's errors and gives `AiInvalidResult`, while the bare code gives
    // `InvalidResponse`. A bare "billing" is unknown here and gives `NotRead`.
    return code.startsWith("ai:") ? ofAssistant().value(code.mid(3), GameNote::NotRead)
                                  : notes.value(code, GameNote::NotRead);
}

GameNote::Value profileNoteOf(const QString &code) {
    static const Notes notes{{"profile_target_missing", GameNote::TargetMissing},
        {"targetMissing", GameNote::TargetMissing}, {"targetAmbiguous", GameNote::TargetAmbiguous},
        {"profile_capture_unavailable", GameNote::CaptureUnavailable},
        {"profileLocked", GameNote::ProfileLocked}, {"profileBusy", GameNote::Busy},
        {"profilesDamaged", GameNote::ProfilesDamaged},
        {"invalidProfile", GameNote::ProfileInvalid}, {"duplicateName", GameNote::ProfileDuplicate},
        {"storageError", GameNote::StorageError}, {"imageWriteFailed", GameNote::StorageError},
        {"historyCorrupt", GameNote::HistoryError}, {"imageMissing", GameNote::PictureMissing},
        {"invalid_image", GameNote::AiInvalidImage}, {"aiUnavailable", GameNote::AiSetupRequired}};
    // Searches the profiles' own codes first, then the model's, then the general ones. So a bare
    // "invalidResponse" gives `AiInvalidResult` here, unlike in `noteOf`. Codes with the "ai:"
    // prefix are in neither of the first two tables and still work, because `noteOf` removes the
    // prefix.
    return notes.value(code, ofAssistant().value(code, noteOf(code)));
}
