import Quelta.Kit
import QtQuick

/// Text that wraps at the width of its column.
Label {
    width: parent ? parent.width : implicitWidth
    wrapMode: Text.Wrap
    leading: 1.2    // the font's default, independent of fallback fonts
}
