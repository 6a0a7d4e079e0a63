import Quelta.Kit
import QtQuick

/// Area of the window next to the tabs.
Item {
    property bool overTabs: Nav.overTabs
    anchors { fill: parent; leftMargin: parent.width >= 900 && overTabs ? 224 : 0 }
}
