import Quelta.Kit
import QtQuick

/// Thin line, by default as wide as its parent.
Rectangle {
    width: parent ? parent.width : implicitWidth
    height: 1
    color: Theme.outline
}
