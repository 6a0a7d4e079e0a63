import Quelta.Kit
import QtQuick

/// The part of the window that the tabs leave free.
Item {
    anchors { fill: parent; leftMargin: parent.width >= 900 && Nav.overTabs ? 224 : 0 }
}
