import Quelta.Kit
import QtQuick
import QtQuick.Templates as T

/// The centred rows of a page. Only those near the ones in sight are made, so there may be thousands.
ListBase {
    id: view
    leftMargin: Math.max(0, Math.round((width - Theme.measure) / 2)) + 20
    rightMargin: leftMargin
    topMargin: 8
    bottomMargin: 24
    contentX: -leftMargin
    contentWidth: width - leftMargin - rightMargin
    spacing: 8
    currentIndex: -1                // Tab leads through the rows, as through all else
    keyNavigationEnabled: false
    clip: true
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: QueltaScrollBar { }
    FocusFollower { view: view }
}
