import QtQuick

/// The sheet of paper on which a part of the kit shows its controls.
Column {
    width: 760
    padding: 24
    spacing: 28
}
