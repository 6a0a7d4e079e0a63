import Quelta.Kit
import QtQuick
import Quelta.Texts

/// A download under way: how far it is, and the ways to pause and to end it.
Column {
    id: section
    property real progress: 0
    property bool paused: false
    property string status
    property string cancelKey
    property string pauseKey
    signal cancelled()
    signal pauseToggled()

    width: parent ? parent.width : implicitWidth
    spacing: 8
    QueltaProgressBar { value: section.progress }
    Paragraph { text: section.paused ? Tr.download.statusPaused : section.status; font: Theme.bodySmall }
    ActionPair {
        primary: QueltaButton {
            objectName: section.pauseKey
            kind: section.paused ? QueltaButton.Primary : QueltaButton.Outline
            text: section.paused ? Tr.download.resume : Tr.download.pause
            onClicked: section.pauseToggled()
        }
        secondary: QueltaButton { objectName: section.cancelKey; kind: QueltaButton.Outline; text: Tr.common.cancel; onClicked: section.cancelled() }
    }
}
