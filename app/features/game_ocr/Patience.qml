import QtQuick

/// Most work is done before anybody could read that it goes on. This tells when it has taken
/// longer.
Timer {
    property bool waiting: false
    property bool over: false
    readonly property bool lost: waiting && over

    interval: 300
    running: waiting
    onWaitingChanged: over = false
    onTriggered: over = true
}
