import QtQuick

/// Delays a busy indicator, since most work is finished before it could be read.
Timer {
    property bool waiting: false
    property bool over: false
    readonly property bool lost: waiting && over

    interval: 300
    running: waiting
    onWaitingChanged: over = false
    onTriggered: over = true
}
