import QtQuick
import Quelta.Writing

/// Canvas for handwriting. Optionally shows a word to trace.
Rectangle {
    id: canvas
    property WritingCanvasController controller
    property string traceText

    radius: 12
    color: "transparent"
    border { width: 1; color: Theme.outline }
    Accessible.role: Accessible.Canvas
    Accessible.name: Tr.handwriting.canvasLabel
    Accessible.description: Tr.handwriting.canvasHint

    TextMetrics { id: sample; text: canvas.traceText; font: Theme.face(42, 500, 0) }
    Label {
        readonly property size paper: surface.written
        readonly property real growth: sample.height
            ? Math.min((paper.width - 30) / sample.advanceWidth, (paper.height + 2) / sample.height)
            : 1
        // scales like the strokes
        readonly property real change: paper.width > 0 && paper.height > 0
            ? Math.min(surface.width / paper.width, surface.height / paper.height)
            : 1
        anchors.centerIn: parent
        visible: text
        text: canvas.traceText
        font: Theme.face(Math.max(1, 42 * growth * change), 500, 0)
        color: Theme.mutedForeground
        opacity: 0.85
        Accessible.ignored: true
    }
    WritingSurface {
        id: surface
        objectName: "writing-canvas"
        anchors { fill: parent; margins: 1 }
        controller: canvas.controller
        radius: canvas.radius - 1
        ink: Theme.ink
    }
}
