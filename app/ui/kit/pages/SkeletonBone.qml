import Quelta.Kit
import QtQuick

Rectangle {
    width: parent ? parent.width : implicitWidth
    radius: 8
    color: Theme.subtleFill
}
