import Quelta.Kit
import QtQuick

/// Thin line, by default as wide as its parent. In whole pixels of the screen, so that all lines
/// are equal wherever they are.
Rectangle {
    readonly property real thickness: Math.round(Screen.devicePixelRatio) / Screen.devicePixelRatio
    width: parent ? parent.width : implicitWidth
    height: thickness
    color: Theme.outline
}
