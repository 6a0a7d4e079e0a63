import Quelta.Kit
import QtQuick

/// Makes its content when it is needed and ends it afterwards. A `Loader` would refuse content that
/// names an id of its page. Content that fills its place gets the focus: the button that led to it
/// may be gone.
FocusScope {
    id: place
    property bool needed: false
    property bool fills: true          // otherwise the content is as high as it likes
    default property Component content
    property Item made: null
    property bool placed: false        // texts made without a width would wrap twice
    readonly property bool due: needed && placed

    implicitHeight: made?.implicitHeight ?? 0
    visible: needed
    focus: needed && fills
    Component.onCompleted: placed = true
    onDueChanged: {
        made?.destroy()
        made = due ? content.createObject(place, { focus: fills, width: width }) as Item : null
        if (due && fills) parent.focus = true
    }
    Binding { target: place.made; property: "width"; value: place.width }
    Binding { target: place.made; property: "height"; value: place.height; when: place.fills }
}
