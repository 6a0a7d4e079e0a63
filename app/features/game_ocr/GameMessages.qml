pragma Singleton
import QtQuick
import Quelta.GameOcr

/// What the codes mean that reading the screen and looking up its words end with.
QtObject {
    function of(code: string): string {
        const t = Tr.gameOcr
        switch (code) {
        case "ai:loginRequired": case "loginRequired": return t.loginRequired
        case "ai:aiConsentRequired": case "ai:providerConsentRequired":
        case "ai:keyRequired": return t.aiSetupRequired
        case "ai:invalidImage": return t.aiInvalidImage
        case "ai:authFailed": return t.aiAuthFailed
        case "ai:modelUnavailable": return t.aiModelUnavailable
        case "ai:billing": return t.aiBilling
        case "ai:rateLimited": return t.aiRateLimited
        case "ai:refused": return t.aiRefused
        case "ai:incomplete": case "ai:invalidResponse":
        case "ai:outputTooLong": return t.aiInvalidResult
        case "ai:ocr_image_stale": case "ai:ocr_image_unavailable": return t.aiImageMissing
        case "ai:cancelled": case "cancelled": case "ocr_cancelled": case "capture_cancelled":
        case "import_cancelled": return t.cancelled
        case "ai:network": case "ai:timeout": case "ai:unavailable": return t.aiUnavailable
        case "aiReading": case "ai_reading": return t.aiReading
        case "partial": return t.partial
        case "noWords": return t.noWords
        case "invalidText": case "ocr_text_too_long": return t.invalidText
        case "serverUpdateRequired": return t.serverUpdateRequired
        case "ready": case "session_cleared": return t.ready
        case "busy": return t.busy
        case "recognized": return t.recognized
        case "empty": return t.empty
        case "permission_required": case "screen_permission_required":
        case "screen_permission_denied": return t.unreadable
        case "permission_granted": return t.permissionGranted
        case "wayland": return t.waylandHint
        case "region_required": return t.regionMissing
        case "region_display_changed": return t.displayChanged
        case "image_unreadable": return t.imageUnreadable
        case "running": return t.running
        case "stopped": return t.stopped
        case "looking": return t.looking
        case "missing": return t.missing
        case "found": return t.chooseEntry
        case "invalidTerm": case "invalidSelection": return t.invalidTerm
        case "accountChanged": return t.accountChanged
        case "consent": return t.consent
        case "saving": return t.saving
        case "saved": return t.saved
        case "saveFailed": return t.saveFailed
        case "lookupFailed": return t.lookupFailed
        case "invalidResponse": return t.invalidResponse
        case "invalidBook": return t.invalidBook
        case "booksFailed": return t.booksFailed
        case "emptyBooks": return t.emptyBooks
        case "selectionHint": return t.selectionHint
        case "selectionHeld": return t.selectionHeld
        case "selectionChanged": return t.selectionChanged
        case "termSent": return t.termSent
        default: return t.nativeError
        }
    }
    /// What the reading with a profile ends with.
    function ofProfile(code: string): string {
        const t = Tr.gameOcr
        switch (code) {
        case "profile_target_missing": case "targetMissing": return t.profileTargetMissing
        case "targetAmbiguous": return t.profileTargetAmbiguous
        case "profile_capture_unavailable": return t.profileCaptureUnavailable
        case "profileLocked": return t.profileLocked
        case "profileBusy": return t.busy
        case "storageError": case "imageWriteFailed": return t.profileStorageError
        case "profilesDamaged": return t.profilesDamaged
        case "historyCorrupt": return t.profileHistoryError
        case "duplicateName": return t.profileDuplicate
        case "invalidProfile": return t.profileInvalid
        case "imageMissing": return t.profileHistoryEmptyImage
        case "invalidImage": case "invalid_image": return t.aiInvalidImage
        case "loginRequired": return t.profileLogin
        case "aiUnavailable": return t.aiSetupRequired
        case "authFailed": case "billing": case "rateLimited": case "modelUnavailable":
        case "aiConsentRequired": case "providerConsentRequired": case "keyRequired":
        case "refused": case "invalidResponse": case "incomplete": case "outputTooLong":
        case "timeout": case "network": case "unavailable": return of("ai:" + code)
        default: return of(code)
        }
    }
    /// What there is to say of the words beyond what their rows show.
    function ofWords(code: string): string {
        return /^(ready|found|looking|saving|saved)$/.test(code) ? "" : of(code)
    }
    /// Whether the learner has to know it, or sees it anyway.
    function isNews(code: string): bool {
        return !/^(ready|recognized|empty|session_cleared|running)$/.test(code)
    }
}
