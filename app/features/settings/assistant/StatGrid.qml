import QtQuick
import Quelta.Settings.Assistant

/// Frame with `Stat`s in two columns.
Rectangle {
    default property alias stats: flow.data

    width: parent ? parent.width : implicitWidth
    height: flow.height
    radius: 12
    color: Theme.cardSurface
    border { width: 1; color: Theme.outline }
    Flow { id: flow; width: parent.width }
}
