import QtQuick

/// Delays a busy indicator, since most work is finished before it could be read.
Timer {
    property bool busy: false
    property bool over: false
    readonly property bool elapsed: busy && over

    interval: 300
    running: busy
    onBusyChanged: over = false
    onTriggered: over = true
}
