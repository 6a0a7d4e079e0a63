pragma ComponentBehavior: Bound
import Quelta.Kit
import QtQuick

/// Tag editor. Only signals the new list: the owner keeps the tags.
FieldScope {
    id: control
    property var tags: []
    property string name               // accessible name
    property string hint
    property int maximum: 10
    property alias fieldKey: field.objectName
    signal edited(var tags)

    readonly property bool pending: field.typed.trim()    // a tag is being typed
    readonly property bool full: tags.length >= maximum
    readonly property real line: Math.round(Theme.bodyMedium.pixelSize * 1.2) + 4
    width: parent ? parent.width : 320
    implicitHeight: Math.max(44, flow.height + 12)

    function take() {
        const tag = field.text.trim()
        field.clear()
        if (tag && !tags.includes(tag)) edited([...tags, tag])
    }
    function remove(place: int) {
        edited(tags.filter((tag, index) => index !== place))
        field.forceActiveFocus()
    }

    Announcement { text: control.activeFocus ? control.tags.join(", ") : "" }
    FieldFrame {
        anchors.fill: parent
        listening: Window.activeFocusItem === (control.full ? control : field)
        hovered: pointer.containsMouse
    }
    MouseArea {
        id: pointer
        anchors.fill: parent
        hoverEnabled: true
        cursorShape: control.full ? Qt.ArrowCursor : Qt.IBeamCursor
        onPressed: field.forceActiveFocus(Qt.MouseFocusReason)
    }
    Flow {
        id: flow
        x: 14
        width: parent.width - 28
        anchors.verticalCenter: parent.verticalCenter
        spacing: 6
        Repeater {
            model: control.tags
            TagInputChip {
                required property string modelData
                required property int index
                objectName: "tag-input-chip-" + index
                removeKey: "tag-input-remove-" + index
                height: control.line
                width: Math.min(implicitWidth, flow.width)
                tag: modelData
                onRemoved: control.remove(index)
            }
        }
        QueltaField {
            id: field
            focus: true
            enabled: !control.full         // also returns the focus
            visible: enabled
            width: Math.min(
                flow.width,
                Math.max(80, contentWidth + 2, control.tags.length ? 0 : hintWidth.advanceWidth + 2)
            )
            height: control.line
            leftPadding: 0
            rightPadding: 0
            placeholderText: control.tags.length ? "" : control.hint
            background: null
            onAccepted: control.take()
            // the window also loses the focus to popups of input methods, which must not end the
            // input
            onActiveFocusChanged: if (!activeFocus && Window.active) control.take()
            name: control.name
            note: control.hint
            TextMetrics { id: hintWidth; font: field.font; text: control.hint }
        }
    }
}
