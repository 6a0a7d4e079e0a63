pragma ComponentBehavior: Bound
import Quelta.Kit
import QtQuick

/// Tab bar for parts of a page, with an animated underline.
Flickable {
    id: control
    property var options: []           // each with `value`, `label` and `key`
    property var value
    signal picked(var value)

    readonly property var standing: ({
        count: options.length,
        place: options.findIndex(option => option.value === value)
    })
    readonly property real gap: 24     // spacing between the labels
    property int count
    property real place                // animated position of the underline
    onStandingChanged: {
        slide.stop()
        slide.to = standing.place
        slide.duration = standing.count === count ? Theme.normal : 0
        slide.start()
        count = standing.count
        revealPresent()
    }
    function reveal(tab) {
        if (tab)
            contentX = Math.max(0, Math.min(Math.max(contentX, tab.x + tab.width - width), tab.x))
    }
    function revealPresent() { reveal(tabs.itemAt(standing.place)) }
    onWidthChanged: revealPresent()
    onContentWidthChanged: revealPresent()

    NumberAnimation { id: slide; target: control; property: "place"; easing.type: Easing.OutQuart }

    implicitWidth: row.width
    implicitHeight: Math.max(48, Math.round(Theme.bodyMedium.pixelSize * 1.2) + 16)
    contentWidth: row.width
    interactive: contentWidth > width
    clip: interactive
    boundsBehavior: Flickable.StopAtBounds
    Accessible.role: Accessible.PageTabList

    Row {
        id: row
        Repeater {
            id: tabs
            model: control.options.length      // keeps the delegates when a text changes
            Pressable {
                id: tab
                required property int index
                readonly property var option: control.options[index] ?? {}
                readonly property bool current: index === control.standing.place
                objectName: option.key ?? ""
                rightPadding: control.gap      // the click area includes the spacing
                implicitWidth: Math.ceil(widest.advanceWidth) + rightPadding
                implicitHeight: control.implicitHeight
                text: option.label ?? ""
                ink: current || hovered ? Theme.ink : Theme.mutedForeground
                onClicked: control.picked(option.value)
                onActiveFocusChanged: if (activeFocus) control.reveal(tab)
                KeyNavigation.left: tabs.itemAt(index - 1)
                KeyNavigation.right: tabs.itemAt(index + 1)
                Accessible.role: Accessible.PageTab
                Accessible.selected: current
                TextMetrics { id: widest; font: Theme.face(14, 600, 0); text: tab.text }
                background: Item {
                    FocusRing {
                        anchors {
                            margins: 0
                            leftMargin: -8
                            rightMargin: control.gap - 8
                            topMargin: 6
                            bottomMargin: 6
                        }
                        visible: tab.ringed
                    }
                }
                contentItem: Label {
                    verticalAlignment: Text.AlignVCenter
                    text: tab.text
                    font: Theme.face(14, tab.current ? 600 : 500, 0)
                    color: tab.ink
                }
            }
        }
    }
    Rectangle {
        readonly property Item from: tabs.count > control.place && control.place >= 0
            ? tabs.itemAt(Math.floor(control.place))
            : null
        readonly property Item to: from ? tabs.itemAt(Math.ceil(control.place)) ?? from : null
        readonly property real between: control.place - Math.floor(control.place)
        visible: from
        x: from ? from.x + (to.x - from.x) * between : 0
        y: control.implicitHeight - 2
        width: from ? from.width + (to.width - from.width) * between - control.gap : 0
        height: 2
        radius: 1
        color: Theme.primary
    }
}
