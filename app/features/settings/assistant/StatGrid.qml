import QtQuick
import Quelta.Settings.Assistant

/// Frame with `Stat`s in two columns.
CardFrame {
    default property alias stats: flow.data

    width: parent ? parent.width : implicitWidth
    height: flow.height
    Flow { id: flow; width: parent.width }
}
