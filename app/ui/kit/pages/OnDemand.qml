import Quelta.Kit
import QtQuick

/// Makes its content when it is needed and ends it afterwards. A `Loader` would refuse content that names an id of its page.
FocusScope {
    id: place
    property bool needed: false
    default property Component content
    property Item made: null

    visible: needed
    focus: needed
    onNeededChanged: {
        made?.destroy()
        made = needed ? content.createObject(place, { focus: true }) as Item : null
    }
    Binding { target: place.made; property: "width"; value: place.width }
    Binding { target: place.made; property: "height"; value: place.height }
}
