import Quelta.Kit
import QtQuick

/// Page layout: header, optional toolbar, content and footer.
FocusScope {
    property alias title: header.title
    property alias subtitle: header.subtitle
    property alias back: header.back
    property alias actions: header.actions
    property alias tools: tools.data
    property alias footer: foot.data
    default property alias content: body.data
    Accessible.role: Accessible.LayeredPane    // read by its name alone
    Accessible.name: title                     // tells screen readers when it changes

    QueltaHeader {
        id: header
        back: true
        // the content may have no control that Tab reaches
        Keys.onPressed: event => {
            event.accepted = event.key === Qt.Key_Down || event.key === Qt.Key_PageDown
            if (event.accepted) body.forceActiveFocus(Qt.TabFocusReason)
        }
    }
    Column {
        id: tools
        anchors.top: header.bottom
        x: Math.round((parent.width - width) / 2)
        width: Math.min(parent.width, Theme.measure) - 40
        property Item origin: null
        // the down arrow moves from the search field to the results, if any, and up returns
        Keys.onDownPressed: {
            const next = body.nextItemInFocusChain()
            let part = next
            while (part && part !== body) part = part.parent
            if (!part) return
            origin = Window.activeFocusItem
            next.forceActiveFocus(Qt.TabFocusReason)
        }
    }
    FocusScope {
        id: body
        anchors {
            left: parent.left
            right: parent.right
            top: tools.bottom
            topMargin: tools.height ? 8 : 0
            bottom: foot.top
        }
        focus: true
        Keys.onUpPressed: event => {
            event.accepted = tools.origin?.visible ?? false
            if (event.accepted) tools.origin.forceActiveFocus(Qt.TabFocusReason)
        }
    }
    Column { id: foot; anchors.bottom: parent.bottom; width: parent.width }
}
