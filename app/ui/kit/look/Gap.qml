import Quelta.Kit
import QtQuick

/// A fixed distance between two things in a column.
Item {
    implicitWidth: 1
}
