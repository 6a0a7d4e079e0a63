import Quelta.Kit
import QtQuick

/// The part of the window that the tabs leave free.
Item {
    property bool overTabs: Nav.overTabs
    anchors { fill: parent; leftMargin: parent.width >= 900 && overTabs ? 224 : 0 }
}
