import Quelta.Kit
import QtQuick

/// Fixed spacing in a column.
Item {
    implicitWidth: 1
}
