import Quelta.Kit
import QtQuick

/// A text that takes the width of its column and as many lines as it needs.
Label {
    width: parent ? parent.width : implicitWidth
    wrapMode: Text.Wrap
    leading: 1.2    // the font's own height, whatever other font lends a letter
}
