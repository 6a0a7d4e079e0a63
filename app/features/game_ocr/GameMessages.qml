pragma Singleton
import QtQuick
import Quelta.GameOcr

/// Texts of the notices about screen reading.
QtObject {
    function of(note: int): string {
        const t = Tr.gameOcr
        switch (note) {
        case GameNote.None: return ""
        case GameNote.Ready: return t.ready
        case GameNote.Busy: return t.busy
        case GameNote.Running: return t.running
        case GameNote.Recognized: return t.recognized
        case GameNote.Empty: return t.empty
        case GameNote.Cancelled: return t.cancelled
        case GameNote.Unreadable: return t.unreadable
        case GameNote.PermissionGranted: return t.permissionGranted
        case GameNote.Wayland: return t.waylandHint
        case GameNote.RegionMissing: return t.regionMissing
        case GameNote.GameMissing: return t.gameMissing
        case GameNote.DisplayChanged: return t.displayChanged
        case GameNote.ImageUnreadable: return t.imageUnreadable
        case GameNote.JapaneseUnavailable: return Tr.common.japaneseUnavailableHint

        case GameNote.Looking: return t.looking
        case GameNote.Found: return t.chooseEntry
        case GameNote.Partial: return t.partial
        case GameNote.NoWords: return t.noWords
        case GameNote.Saving: return t.saving
        case GameNote.Saved: return t.saved
        case GameNote.SaveFailed: return t.saveFailed
        case GameNote.SavedLater: return t.savedLater
        case GameNote.OtherEntrySaved: return t.otherEntrySaved
        case GameNote.LookupFailed: return t.lookupFailed
        case GameNote.InvalidText: return t.invalidText
        case GameNote.InvalidTerm: return t.invalidTerm
        case GameNote.InvalidResponse: return t.invalidResponse
        case GameNote.InvalidBook: return t.invalidBook
        case GameNote.SelectionChanged: return t.selectionChanged
        case GameNote.ServerUpdateRequired: return t.serverUpdateRequired
        case GameNote.AccountChanged: return t.accountChanged
        case GameNote.Consent: return t.consent

        case GameNote.AiReading: return t.aiReading
        case GameNote.AiSetupRequired: return t.aiSetupRequired
        case GameNote.AiStopFirst: return t.aiStopFirst
        case GameNote.AiInvalidImage: return t.aiInvalidImage
        case GameNote.AiImageMissing: return t.aiImageMissing
        case GameNote.AiAuthFailed: return t.aiAuthFailed
        case GameNote.AiModelUnavailable: return t.aiModelUnavailable
        case GameNote.AiBilling: return t.aiBilling
        case GameNote.AiRateLimited: return t.aiRateLimited
        case GameNote.AiPaused: return t.aiPaused
        case GameNote.AiRefused: return t.aiRefused
        case GameNote.AiInvalidResult: return t.aiInvalidResult
        case GameNote.AiUnavailable: return t.aiUnavailable

        case GameNote.TargetMissing: return t.profileTargetMissing
        case GameNote.TargetAmbiguous: return t.profileTargetAmbiguous
        case GameNote.CaptureUnavailable: return t.profileCaptureUnavailable
        case GameNote.ProfileLocked: return t.profileLocked
        case GameNote.ProfilesDamaged: return t.profilesDamaged
        case GameNote.ProfileInvalid: return t.profileInvalid
        case GameNote.ProfileDuplicate: return t.profileDuplicate
        case GameNote.StorageError: return t.profileStorageError
        case GameNote.HistoryError: return t.profileHistoryError
        case GameNote.PictureMissing: return t.profileHistoryEmptyImage
        default: return t.nativeError
        }
    }
    /// Notices about words that the rows don't show.
    function ofWords(note: int): string {
        switch (note) {
        case GameNote.Ready: case GameNote.Found: case GameNote.Looking: case GameNote.Saving:
        case GameNote.Saved: return ""
        default: return of(note)
        }
    }
    /// Whether the notice contains information that isn't visible otherwise.
    function isNews(note: int): bool {
        switch (note) {
        case GameNote.None: case GameNote.Ready: case GameNote.Running: case GameNote.Recognized:
        case GameNote.Empty: return false
        default: return true
        }
    }
}
