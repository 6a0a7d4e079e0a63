import QtQuick
import Quelta.Settings.Quiz

/// Percentage of writing questions. Offers the download of the recognition model if that is
/// missing.
CardMixRow {
    id: row
    property bool usable: true          // false with a screen reader
    drawn: usable ? share : 0
    readonly property int phase: !usable || reader.model.state.ready ? -1 : download.phase
    property int elapsed                // seconds since the start of the download

    prefix: "quiz-settings-card-mix-writing"
    objectName: prefix
        + (
            phase === HandwritingDownload.Downloading ? "-downloading"
                : phase === HandwritingDownload.Failed ? "-retry"
                : "-row"
        )
    text: Tr.settings.quiz.cardMixWriting
    value: {
        switch (phase) {
        case HandwritingDownload.Idle: return Tr.settings.quiz.cardMixShare(cards, share)
            + " · "
            + Tr.settings.quiz.writingModelNeeded
        case HandwritingDownload.Downloading: return elapsed
            ? Tr.handwriting.modelDownloadingElapsed(elapsed)
            : Tr.handwriting.modelDownloading
        case HandwritingDownload.Failed: return Tr.handwriting.modelFailed
        default: return usable
            ? Tr.settings.quiz.cardMixShare(cards, share)
            : Tr.handwriting.canvasHint
        }
    }
    valueColor: phase === HandwritingDownload.Failed ? Theme.error : Theme.mutedForeground
    leads: phase !== HandwritingDownload.Downloading
    guarded: phase !== -1
    onClicked: if (guarded) download.offer()
    onPhaseChanged: elapsed = 0

    HandwritingReader { id: reader }
    HandwritingDownload { id: download }
    Timer {
        interval: 1000
        repeat: true
        running: row.phase === HandwritingDownload.Downloading
        onTriggered: row.elapsed++
    }
}
