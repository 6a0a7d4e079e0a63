import Quelta.Kit
import QtQuick

/// Creates its content on demand and destroys it afterwards. Unlike with a `Loader`, the content
/// can refer to ids of its page. Content that fills the area gets the focus, since the button that
/// opened it may be gone.
FocusScope {
    id: place
    property bool needed: false
    property bool fills: true          // false: uses the implicit height of the content
    default property Component content
    property Item made: null
    property bool placed: false  // created after the width is known, so that texts wrap only once
    readonly property bool due: needed && placed

    implicitHeight: made?.implicitHeight ?? 0
    visible: needed
    focus: needed && fills
    Component.onCompleted: placed = true
    onDueChanged: {
        if (made) {
            StalePressFilter.partClosed(made)
            made.visible = false       // it is destroyed later
            made.destroy()
        }
        made = due ? content.createObject(place, { focus: fills, width: width }) as Item : null
        if (due && fills) parent.focus = true
    }
    Binding { target: place.made; property: "width"; value: place.width }
    Binding { target: place.made; property: "height"; value: place.height; when: place.fills }
}
