import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Button with a help text.
QueltaButton {
    property string title
    property string explanation

    kind: QueltaButton.GhostCompact
    size: 24
    icon.name: "info"
    icon.width: 16
    icon.color: Theme.mutedForeground
    text: title + " — " + Tr.settings.quiz.infoLabel
    onPressed: explain()
    onClicked: explain()       // also when clicked by keyboard
    function explain() {
        popover.open("Kit/InfoPopover", {
            anchor: mapToItem(null, pressX, height - 4),
            spared: height - 8,
            text: explanation
        })
    }
    SheetOpener { id: popover }
}
